-- Runs the scripts of the folder "feature". Each names its views, adds its places to the lobby, hears what matters while no view of its own is
-- open, and may return a table with
--   OnLogin()         the player has entered his first scene
--   OnEnterScene(row) he has entered a scene, the first one too
--   OnLook()          he is in the game: called every ten seconds, to ask for what no push tells
--   OnLogout()        another player may come: forget this one
--   OnGameEnd()       the program ends
local guarded, Player = require 'Guarded', require 'part/Player'

local Features = {}

local LOOK_SECONDS = 10

local loaded, looking = {}, nil

local function tell(name, ...)
    for _, feature in ipairs(loaded) do
        if feature[name] then guarded(feature[name], ...) end
    end
end

-- Their names come in lower case. What they share with views lies in other modules, so nothing is loaded twice.
function Features.Load()
    for _, name in ipairs(CS.NylGameCore.Instance.ExplorerMgr:GetLuaNames('feature')) do
        local feature = guarded(require, name)
        if type(feature) == 'table' then loaded[#loaded + 1] = feature end
    end
end

function Features.OnEnterScene()
    if not Player.Avatar() then return end
    if not looking then
        looking = CS.NylGameCore.Instance.TimerMgr:AddTimer(function()
            tell('OnLook')
            return true
        end, LOOK_SECONDS, LOOK_SECONDS, 0)
        tell('OnLogin')
    end
    tell('OnEnterScene', CS.NylGameCore.Instance.SceneMgr.SceneDeploy)
end

function Features.OnLogout()
    if looking then CS.NylGameCore.Instance.TimerMgr:RemoveTimer(looking) end
    looking = nil
    tell('OnLogout')
end

function Features.OnGameEnd()
    tell('OnGameEnd')
end

return Features
