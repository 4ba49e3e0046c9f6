-- What the screens of a fight share.
local Goods, Lists, Player, Room = require 'part/Goods', require 'Lists', require 'part/Player', require 'table/Room'

local Fight = {
    COVE = 280001,
    -- What counts in the dome.
    KILL_POINTS = 100, SECOND_POINTS = 10,
}

local CAPTAIN, CONTROLS_VIEW = 1011, 2031

function Fight.Scene()
    return CS.NylGameCore.Instance.SceneMgr.currentScene
end

function Fight.IsPractice()
    return CS.NylGameCore.Instance.NetMgr.IsConnectedToInternet
end

-- From the login, without any server.
function Fight.Practise()
    local core = CS.NylGameCore.Instance
    -- Whoever was logged in last is not the one who practises.
    CS.Gate.Instance:Reset()
    core.NetMgr:StandAlone(true)
    core.PlayerId, CS.NylUiMgr.Instance.LockNode = CAPTAIN, false
    core.SceneMgr:EnterScene(Fight.COVE)
end

-- Or the captain would go on healing, for balm and gems, where nothing can hurt him any more.
function Fight.Rest()
    CS.NylLuaUtils.OnStopAutoAttack()
    CS.NylUiMgr.Instance:CallLuaFunc(CONTROLS_VIEW, 'OnRest')
end

function Fight.Leave()
    if Fight.IsPractice() then return CS.NylGameCore.Instance.SceneMgr:BackToChose() end
    Room.Travel(function() CS.Gate.Instance:BackToLastCityScene() end)
end

-- All that a row of DropUnit names, as { { id, amount }, ... }.
function Fight.Award(id)
    return Goods.Things(CS.Config_DropUnit.GetData(id).DropItemList.DropItem, 'Count')
end

-- How many of the day's tasks in the arena can be collected.
function Fight.TasksWaiting()
    return Lists.Count(Player.Avatar().ArenaData.DailyTasks, function(task) return task.IsCompleted and not task.HaveGetAward end)
end

return Fight
