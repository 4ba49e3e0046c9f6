-- The player's contacts as the screens need them. Talks go back to their pool when they end, so only copies and guids are kept.
local Heads, Player = require 'part/Heads', require 'part/Player'

local Contacts = {}

function Contacts.Model()
    local avatar = Player.Avatar()
    return avatar and avatar.FriendMgr
end

function Contacts.People(talk)
    local people = {}
    for guid, member in pairs(talk.Members) do
        people[#people + 1] = { role = guid, name = member.NickName, level = member.Level, is_online = member.IsOnline }
    end
    table.sort(people, function(a, b) return a.role < b.role end)
    return people
end

-- A talk of two goes by the other player.
function Contacts.Describe(talk)
    local about = { name = '' }
    if talk.TalkType == CS.ZqTalkType.GroupChat then
        about = { name = talk.TalkName, is_group = true, size = talk.Members.Count }
    else
        for _, person in ipairs(Contacts.People(talk)) do
            if not Player.Is(person.role) then about = person end
        end
    end
    local unread = talk.UnreadMsg
    about.guid, about.unread = talk.TalkGuid, math.max(0, talk.TotalMsgIndex - talk.ReadMsgIndex)
    about.reminds = talk.ChatMsgRemind
    about.time = math.max(talk.LastTalkTime, unread.Count > 0 and unread[unread.Count - 1].SendTime or 0)
    return about
end

-- The talks of a set, by its name in the model.
function Contacts.Of(set)
    local found = {}
    for _, talk in pairs(Contacts.Model()[set].Talks) do found[#found + 1] = Contacts.Describe(talk) end
    return found
end

-- The talk with a role, if the set has it.
function Contacts.With(set, role)
    for _, about in ipairs(Contacts.Of(set)) do
        if about.role == role then return about end
    end
end

-- What waits in each set, and in all: applications, and lines but those of groups that were told to keep quiet. A talk that stands in several
-- sets counts in the first.
function Contacts.News()
    local applications = Contacts.Model().FriendApplys.Talks.Count
    local news, total, seen = { FriendApplys = applications }, applications, {}
    for _, set in ipairs { 'RecentContacts', 'Friends', 'GroupContacts', 'RecentTeams' } do
        news[set] = 0
        for _, about in ipairs(Contacts.Of(set)) do
            if about.reminds and not seen[about.guid] then news[set], total = news[set] + about.unread, total + about.unread end
            seen[about.guid] = true
        end
    end
    return news, total
end

-- ui/friend/person
function Contacts.ShowPerson(cell, person, about)
    if person.is_group then
        cell:SetActive('Head/Level', false)
        cell:At('Head').picture = nil
        Heads.Await(cell:At('Head'), nil)
        cell:Picture('Head', 'UI/Icon/friends')
    elseif person.photo then
        cell:Head('Head', person.photo, person.level)
    else
        cell:HeadOf('Head', person.role, person.level)
    end
    cell:SetActive('Head/Frame', not person.is_group)
    cell:SetActive('Head/Online', person.is_online)
    cell:WritePlain('Name', person.name)
    cell:WritePlain('About', about or (person.is_online and 'Online' or 'Away'))
    cell:Mark('Mark', person.reminds == false and person.unread > 0 or person.unread)
end

return Contacts
