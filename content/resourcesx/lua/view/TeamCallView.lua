local Player, RollCall, Room = require 'part/Player', require 'team/RollCall', require 'table/Room'
local Team, Words = require 'team/Team', require 'part/Words'

local TeamCallView = {}

local ANSWER = CS.ZqTeamMemberConfirmType
local COMES, STAYS, THINKS = '<color=#5ce08a>Comes along</color>', '<color=#ff8080>Stays</color>', '<color=#a9d8f2>Thinking…</color>'

function TeamCallView:OnInit()
    self.panel = self:At('Panel')
    self.panel:Write('Ribbon/Title', 'Setting off')
    self:Hear('TeamEnterChange', self.Fill)
    self:Hear('TeamStillEnter', self.Fill)
end

function TeamCallView:OnShow()
    self:Every(0.1, self.ShowTime)
    self:Fill()
end

function TeamCallView:ShowTime()
    RollCall.EndInTime()
    local left = RollCall.current and math.max(0, RollCall.current.ends - Time.Now) or 0
    self.panel:Progress('Time', left, RollCall.SECONDS, left > 0 and Words.TimeLeft(left) or 'The captain decides')
end

function TeamCallView:Fill()
    local call, avatar, panel = RollCall.current, Player.Avatar(), self.panel
    local team, is_captain = Team.Own()
    if not call or not team then return self:Close() end
    self:ShowTime()
    local members, room = Team.Members(team), Team.RoomName(team.m_TargetId)
    for number = 1, Team.PLACES do
        local cell, member = panel:At('Answers/Answer' .. number), members[number]
        cell:SetActive('', member)
        if member then
            local answer = call.answers[member.Guid]
            Team.Head(cell, 'Head', member.Guid, member.Level, member.Guid == team.m_CaptainGuid)
            cell:WritePlain('Name', member.Nickname)
            cell:Write('State', answer == ANSWER.Agree and COMES or (answer == ANSWER.Refuse or call.is_closed) and STAYS or THINKS)
        end
    end
    if call.is_closed then
        panel:Write('Question', 'Not all come along. Go to ' .. room .. ' anyway?')
        panel:Button('Buttons/No', 'STAY', function() avatar:TeamEnterRoomConfirmEnd(false) end)
        Team.Offer(panel, 'Buttons/Yes', 'GO', function() Room.Travel(function() avatar:TeamEnterRoomConfirmEnd(true) end) end)
    elseif is_captain then
        panel:Write('Question', 'Who comes along to ' .. room .. '?')
        panel:Button('Buttons/No', 'CALL OFF', function() avatar:TeamEnterRoomConfirm(false) end)
        panel:SetActive('Buttons/Yes', false)
    elseif call.answers[avatar.Guid] == ANSWER.Agree then
        panel:Write('Question', 'Waiting for the others to come to ' .. room)
        panel:Button('Buttons/No', 'CLOSE', function() self:Close() end)
        panel:SetActive('Buttons/Yes', false)
    else
        panel:Write('Question', 'Will you come along to ' .. room .. '?')
        panel:Button('Buttons/No', 'STAY', function()
            avatar:TeamEnterRoomConfirm(false)
            self:Close()
        end)
        Team.Offer(panel, 'Buttons/Yes', 'COME', function() avatar:TeamEnterRoomConfirm(true) end)
    end
end

return TeamCallView
