-- The question whether the team sets off. It is kept here: answers come while its view still loads.
local Events, Team, Views = require 'Events', require 'team/Team', require 'Views'

-- While one is open, "current" has the answers by guid, "ends", and "is_closed" once the captain has to decide.
local RollCall = { SECONDS = 20, current = nil }

local function captain()
    local team = Team.Own()
    return team and team:GetMember(team.m_CaptainGuid)
end

local function is_in_target(scene)
    local room = CS.Config_CopyType.GetData(Team.Own().m_TargetId)
    return room ~= nil and room.SceneID == scene
end

Events.Hear('TeamEnterBegin', function()
    RollCall.current = { answers = {}, ends = Time.Now + RollCall.SECONDS, room = captain() and captain().CurRoomId }
    Views.Open(Views.TeamCall)
end)

Events.Hear('TeamEnterChange', function(results)
    if not RollCall.current then return end
    for _, result in ipairs(results) do RollCall.current.answers[result.MemberGuid] = result.Result end
end)

Events.Hear('TeamStillEnter', function()
    if RollCall.current then RollCall.current.is_closed, RollCall.current.ends = true, Time.Now + RollCall.SECONDS end
end)

local function finish()
    RollCall.current = nil
    CS.NylUiMgr.Instance:Hide(Views.TeamCall)
end

Events.Hear('TeamEnterEnd', finish)

-- Only its failure has to be told. The team has set off when its captain is in their room, and who is no longer in it hears no end at all.
Events.Hear('TeamMemberChange', function()
    local leader = captain()
    if RollCall.current and (not leader or leader.CurRoomId ~= RollCall.current.room and is_in_target(leader.CurSceneId)) then finish() end
end)

-- A change of scene closes all views.
function RollCall.OnEnterScene(scene)
    if not RollCall.current then return end
    if not Team.Own() or is_in_target(scene.UID) then return finish() end
    Views.Open(Views.TeamCall)
end

-- First the members have time to answer, then the captain to decide.
function RollCall.EndInTime()
    if RollCall.current and Time.Now > RollCall.current.ends + RollCall.SECONDS then finish() end
end

return RollCall
