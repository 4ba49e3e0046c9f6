-- The page of the shop where items cost gold, gems or pearls.
local Config, Items, Player, Views = require 'part/Config', require 'part/Items', require 'part/Player', require 'Views'
local Goods, Popup, Words = require 'part/Goods', require 'part/Popup', require 'part/Words'

local Store = {}
Store.__index = Store

local TABS = { 'Supplies', 'Materials', 'Equipment', 'Guns', 'Fashion', 'Exchange' }

-- The kind of goods on each tab.
local KINDS = { 'BestProduct', 'EquipMaterial', 'Treasure', 'NewProduct', 'Appearance', 'SeniorMaterials' }

-- The shops of arena, guild and home are not this one.
local SHOPS = { DiamondShop = true, NPCShop = true, SundryShop = true }
local MONEY = { GambleGold = Goods.Gold, GambleGem = Goods.Gems, Pearl = Items.Pearls }
local MOST_AT_ONCE = 999

-- The ways to pay, in the order by which the request names them.
local function prices_of(offer)
    local prices = {}
    for order, way in ipairs { { offer.PrimeCashType, offer.PrimePrice }, { offer.SecondCashType, offer.SecondPrice } } do
        local amount = offer.isDiscount and (way[2] * offer.DiscountValue + 99) // 100 or way[2]
        if MONEY[way[1].Name] then prices[#prices + 1] = { id = MONEY[way[1].Name], amount = amount, order = order } end
    end
    return prices
end

-- The exchange for pearls gives one at a time.
local function buy(offer, price, most)
    local id, avatar, is_exchange = offer.UIDProp, Player.Avatar(), price.id == Items.Pearls
    Popup.Buy({ thing = Goods.Of(id).title, item = id, most = is_exchange and 1 or most, price = price.amount, currency = price.id }, function(count)
        if is_exchange then avatar:DoExchangeItem(offer.UID) else avatar:DoStoreBuyGoods(offer.UID, count, price.order) end
    end)
end

local function choose_price(offer, prices, most)
    if #prices == 1 then return buy(offer, prices[1], most) end
    for _, price in ipairs(prices) do
        price.name, price.about = Goods.Sum(price.id, price.amount) .. ' each', 'You have ' .. Goods.Amount(price.id, Items.Owned(price.id))
    end
    Views.Open(Views.Choose, 'Pay with', prices, function(price) buy(offer, price, most) end)
end

local function fill(cell, offer)
    local row, thing, prices = CS.Config_Props.GetData(offer.UIDProp), Goods.Of(offer.UIDProp), prices_of(offer)
    local has_gun = Items.IsGun(row) and Items.Owned(row.UID) > 0
    local left = offer.isLimitCount and offer.LimitCount - Player.Avatar().StoreData:GetLimitCount(offer.UID) or MOST_AT_ONCE
    local notes, _, days = {}, Items.Dress(row)
    if days then notes[1] = ('To wear for %d days'):format(days) end
    if offer.isLimitCount then notes[#notes + 1] = ('%d of %d left today'):format(left, offer.LimitCount) end
    if offer.isBind then notes[#notes + 1] = 'Bound to you' end
    if prices[2] then notes[#notes + 1] = 'Also for ' .. Goods.Sum(prices[2].id, prices[2].amount) end
    cell:Item('Item', row.UID)
    cell:Write('Name', thing.title)
    cell:Write('Note', #notes > 0 and table.concat(notes, '\n') or thing.about)
    cell:SetActive('Discount', offer.isDiscount)
    cell:Write('Discount/Label', '−' .. 100 - offer.DiscountValue .. '%')
    cell:Price('Price', prices[1].id, prices[1].amount, Items.Owned(prices[1].id))
    if has_gun or left <= 0 then return cell:Button('Buy', has_gun and 'OWNED' or 'SOLD OUT') end
    cell:Button('Buy', prices[1].id == Items.Pearls and 'EXCHANGE' or 'BUY', function() choose_price(offer, prices, math.min(left, row.StackLimit)) end)
end

function Store.New(_, page)
    local store = setmetatable({ page = page }, Store)
    store.list = page:List('Offers', fill, { empty = 'New goods will appear here.' })
    store.tabs = page:Tabs('Tabs', TABS, function()
        store:Refresh()
        store.list:Reveal(1)
    end)
    return store
end

function Store:Show(shelf)
    self.tabs:Choose(shelf or 1)
end

function Store:Refresh()
    self.list:Show(Config.Rows(CS.Config_Store, function(offer)
        return offer.isShopping and SHOPS[offer.ShopType.Name] and offer.ItemType.Name == KINDS[self.tabs.number] and prices_of(offer)[1]
    end))
    self.page:Write('Pearls/Amount', Words.Number(Items.Owned(Items.Pearls)))
end

return Store
