-- The player's items as the screens need them. The game's own go back to a pool when they change, so these are copies.
local Goods, Player, Words = require 'part/Goods', require 'part/Player', require 'part/Words'

local Items = { Normal = CS.RoleBagType.Bag_Normal, Task = CS.RoleBagType.Bag_Task, Warehouse = CS.RoleBagType.Bag_Warehouse, Pearls = 4001 }

-- The names of the attributes, by their id.
Items.Attributes = { 'Life', 'Attack', 'Defence', 'Critical' }

local Source = CS.AttributeSrcType

function Items.Is(row, kind)
    return row.ItemType == CS.ZqMaterialMajorType[kind]
end

-- Guns are equipment too, but are owned and not worn.
function Items.IsGun(row)
    return Items.Is(row, 'Equip') and row.ItemLevel == 0
end

-- Of a thing that activates a dress: the part that it is worn on, and for how many days.
function Items.Dress(row)
    local event = CS.Config_UseItemEvent.GetData(row.PropsEvent)
    if event and event.ItemEventType == CS.ZqItemEventType.GetSuit then return event.Param, event.Param2 end
end

-- How much he has at hand of a thing, or of money.
function Items.Owned(id)
    local avatar, row = Player.Avatar(), CS.Config_Props.GetData(id)
    if row and Items.Is(row, 'Currency') and id ~= Items.Pearls then return avatar[row.ItemSmall.Name] end
    return avatar.SelfbagInfo:GetItemCountByItemID(id, Items.Normal)
end

local function bonus(entry)
    return { text = ('%s +%s'):format(Items.Attributes[entry.AttrId] or 'Bonus', Words.Number(entry.AttrValue)), index = entry.AttrIndex }
end

-- Of equipment: its bonuses by the name of their source and their number, its strengthening, and its stones by their socket.
local function add_gear(copy, item)
    copy.bonuses, copy.stones = { Normal = {}, Strengthen = {}, Entry = {} }, {}
    for source, entries in pairs(item.pb_AttrMap) do
        local group = {}
        for _, entry in ipairs(entries) do group[#group + 1] = bonus(entry) end
        copy.bonuses[Source(source).Name] = group
    end
    copy.strength = copy.bonuses.Strengthen[1] and copy.bonuses.Strengthen[1].index or 0
    for _, stone in ipairs(item.pb_DiamondList) do
        local entries = stone:GetAttrList()
        copy.stones[stone.InsetPos + 1] = { id = stone.DiamondId, text = entries.Count > 0 and bonus(entries[0]).text or '' }
    end
end

-- None for an empty place, and for a thing that the tables do not know.
function Items.Copy(item)
    local row = item and not item:IsNullItem() and CS.Config_Props.GetData(item.ItemId)
    if not row then return end
    local copy = { guid = item.ItemGuid, id = item.ItemId, count = item.ItemCount, is_bound = item.IsBind, score = item.EquipScore, row = row }
    if Items.Is(row, 'Equip') and not Items.IsGun(row) then add_gear(copy, item) end
    return copy
end

local function copies(list, wanted)
    local found = {}
    for _, item in ipairs(list) do
        local copy = Items.Copy(item)
        if copy and (not wanted or wanted(copy)) then found[#found + 1] = copy end
    end
    return found
end

-- What lies in the normal bag and is wanted.
function Items.InBag(wanted)
    return copies(Player.Avatar().SelfbagInfo.ItemList, wanted)
end

function Items.Worn()
    local worn = copies(Player.Avatar().SelfbagInfo:GetEquipList(), function(item) return item.bonuses end)
    for _, piece in ipairs(worn) do piece.is_worn = true end
    table.sort(worn, function(a, b) return a.row.ItemSmall < b.row.ItemSmall end)
    return worn
end

function Items.Title(item)
    return Goods.Of(item.id).title .. ((item.strength or 0) > 0 and ' +' .. item.strength or '')
end

-- What a piece of equipment adds, a line for each source.
function Items.Bonuses(piece)
    local lines = {}
    local function add(label, color, group)
        local texts = {}
        for _, one in pairs(group) do texts[#texts + 1] = one.text end
        if #texts > 0 then lines[#lines + 1] = ('<color=%s>%s%s</color>'):format(color, label, table.concat(texts, ', ')) end
    end
    add('', '#ffe27a', piece.bonuses.Normal)
    add('Strengthened: ', '#5ce08a', piece.bonuses.Strengthen)
    add('Entries: ', '#8fdcff', piece.bonuses.Entry)
    add('Stones: ', '#e0bcff', piece.stones)
    return table.concat(lines, '\n')
end

-- Fills a ui/part/item with an item, or empties it.
function Items.Show(part, path, item)
    if not item then return part:Item(path) end
    if not item.bonuses then return part:Item(path, item.id, item.count) end
    part:Item(path, item.id, item.strength > 0 and '+' .. item.strength or nil, Items.Bonuses(item))
end

-- Has a view call its Refresh once after whatever changes what the player owns, however many messages tell of it.
function Items.Watch(view, more_events)
    local changed = view:HearTogether({ 'BhvChangeBagItem', 'BhvResetBagItem', 'RoleInfoChange', table.unpack(more_events or {}) }, view.Refresh)
    view:Listen(CS.EventTriggerType.MyMoneyChange, changed)
end

return Items
