-- The question whether the team sets off. It is kept here: answers come while its view still loads.
local Team, Views = require 'team/Team', require 'Views'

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

function RollCall.Begin()
    RollCall.current = { answers = {}, ends = Time.Now + RollCall.SECONDS, room = captain() and captain().CurRoomId }
    Views.Open(Views.TeamCall)
end

function RollCall.OnAnswers(results)
    if not RollCall.current then return end
    for _, result in ipairs(results) do RollCall.current.answers[result.MemberGuid] = result.Result end
end

function RollCall.AskCaptain()
    if RollCall.current then RollCall.current.is_closed, RollCall.current.ends = true, Time.Now + RollCall.SECONDS end
end

function RollCall.Finish()
    RollCall.current = nil
    CS.NylUiMgr.Instance:Hide(Views.TeamCall)
end

-- Only its failure has to be told. The team has set off when its captain is in their room, and who is no longer in it hears no end at all.
function RollCall.OnMembers()
    local leader = captain()
    if RollCall.current and (not leader or leader.CurRoomId ~= RollCall.current.room and is_in_target(leader.CurSceneId)) then RollCall.Finish() end
end

-- A change of scene closes all views.
function RollCall.OnEnterScene(scene)
    if not RollCall.current then return end
    if not Team.Own() or is_in_target(scene.UID) then return RollCall.Finish() end
    Views.Open(Views.TeamCall)
end

-- First the members have time to answer, then the captain to decide.
function RollCall.EndInTime()
    if RollCall.current and Time.Now > RollCall.current.ends + RollCall.SECONDS then RollCall.Finish() end
end

return RollCall
