-- Leads the tour of tables/guide/Guide.txt from scene to scene. Nobody has to follow a tip: after a while the next one comes.
local Events, Player, Tour = require 'Events', require 'part/Player', require 'Tour'

local Event = CS.EventTriggerType

local LOBBY = 1001
local REEF, SHOT, CATCH, BACK, PLACES = 270002, Tour.Shot, 270004, 270007, 270008

-- How many seconds each tip is shown at most. Time under a dialog does not count.
local SECONDS = { [REEF] = 20, [SHOT] = 15, [CATCH] = 6, [270005] = 9, [270006] = 10, [BACK] = 8, [PLACES] = 6, [270009] = 6, [270010] = 6 }

local timer

local function guides()
    return CS.NylGameCore.Instance.GuideMgr
end

local function on_begin(args)
    local id, tips = args[0], guides().TipsData
    local left, group = SECONDS[id], tips.ViewGroup
    if not left then return end
    if timer then CS.NylLuaUtils.RemoveTimer(timer) end
    timer = CS.NylGameCore.Instance.TimerMgr:AddTimer(function()
        if tips.Guide ~= id then return false end
        if group.Alpha > 0 then left = left - 1 end
        if left == 0 then CS.NylLuaUtils.OnGotoCompleteGuide(id) end
        return left > 0
    end, 1, 1, 0)
end

local function on_enter_scene(scene)
    if scene.IsTable then
        CS.NylLuaUtils.OnGotoCompleteGuide(REEF)
        CS.NylEventTrigger.Diepatch(Event.LaunchGuide, SHOT)
    elseif scene.UID == LOBBY and Tour.IsOver(SHOT) then
        -- Who has fired and found his way back needs no more of the table.
        for id = CATCH, BACK do CS.NylLuaUtils.OnGotoCompleteGuide(id) end
        CS.NylEventTrigger.Diepatch(Event.LaunchGuide, PLACES)
    end
end

Events.Listen(Event.BeginGuide, on_begin)

-- What guides may wait for, and only scripts announce.
Events.Hear('AvatarReceiveTask', function(id, ret)
    if ret <= 0 then CS.NylEventTrigger.Diepatch(Event.AvatarGetTask, id) end
end)

Events.Hear('RedPacketDrawTask', function(ret)
    if ret <= 0 then CS.NylEventTrigger.Diepatch(Event.DrawEnvelope) end
end)

Events.Hear('ChangeHomeItems', function(piece)
    if Player.Is(CS.Gate.Instance.m_HomeLandInfo.m_OwnGuid) then CS.NylEventTrigger.Diepatch(Event.PutFurniture, piece.m_FurnitureId) end
end)

return { OnEnterScene = on_enter_scene }
