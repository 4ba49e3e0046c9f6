-- The game as the scripts see it: made once, before any view.
local Events = require 'Events'
local Features = require 'Features'
local Popup = require 'part/Popup'

Game = {}
Game.__index = Game

function Game.New()
    return setmetatable({}, Game)
end

function Game:OnInit(is_debug)
    self.is_debug = is_debug
    CS.NylEventTrigger.AddListener(CS.EventTriggerType.ExitToInternet, self.OnConnectionLost)
    CS.NylEventTrigger.AddListener(CS.EventTriggerType.LoadSceneOver, Features.OnEnterScene)
    Features.Load()
end

function Game:OnDestroy()
    CS.NylEventTrigger.RemoveEvent(CS.EventTriggerType.ExitToInternet, self.OnConnectionLost)
    CS.NylEventTrigger.RemoveEvent(CS.EventTriggerType.LoadSceneOver, Features.OnEnterScene)
    Features.OnGameEnd()
    Events.StopAll()
end

function Game.OnConnectionLost()
    Popup.Insist('Connection lost', 'The connection to the game was lost. Please log in again.', 'LOG IN', function()
        CS.NylGameCore.Instance.SceneMgr:BackToChose()
    end)
end

return Game
