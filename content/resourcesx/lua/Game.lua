-- The game as the scripts see it: made once, before any view.
local Events = require 'Events'
local Features = require 'Features'
local Views = require 'Views'

local LOST = 'Connection lost'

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

local function tell_of_loss()
    Views.Open(Views.Prompt, LOST, 'The way to the game was cut off. Please log in again.', 'LOG IN', nil, function()
        CS.NylGameCore.Instance.SceneMgr:BackToChose()
    end)
end

local function is_loss_told()
    local views = CS.NylUiMgr.Instance
    return views:GetViewActive(Views.Prompt)
        and views:GetViewTransform(Views.Prompt):Find('Panel/Ribbon/Title').Object:GetComponent(CS.Text).Content == LOST
end

-- A question that was on its way takes the message's place, and would leave the player in a game that answers nothing. So it comes again
-- until he has left his scene.
function Game.OnConnectionLost()
    tell_of_loss()
    local core = CS.NylGameCore.Instance
    local scene = core.SceneMgr.currentScene
    core.TimerMgr:AddTimer(function()
        if not scene or core.SceneMgr.currentScene ~= scene then return false end
        if not is_loss_told() then tell_of_loss() end
        return true
    end, 0.5, 0.5, 0)
end

return Game
