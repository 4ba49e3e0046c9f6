-- What the screens of a fight share.
local Fight = { COVE = 280001 }

local CAPTAIN = 1011

function Fight.Scene()
    return CS.NylGameCore.Instance.SceneMgr.currentScene
end

-- The player's own unit, once it is there.
function Fight.Captain()
    local scene = Fight.Scene()
    return scene and exists(scene.Master) and scene.Master or nil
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

function Fight.Leave()
    if not Fight.IsPractice() then return CS.Gate.Instance:BackToLastCityScene() end
    CS.NylGameCore.Instance.SceneMgr:BackToChose()
end

-- All that a row of DropUnit names, as { { id, amount }, ... }.
function Fight.Award(id)
    local things = {}
    for _, item in ipairs(CS.Config_DropUnit.GetData(id).DropItemList.DropItem) do things[#things + 1] = { item.ItemId, item.Count } end
    return things
end

return Fight
