-- Runs the scripts of the folder "feature", and again after each logout. Each names its views, adds its places to the lobby, hears what matters
-- while no view of its own is open, and may return a table with
--   OnLogin()         the player has entered his first scene
--   OnEnterScene(row) he has entered a scene, the first one too
--   OnLook()          he is in the game: called every ten seconds, to ask for what no push tells
--   OnLogout()        he has left. What scripts keep is forgotten anyway: this is for what they have changed or begun outside
local Events, guarded, Player = require 'Events', require 'Guarded', require 'part/Player'

local Features = {}

local LOOK_SECONDS = 10

local loaded, looking = {}, nil

local function tell(name, ...)
    for _, feature in ipairs(loaded) do
        if feature[name] then guarded(feature[name], ...) end
    end
end

local function on_enter_scene()
    if not Player.Avatar() then return end
    if not looking then
        looking = CS.NylGameCore.Instance.TimerMgr:AddTimer(function()
            if Player.Avatar() then tell('OnLook') end
            return true
        end, LOOK_SECONDS, LOOK_SECONDS, 0)
        tell('OnLogin')
    end
    tell('OnEnterScene', CS.NylGameCore.Instance.SceneMgr.SceneDeploy)
end

-- Their names come in lower case. What they share with views lies in other modules, so nothing is loaded twice.
function Features.Begin()
    Events.Listen(CS.EventTriggerType.LoadSceneOver, on_enter_scene)
    for _, name in ipairs(CS.NylGameCore.Instance.ExplorerMgr:GetLuaNames('feature')) do
        local feature = guarded(require, name)
        if type(feature) == 'table' then loaded[#loaded + 1] = feature end
    end
end

function Features.OnLogout()
    if looking then CS.NylGameCore.Instance.TimerMgr:RemoveTimer(looking) end
    tell('OnLogout')
end

return Features
