-- The game as the scripts see it: made once, before any view. After each logout all other scripts begin anew, so that nothing that they have kept
-- of a player, in whichever variable, meets the next one.
Game = {}
Game.__index = Game

-- What comes with the engine.
local built_in = {}
for name in pairs(package.loaded) do built_in[name] = true end

function Game.New()
    return setmetatable({}, Game)
end

function Game:OnInit()
    require('Features').Begin()
end

function Game:OnDestroy()
    require('Events').StopAll()
end

function Game.BeginAnew()
    require('Features').OnLogout()
    require('Events').StopAll()
    for name in pairs(package.loaded) do
        if not built_in[name] then package.loaded[name] = nil end
    end
    require('Features').Begin()
end

return Game
