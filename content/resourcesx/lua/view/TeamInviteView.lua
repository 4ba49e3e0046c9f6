-- Whom the captain can ask: friends who are online, and the players in his room.
local Invitations, Player, PlayerCard = require 'part/Invitations', require 'part/Player', require 'friend/PlayerCard'
local Popup, Team, Window = require 'part/Popup', require 'team/Team', require 'part/Window'

local TeamInviteView = {}

local function candidates(team)
    local avatar, found, known = Player.Avatar(), {}, {}
    local function add(guid, name, level, about)
        if not known[guid] and not team:GetMember(guid) then found[#found + 1] = { guid = guid, name = name, level = level, about = about } end
        known[guid] = true
    end
    for _, talk in pairs(avatar.FriendMgr.Friends.Talks) do
        for guid, person in pairs(talk.Members) do
            if person.IsOnline then add(guid, person.NickName, person.Level, 'Friend') end
        end
    end
    for guid, other in pairs(CS.Gate.Instance.Entities) do
        if other.IsPlayerAvatar and other.SimpleTeamData.m_TeamGuid == 0 then add(guid, other.Nickname, other.Level, 'In this room') end
    end
    return found
end

function TeamInviteView:OnInit()
    local panel = Window.New(self, 'Invite')
    self.list = panel:List('List', function(cell, person) self:FillPerson(cell, person) end,
        { empty = 'Friends who are online and players in this room will be listed here.' })
    panel:Button('Search', 'INVITE BY NAME', function()
        Popup.Text({ title = 'Invite', message = 'The name or the number of a player.', hint = 'Finn', button = 'INVITE' }, function(name)
            PlayerCard.Find(name, function(found) if self.is_shown then self.invitations:Invite(found.Guid) end end)
        end)
    end)
    self.invitations = Invitations.New(self, function(role) Player.Avatar():TeamInvitePlayer(role) end, function() self.list:Refresh() end)
    self:Hear('TeamMemberChange', self.Fill)
end

function TeamInviteView:OnShow()
    self.invitations:Forget()
    self:Fill()
end

function TeamInviteView:Fill()
    local team, is_captain = Team.Own()
    if not is_captain or team.m_Members.Count >= Team.PLACES then return self:Close() end
    self.list:Show(candidates(team))
end

function TeamInviteView:FillPerson(cell, person)
    Team.Head(cell, 'Head', person.guid, person.level, false)
    cell:WritePlain('Name', person.name)
    cell:Write('About', person.about)
    cell:Button('Invite', self.invitations:ButtonFor(person.guid))
end

return TeamInviteView
