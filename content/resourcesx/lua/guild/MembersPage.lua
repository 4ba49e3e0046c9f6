-- The members, and the talk with one of them.
local Contacts, News, PlayerCard, TalkPane = require 'friend/Contacts', require 'guild/News', require 'friend/PlayerCard', require 'friend/TalkPane'
local Popup, Views, Words = require 'part/Popup', require 'Views', require 'part/Words'
local Player = require 'part/Player'

local MembersPage = {}
MembersPage.__index = MembersPage

local PAGE, MOST_LINES = 20, 500

function MembersPage.New(view, part)
    local self = setmetatable({ view = view, lines = {} }, MembersPage)
    self.list = part:List('List', function(cell, member)
        member.unread = News.unread[member.role]
        local rank = member.role == Player.Avatar().GuildPresident and 'President · ' or ''
        Contacts.ShowPerson(cell, member, rank .. 'Has given ' .. Words.ShortGold(member.given))
    end, { key = 'role', choose = function(member) self:Choose(member) end })
    self.pane = TalkPane.New(part:At('Talk'), function(text) Player.Avatar():OnSendChatMsg(self.list.chosen.role, text) end, { without_links = true })
    part:Button('Channel', 'GUILD CHAT', function() Views.Open(Views.Chat, 'Guild') end)
    part:Button('Find', 'FIND MEMBER', function()
        local question = { title = 'Find a member', message = 'The number in the profile', button = 'FIND' }
        Popup.Number(question, function(id) Player.Avatar():OnSearchGuildMember(id) end)
    end)
    view:HearOn(self, {
        FetchMemberListTask = self.OnMembers,
        SearchMemberGuildTask = self.OnFound,
        -- The reply to a line does not bring it along.
        GuildChatTask = function(_, ret) if ret == 0 then self:Pull(0) end end,
        GuildChatPull = function(_, ret, guid, _, _, lines) if ret == 0 then self:Add(guid, lines, lines.Count == 0) end end,
        GuildChatPush = function(_, guid, _, _, lines) self:Add(guid, lines) end,
    })
    return self
end

function MembersPage:Show()
    self.list:Choose(nil)
    self:ShowTalk()
end

function MembersPage:Fetch()
    Player.Avatar():OnFetchGuildMember()
end

function MembersPage:OnMembers(records)
    local members = {}
    for _, record in ipairs(records) do
        members[#members + 1] = { role = record.RoleGuid, name = record.Name, level = record.Level, photo = record.HeadImgUrl, given = record.Contribution }
    end
    self.list:Show(members)
    self:ShowTalk()
end

function MembersPage:OnFound(record)
    for number, member in ipairs(record and self.list.rows or {}) do
        if member.role == record.RoleGuid then
            self.list:Reveal(number)
            return self.list:Choose(number)
        end
    end
    Popup.Tip('No member has this number.')
end

function MembersPage:Choose()
    self.lines, self.is_whole = {}, false
    self:ShowTalk()
    self:Pull(0)
    self.pane:Select()
end

function MembersPage:Partner()
    local member = self.list.chosen
    return member and not Player.Is(member.role) and member or nil
end

function MembersPage:Pull(before)
    if self:Partner() then Player.Avatar():OnPullChatMsg(self:Partner().role, PAGE, before) end
end

function MembersPage:Add(guid, records, is_end)
    local partner, held = self:Partner(), {}
    if partner and partner.role == guid then
        for _, line in ipairs(self.lines) do held[line.key] = true end
        for _, record in ipairs(records) do
            local name = record.RoleGuid == guid and partner.name or Player.Avatar().Nickname
            if not held[record.Index] then
                table.insert(self.lines, { key = record.Index, sender = record.RoleGuid, name = name, text = Words.Line(record.Content, 120) })
            end
        end
        table.sort(self.lines, function(a, b) return a.key < b.key end)
        while #self.lines > MOST_LINES do table.remove(self.lines, 1) end
        self.is_whole, News.unread[guid] = self.is_whole or is_end, nil
        News.Show()
        self.view:ShowMarks()
        self:ShowTalk()
    end
    self.list:Refresh()
end

function MembersPage:ShowTalk()
    local member, first = self:Partner(), self.lines[1]
    if not member then return self.pane:ShowNobody('Choose another member to write to.') end
    local buttons = { { 'CARD', function() PlayerCard.Open(member.role) end } }
    if self.view:IsPresident() then
        buttons[2] = { 'REMOVE', function()
            Popup.Sure('Remove member', 'Shall ' .. Words.Plain(member.name, 20) .. ' leave the guild?', 'REMOVE', function()
                Player.Avatar():OnKickMemberOut(member.role)
            end)
        end }
    end
    self.pane:Show {
        talk = member.role, name = member.name, lines = self.lines, buttons = buttons, empty = 'Say hello!',
        older = first and first.key > 1 and not self.is_whole and #self.lines < MOST_LINES and function() self:Pull(first.key) end,
    }
end

return MembersPage
