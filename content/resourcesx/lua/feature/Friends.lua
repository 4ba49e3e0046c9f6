local Contacts, Events, Heads, Places = require 'friend/Contacts', require 'Events', require 'part/Heads', require 'Places'
local Player, PlayerCard, Soon, Views = require 'part/Player', require 'friend/PlayerCard', require 'Soon', require 'Views'

Views.Friends, Views.Group, Views.PlayerCard = 342031, 343031, 344031

Places.Add { name = 'Friends', icon = 'UI/Icon/friends', side = 'Bottom', order = 40, view = Views.Friends }

local MOST_MESSAGES = 400

local is_asking

Events.Hear('ContactsChange', Soon(function()
    -- While another role is on its way to the player, he has none.
    if Contacts.Model() then Places.SetNews('Friends', (select(2, Contacts.News()))) end
end))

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

return { OnLogin = function() Player.Avatar():GetFriendData() end }
