-- Giving an item away: to whom, how many, and what the server says.
local Config, Contacts, Items, Player = require 'part/Config', require 'friend/Contacts', require 'part/Items', require 'part/Player'
local PlayerCard, Popup, Views, Words = require 'friend/PlayerCard', require 'part/Popup', require 'Views', require 'part/Words'

local Presents = {}

local function confirm(item, role, name)
    local function give(count) Player.Avatar():DoPresentItem(role, item.guid, count) end
    if item.count > 1 then
        Popup.Amount({ title = 'Give', item = item.id, most = item.count, message = 'For ' .. Words.Plain(name) .. ' to keep.', button = 'GIVE' }, give)
    else
        Popup.Sure('Give', ('Give %s to %s?'):format(Items.Title(item), Words.Plain(name)), 'GIVE', function() give(1) end)
    end
end

local function ask_name(item)
    Popup.Text({ title = 'Give to', message = 'Who is to have it?', hint = 'Name or player number', button = 'NEXT', limit = 24 }, function(key)
        PlayerCard.Find(key, function(found)
            if Views.IsOpen(Views.Bag) then confirm(item, found.Guid, found.Nick) end
        end)
    end)
end

function Presents.Begin(item)
    local choices = { { name = 'Another player…', about = 'By name or number', is_player = true } }
    for _, friend in ipairs(Contacts.Of('Friends')) do
        table.insert(choices, #choices, { name = friend.name, about = 'Your friend', is_player = true, level = friend.level, role = friend.role })
    end
    if #choices == 1 then return ask_name(item) end
    Views.Open(Views.Choose, 'Give to', choices, function(choice)
        if choice.role then confirm(item, choice.role, choice.name) else ask_name(item) end
    end)
end

function Presents.OnGiven(ret, count)
    if Popup.Refused(ret) then return end
    Popup.Tip(('Your present has arrived: %d of %d for today.'):format(count, Config.Constant('PresentsADay')))
end

return Presents
