local Contacts, Invitations, PlayerCard = require 'friend/Contacts', require 'part/Invitations', require 'friend/PlayerCard'
local Popup, Window = require 'part/Popup', require 'part/Window'
local Player, Wish = require 'part/Player', require 'part/Wish'

local GroupView = {}

function GroupView:OnInit()
    local panel = Window.New(self, 'Group')
    self.panel = panel
    self.members = panel:List('Members', function(cell, person)
        Contacts.ShowPerson(cell, person, person.role == self.captain and 'Captain' or nil)
        cell:OnClick('', function() PlayerCard.Open(person.role) end)
    end)
    self.guests = panel:List('Guests', function(cell, person)
        Contacts.ShowPerson(cell, { role = person.role, name = person.name, level = person.level, is_online = person.is_online })
        cell:Button('Invite', self.invitations:ButtonFor(person.role))
    end)
    self.invitations = Invitations.New(self, function(role) Player.Avatar():GroupContactTalkInvite(self.guid, role) end,
        function() self.guests:Refresh() end)
    self:HearTogether({ 'ContactsChange' }, self.ShowGroup)
    self.reminds = self:Switch('Remind', function(is_on) Player.Avatar():GroupTalkChatMsgRemindSet(self.guid, is_on) end)
    self.invites = self:Switch('Invites', function(is_on) Player.Avatar():GroupTalkAllowMemberInviteSet(self.guid, is_on) end)
    panel:Button('Leave', 'LEAVE', function()
        Popup.Sure('Leave group', 'You can come back only when you are invited again.', 'LEAVE', function() Player.Avatar():ExitGroupContactTalk(self.guid) end)
    end)
    panel:Button('Dissolve', 'DISSOLVE', function()
        Popup.Sure('Dissolve group', 'The group and its messages end for all members.', 'DISSOLVE',
            function() Player.Avatar():DestoryGroupContactTalk(self.guid) end)
    end)
end

-- The wish that a switch stands for.
function GroupView:Switch(path, send)
    local switch, wish = self.panel:Find(path .. '/Switch', CS.Toggle), nil
    wish = Wish.New(self, false, function() switch.IsOn = wish:Value() end)
    switch.Changed:Add(function(is_on)
        if is_on ~= wish:Value() then wish:Ask(is_on, function() send(is_on) end) end
    end)
    return wish
end

function GroupView:OnShow(guid)
    self.guid = guid
    self.invitations:Forget()
    self:ShowGroup()
end

function GroupView:ShowGroup()
    local talk = Contacts.Model():GetContactTalk(self.guid)
    if not talk then return self:Close() end
    self.captain = talk.CaptainGuid
    local is_captain, guests = Player.Is(self.captain), {}
    local may_invite = is_captain or talk.AllowMemberInvite
    for _, friend in ipairs(may_invite and Contacts.Of('Friends') or {}) do
        -- A talk may come without its other member.
        if friend.role and not talk.Members:ContainsKey(friend.role) then guests[#guests + 1] = friend end
    end
    self.panel:WritePlain('Name', talk.TalkName)
    self.members:Show(Contacts.People(talk))
    self.guests:Show(guests, may_invite and 'No friend of yours is left to invite.' or 'Only the captain invites to this group.')
    self.panel:SetActive('Dissolve', is_captain)
    self.reminds:Confirm(talk.ChatMsgRemind)
    self.invites:Confirm(talk.AllowMemberInvite)
    self.panel:Find('Invites/Switch', CS.Toggle).Interactable = is_captain
end

return GroupView
