local Contacts, Events, Heads, Places = require 'friend/Contacts', require 'Events', require 'part/Heads', require 'Places'
local Player, PlayerCard, Views = require 'part/Player', require 'friend/PlayerCard', require 'Views'

Views.Friends, Views.Group, Views.PlayerCard = 342031, 343031, 344031

Places.Add { name = 'Friends', icon = 'UI/Icon/friends', side = 'Bottom', order = 40, view = Views.Friends }

local LOOK_SECONDS, MOST_MESSAGES = 0.1, 400

local timer, seen_version, is_asking

-- Some pushes raise no event, but all bring a version; and however many come at once, the screens are drawn once.
local function look()
    local model = Contacts.Model()
    if model and model.Version ~= seen_version then
        seen_version = model.Version
        Places.SetNews('Friends', Contacts.Unread('RecentContacts') + model.FriendApplys.Talks.Count)
        for _, watcher in pairs(Contacts.watchers) do watcher() end
    end
    return true
end

-- A talk lets go of its messages only when all is fetched anew.
Events.Hear('ContactChatMsg', function(guid)
    local is_long = Contacts.Model():GetContactTalk(guid).UnreadMsg.Count >= MOST_MESSAGES
    if is_long and not is_asking then Player.Avatar():GetFriendData() end
    is_asking = is_long
end)

Events.Hear('QueryRoleTask', Heads.Take)

Events.Hear('QueryRoleShowInfo', function(source, record)
    local info, call = PlayerCard.Take(source, record)
    if call then return call(info) end
    if info then Views.Open(Views.PlayerCard, info) end
end)

return {
    OnLogin = function()
        Player.Avatar():GetFriendData()
        timer = CS.NylGameCore.Instance.TimerMgr:AddTimer(look, LOOK_SECONDS, LOOK_SECONDS, 0)
    end,
    OnLogout = function()
        if timer then CS.NylGameCore.Instance.TimerMgr:RemoveTimer(timer) end
        timer, seen_version, is_asking, PlayerCard.awaited = nil, nil, nil, nil
        Heads.Forget()
    end,
}
