-- The room in which the player sits, the bets that it takes, and the way to others.
local Config, Lists = require 'part/Config', require 'Lists'

local Room = {
    -- The gold fired today, as a table has told it last. None before the first table.
    energy = nil,
}

-- All that have tables, in their order.
function Room.All()
    return Config.Rows(CS.Config_CopyType, function(row) return row.CopyType == CS.ZqUICopyType.HuntingCopyType end)
end

function Room.Row()
    local scene = CS.NylGameCore.Instance.SceneMgr.CurSceneId
    for _, row in pairs(CS.Config_CopyType.Datas) do
        if row.SceneID == scene then return row end
    end
end

-- From the lowest up.
function Room.Bets()
    local room = Room.Row()
    local rows = Config.Rows(CS.Config_Multiple, function(row) return not room or row.ID == room.UID end)
    return Lists.Map(rows, function(row) return row.Multiple end)
end

-- A room in which this much gold is enough to play on.
function Room.Affordable(gold)
    for _, row in ipairs(Room.All()) do
        if gold >= math.max(row.EnterGold, row.Multiple) then return row end
    end
end

-- Has the player wait while the request asks the servers to take him elsewhere. Calls back, if wanted, with whether they have refused.
function Room.Travel(request, answered) CS.NylGameCore.Instance.SceneMgr:Travel(request, answered) end

function Room.Leave()
    for _, row in pairs(CS.Config_Scene.Datas) do
        if row.SceneType == CS.ZqSceneType.LobbyScene then return CS.NylGameCore.Instance.SceneMgr:LoadSceneWithLoadingPanel(row.UID, 0) end
    end
end

return Room
