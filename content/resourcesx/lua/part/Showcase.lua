-- ui/part/showcase: a model, which all but a figure's can be turned by dragging.
local Player = require 'part/Player'

local Showcase = {}
Showcase.__index = Showcase

function Showcase.New(part)
    return setmetatable({ image = part:Find('', CS.Showcase) }, Showcase)
end

-- A player's character in dresses, which go by part: { [1] = 228001 }, or one of the game's maps. Left out, both are the player's own.
function Showcase:Captain(dresses, hero_id)
    local avatar = Player.Avatar()
    if not avatar then return end
    self.image:ShowCaptain(hero_id or avatar.HeroId)
    for part, dress in pairs(dresses or avatar.FashionDressData.CurOnDressDict) do self.image:Wear(part, dress) end
end

-- By its row of MonsterBasis.
function Showcase:Fish(id)
    self.image:ShowFish(id)
end

-- A plant or any other thing whose row of Props has a ModelPath; or, under an id of its own, a template.
function Showcase:Thing(id, template)
    if template then self.image:ShowThing(id, template) else self.image:ShowThing(id) end
end

-- Any template, kept under an id. It plays a state of its animator, if one is named.
function Showcase:Figure(id, template, action)
    self.image:ShowFigure(id, template, action)
end

return Showcase
