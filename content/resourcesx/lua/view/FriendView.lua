local Contacts, Markup, PlayerCard, TalkPane = require 'friend/Contacts', require 'chat/Markup', require 'friend/PlayerCard', require 'friend/TalkPane'
local Popup, Views, Window, Words = require 'part/Popup', require 'Views', require 'part/Window', require 'part/Words'
local Player = require 'part/Player'

local FriendView = {}

local NAMES = { 'Talks', 'Friends', 'Groups', 'Requests', 'Team mates', 'Black list' }
local TABS = {
    Talks = { set = 'RecentContacts', empty = 'Your talks will appear here. Find a player to begin one.' },
    Friends = { set = 'Friends', empty = 'No friends yet. Find a player by name, or click one in the chat.' },
    Groups = { set = 'GroupContacts', empty = 'A group lets several friends talk together.' },
    Requests = { set = 'FriendApplys', empty = 'Nobody waits for your answer.' },
    ['Team mates'] = { set = 'RecentTeams', empty = 'Players from your last teams will appear here.' },
    ['Black list'] = { set = 'Blacks', empty = 'You have blocked nobody.' },
}

local function by_time(a, b)
    if a.time ~= b.time then return a.time > b.time end
    return a.guid > b.guid
end

local function by_presence(a, b)
    if a.is_online ~= b.is_online then return a.is_online == true end
    return a.name < b.name or a.name == b.name and a.guid < b.guid
end

local function tab_with_news()
    local news = Contacts.News()
    for _, name in ipairs(NAMES) do
        if (news[TABS[name].set] or 0) > 0 then return name end
    end
end

function FriendView:OnInit()
    self.panel = Window.New(self, 'Friends')
    self.tabs = self.panel:Tabs('Tabs', NAMES, function()
        self.list:Choose(nil)
        self:ShowAll()
    end)
    self.list = self.panel:List('Page/List', function(cell, row)
        local about = row.is_group and Words.Several(row.size, 'member') or row.is_online and 'Online' or 'Away'
        Contacts.ShowPerson(cell, row, row.time > 0 and about .. ' · ' .. Words.Ago(row.time) or about)
    end, { key = 'guid', choose = function()
        self.wanted = nil
        self:ShowTalk()
        self.pane:Select()
    end })
    self.pane = TalkPane.New(self.panel:At('Page/Talk'), function(text, links) Player.Avatar():ContactChat(self.list.chosen.guid, text, links) end)
    self.panel:Button('Page/Find', 'FIND PLAYER', function()
        Popup.Text({ title = 'Find a player', message = 'The name, or the number in the profile', hint = 'Finn', button = 'FIND' }, PlayerCard.Find)
    end)
    self:HearTogether({ 'ContactsChange' }, self.ShowAll)
    self:Hear('ContactHistoryMsg', function(_, guid, added)
        -- The answer to a second click brings nothing either, but the first has moved the beginning.
        self.is_whole[guid] = added.Count == 0 and self.asked_below == Contacts.Model():GetContactTalk(guid):GetMinMsgIndex()
        self:ShowTalk()
    end)
end

-- With a role, the talk with him is opened.
function FriendView:OnShow(role)
    -- is_whole: the talks of which the server has nothing older. known: the lines of the open talk, by their index.
    self.is_whole, self.known = {}, {}
    self.wanted = nil
    if role then self:Await(function(row) return row.role == role end, function() Player.Avatar():ChatWithStanger(role) end) end
    local tab = not role and tab_with_news()
    self.tabs:Choose(role and 'Talks' or tab or 'Friends')
    -- Who comes for the mark on the button finds what it stands for.
    if not tab then return end
    self.wanted = function(row) return tab == 'Requests' or row.unread > 0 end
    self:ShowAll()
end

function FriendView:ShowAll()
    local tab, news = TABS[self.tabs.name], Contacts.News()
    local rows = Contacts.Of(tab.set)
    table.sort(rows, self.tabs.name == 'Talks' and by_time or by_presence)
    self.list:Show(rows, tab.empty)
    for _, name in ipairs(NAMES) do self.tabs:Mark(name, news[TABS[name].set]) end
    if self.tabs.name == 'Requests' then
        self.panel:Button('Page/More', 'DECLINE ALL', news.FriendApplys > 0 and function() Player.Avatar():ClearFriendApply() end)
    else
        self.panel:Button('Page/More', 'NEW GROUP', function() self:AskForGroup() end)
    end
    for number, row in ipairs(self.wanted and rows or {}) do
        if self.wanted(row) then
            self.list:Reveal(number)
            return self.list:Choose(number)
        end
    end
    self:ShowTalk()
end

-- Asks for a talk, which opens once it is there.
function FriendView:Await(wanted, ask)
    self.wanted = wanted
    self:Request(ask, function(is_refused)
        if is_refused and self.wanted == wanted then self.wanted = nil end
    end)
end

function FriendView:AskForGroup()
    Popup.Text({ title = 'New group', message = 'What shall it be called?', limit = 16, button = 'CREATE' }, function(name)
        local before = {}
        for _, group in ipairs(Contacts.Of('GroupContacts')) do before[group.guid] = true end
        self:Await(function(row) return row.is_group and not before[row.guid] end, function() Player.Avatar():BuildGroupContactTalk(name) end)
        self.tabs:Choose('Groups')
    end)
end

function FriendView:ShowTalk()
    local row = self.list.chosen
    local talk = row and Contacts.Model():GetContactTalk(row.guid)
    if not talk then
        local whom = self.tabs.name == 'Groups' and 'a group' or 'a player'
        return self.pane:ShowNobody(#self.list.rows > 0 and 'Choose ' .. whom .. ' on the left.' or 'Your talk with ' .. whom .. ' opens here.')
    end
    if self.pane.talk ~= row.guid then self.known = {} end
    local lines = self:LinesOf(talk)
    local has_older = (lines[1] and lines[1].key - 1 or talk.TotalMsgIndex) > 0 and not self.is_whole[row.guid]
    local older = has_older and function()
        self.asked_below = lines[1] and lines[1].key or 0
        Player.Avatar():GetTalkMoreMsgHistory(row.guid)
    end
    local is_mute = self.tabs.name == 'Black list'
    self.pane:Show {
        talk = row.guid, name = row.name, lines = lines, older = older, is_mute = is_mute, buttons = self:ButtonsFor(row),
        empty = is_mute and 'You hear nothing from this player.' or self.tabs.name == 'Requests' and 'This player wants to be your friend.' or 'Say hello!',
    }
    if talk.ReadMsgIndex < talk.TotalMsgIndex then
        talk.ReadMsgIndex = talk.TotalMsgIndex
        Player.Avatar():ReadContactTalkMsg(row.guid, talk.TotalMsgIndex)
    end
    if older and #lines == 0 then older() end
end

-- A line that was made before keeps its measures.
function FriendView:LinesOf(talk)
    local lines, known = {}, {}
    for _, messages in ipairs { talk.MsgHistory, talk.UnreadMsg } do
        for _, message in ipairs(messages) do
            local index = message.MsgIndex
            local line = self.known[index]
            if not line then
                local sender = message.Sender
                line = { key = index, sender = sender, name = talk.Members:ContainsKey(sender) and talk.Members[sender].NickName or 'A former member' }
                line.text, line.links = Markup.OfTalk(message.Content)
            end
            if not known[index] then lines[#lines + 1], known[index] = line, line end
        end
    end
    self.known = known
    table.sort(lines, function(a, b) return a.key < b.key end)
    return lines
end

function FriendView:ButtonsFor(row)
    local tab = self.tabs.name
    -- A talk may come without its other member.
    if not row.is_group and not row.role and tab ~= 'Talks' then return {} end
    local first = row.is_group and { 'MEMBERS', function() Views.Open(Views.Group, row.guid) end }
        or { 'CARD', row.role and function() PlayerCard.Open(row.role) end }
    if tab == 'Talks' then return { first, { 'PUT AWAY', function() Player.Avatar():RemoveFromRecentContacts(row.role or row.guid) end } } end
    if row.is_group then return { first } end
    if tab == 'Black list' then return { first, { 'UNBLOCK', function() Player.Avatar():RemoveBlack(row.role) end } } end
    if tab ~= 'Requests' then return { first } end
    return { first, { 'DECLINE', function() Player.Avatar():RemoveFriend(row.role) end }, { 'ACCEPT', function() Player.Avatar():AddFriend(row.role) end } }
end

return FriendView
