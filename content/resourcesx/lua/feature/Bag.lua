local Events, Places, Views = require 'Events', require 'Places', require 'Views'
local Popup, Words = require 'part/Popup', require 'part/Words'

Views.Bag, Views.Gear, Views.Choose = 220031, 221031, 222031

Places.Add { name = 'Bag', icon = 'UI/Icon/bag', side = 'Bottom', order = 10, view = Views.Bag }
Places.Add { name = 'Gear', icon = 'UI/Equipment/gear', side = 'Bottom', order = 20, view = Views.Gear }

local ATTRIBUTES = { { 'Life', 'MaxHp' }, { 'Attack', 'MaxAttack' }, { 'Defence', 'PhyDefence' }, { 'Critical', 'PhyCritical' } }

Events.Hear('BhvNewItemShow', function(gains)
    local things = {}
    for _, gain in ipairs(gains) do things[#things + 1] = { gain.Itemid, gain.Itemnum } end
    Popup.Rewards(things)
end)

Events.Hear('SyncAvatarAttrInfo', function(old_score, old, new_score, new)
    local changes = { ('Score %s → %s'):format(Words.Number(old_score), Words.Number(new_score)) }
    for _, attribute in ipairs(ATTRIBUTES) do
        local change = new[attribute[2]] - old[attribute[2]]
        if change ~= 0 then changes[#changes + 1] = ('<color=%s>%s %+d</color>'):format(change > 0 and '#5ce08a' or '#ff9a9a', attribute[1], change) end
    end
    Popup.Tip(table.concat(changes, '   '))
end)
