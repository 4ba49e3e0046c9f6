-- The game as the scripts see it: made once, before any view.
Game = {}
Game.__index = Game

function Game.New()
    return setmetatable({}, Game)
end

function Game:OnInit(is_debug)
    self.is_debug = is_debug
end

function Game:OnDestroy() end
