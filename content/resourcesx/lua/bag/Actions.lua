-- What can be done with an item of a bag. Each action answers with the label of its button and what that does, or with nothing.
local Config, Goods, Items, Player = require 'part/Config', require 'part/Goods', require 'part/Items', require 'part/Player'
local Popup, Presents, Views, Words = require 'part/Popup', require 'bag/Presents', require 'Views', require 'part/Words'

local Actions = {}

local function how_many(item, title, button, call, message)
    if item.count == 1 then return call(1) end
    Popup.Amount({ title = title, item = item.id, most = item.count, button = button, message = message }, call)
end

-- How many of each thing the player wants to use, until the servers have said that he can.
local wanted = {}

local function prepare(item, count)
    wanted[item.guid] = count
    Player.Avatar():DoItemUsePrepare(item.guid)
end

function Actions.OnPrepared(guid)
    local count = wanted[guid]
    if not count then return end
    wanted[guid] = nil
    Player.Avatar():DoItemUseDoEvent(guid, count)
end

local function use(item)
    local event = CS.Config_UseItemEvent.GetData(item.row.PropsEvent)
    if not event then return end
    if Items.Dress(item.row) then return 'TRY ON', function() Views.Open(Views.Gear, 'Fashion', item.id) end end
    if event.ItemEventType == CS.ZqItemEventType.ShootArrow then
        return 'SHOOT', function() how_many(item, 'Shoot', 'SHOOT', function(count) Player.Avatar():OnShootArrow(item.id, count) end) end
    end
    return 'USE', function()
        if event.UseInterval > 0 then return prepare(item, 1) end
        how_many(item, 'Use', 'USE', function(count) prepare(item, count) end)
    end
end

-- One kind of charm is at hand at the table: the space bar uses it.
local function keep_at_hand(item)
    local is_at_hand = Player.Avatar().QuickUseItem == item.id
    return is_at_hand and 'NOT BY SPACE BAR' or 'USE BY SPACE BAR', function() Player.Avatar():QuickUseItemSet(is_at_hand and 0 or item.id) end
end

local function merge(item)
    local needed, next_stone = Config.Constant('StonesToMerge'), nil
    for _, row in pairs(CS.Config_Props.Datas) do
        if row.ItemSmall == item.row.ItemSmall and row.ItemLevel == item.row.ItemLevel + 1 then next_stone = row.UID end
    end
    if not next_stone then return end
    return 'MERGE ' .. needed, Items.Owned(item.id) >= needed and function()
        local question = ('Merge %d × %s into one %s?'):format(needed, Goods.Of(item.id).title, Goods.Of(next_stone).title)
        Popup.Sure('Merge', question, 'MERGE', function() Player.Avatar():DoDiamondMerge(item.id) end)
    end
end

function Actions.Main(item)
    if item.bonuses then return 'WEAR', function() Player.Avatar():DoEquipOnPlayer(item.guid) end end
    if Items.Is(item.row, 'Diamond') then return merge(item) end
    if item.row.IsQuickUse then return keep_at_hand(item) end
    return use(item)
end

function Actions.Improve(item)
    if item.bonuses then return 'IMPROVE', function() Views.Open(Views.Gear, 'Equipment', item.guid) end end
end

function Actions.PutAway(item)
    if not Items.IsGun(item.row) then return 'PUT AWAY', function() Player.Avatar():DoMoveBagItemToWarehouse(item.guid) end end
end

function Actions.TakeOut(item)
    return 'TAKE OUT', function() Player.Avatar():DoMoveBagItemFromWarehouse(item.guid) end
end

function Actions.Give(item)
    if item.row.CanBeGiving and not item.is_bound then return 'GIVE', function() Presents.Begin(item) end end
end

function Actions.TakeApart(item)
    for _, recipe in pairs(CS.Config_Decomposition.Datas) do
        if recipe.CurItemId == item.id then
            return 'TAKE APART', function()
                local parts = {}
                for _, part in ipairs(recipe.DecompositionSrcList.DecompositionSrcInfo) do
                    parts[#parts + 1] = part.Count .. ' × ' .. Goods.Of(part.ItemId).title
                end
                local gives = table.concat(parts, ' and ')
                local function take_apart(count) Player.Avatar():DoItemDecompose(recipe.UID, count) end
                if item.count > 1 then return how_many(item, 'Take apart', 'TAKE APART', take_apart, 'Each becomes ' .. gives .. '.') end
                -- The request names the kind of thing, not the piece.
                local which = item.bonuses and Items.Owned(item.id) > 1 and 'your weakest ' .. Goods.Of(item.id).title or Items.Title(item)
                Popup.Sure('Take apart', ('Take %s apart for %s?'):format(which, gives), 'TAKE APART', function() take_apart(1) end)
            end
        end
    end
end

function Actions.Sell(item)
    if not item.row.CanBeRecycle or item.row.SalePrice <= 0 then return end
    return 'SELL', function()
        local what = (item.count > 1 and 'all ' .. Words.Number(item.count) .. ' × ' or '') .. Items.Title(item)
        local question = ('Sell %s for %s gold?'):format(what, Words.Gold(item.count * item.row.SalePrice))
        Popup.Sure('Sell', question, 'SELL', function() Player.Avatar():DoBagItemRecycle { item.guid } end)
    end
end

return Actions
