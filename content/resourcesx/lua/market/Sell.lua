-- The player's own stall, and putting things from the bag on it.
local Config, Entry, Goods, Items = require 'part/Config', require 'part/Entry', require 'part/Goods', require 'part/Items'
local Lists, Popup, Words = require 'Lists', require 'part/Popup', require 'part/Words'

local Sell = {}
Sell.__index = Sell

local STATES = { Public = 'Shown, soon on sale', OnSale = 'On sale', OutDate = '<color=#ff9b9b>Its time is over</color>' }

local gate = CS.Gate.Instance

local function offer_entry(offer)
    local item = offer.ItemData
    return {
        item = item.ItemId, amount = item.ItemCount, title = Goods.Of(item.ItemId).title, note = STATES[offer.CurState.Name], price = offer.PerPrice,
        second = { 'TAKE BACK', function() gate:DoBourseGetBackItem(item.ItemGuid) end },
    }
end

local function new_place_entry()
    local price = Config.Constant('StallPrice')
    local function add()
        Popup.Buy({ verb = 'Add', thing = 'a place to your stall', price = price, currency = Goods.Gems }, function() gate:DoBourseActiveNewStall() end)
    end
    return {
        picture = 'UI/Market/market', title = 'One more place', note = 'Yours for good',
        price = price, currency = Goods.Gems, owned = Items.Owned(Goods.Gems), second = { 'ADD', add },
    }
end

function Sell.New(view, page)
    local most = Config.Constant('MostSaleHours')
    local self = setmetatable({ view = view, form = page:At('Form'), hours = { most // 4, most // 2, most }, stall = page:List('Stall', Entry.Fill) }, Sell)
    self.things = page:List('Things', function(cell, item) Items.Show(cell, '', item) end, {
        key = 'guid', empty = 'What you can sell will appear here.', choose = function(item) self:Choose(item) end,
    })
    self.count = self.form:Amount('Count/Amount', function() self:ShowTotal() end)
    self.price = self.form:Amount('Price/Amount', function() self:ShowTotal() end, true)
    self.time = self.form:Tabs('Hours', Lists.Map(self.hours, function(hours) return hours .. ' hours' end))
    view:HearOn(self, { MyShopSync = Sell.Refresh, MyNewStallSync = Sell.Refresh, OtherSellSameGoods = Sell.OnOthers })
    return self
end

function Sell:Show()
    self.things:Choose()
    self:Refresh()
end

function Sell:Fetch()
    gate:DoBourseGetSelfStallInfo()
    if self.things.chosen then gate:DoBourseGetPartOnSaleItemByUid(self.things.chosen.id) end
end

function Sell:Refresh()
    local stall, entries = gate.BourseSelfData, {}
    local used = stall.StallItemDict.Count
    for number = 1, math.max(used, math.min(stall.StallNum, Config.Constant('MostStalls'))) do
        entries[number] = number <= used and offer_entry(stall.StallItemDict[number]) or { title = 'Free place', note = 'Choose something from your bag' }
    end
    if stall.StallNum < Config.Constant('MostStalls') then entries[#entries + 1] = new_place_entry() end
    self.stall:Show(entries)
    self.things:Show(Items.InBag(function(item) return item.row.BourseConfig.CanSale and not item.is_bound end))
    local item = self.things.chosen
    if item then self.count:SetMost(item.count) else self.things:Choose(1) end
    self.form:SetActive('', self.things.chosen)
    local has_place = used < stall.StallNum
    self.form:Button('Confirm', has_place and 'PUT ON SALE' or 'STALL IS FULL', has_place and function() self:Confirm() end)
end

function Sell:Choose(item)
    local rules = item.row.BourseConfig
    self.form:Write('Name', Items.Title(item))
    self.count:SetRange(1, item.count)
    self.price:SetRange(rules.MinPrice, rules.MaxPrice, rules.DefaultPrice, math.max(1, rules.DefaultPrice // 10))
    self:OnOthers({})
    self.view:Renew()
end

function Sell:OnOthers(offers)
    local item = self.things.chosen
    if not item then return end
    local prices = Lists.Map(offers, function(offer) return offer.ItemData and offer.ItemData.Itemid == item.id and Words.Gold(offer.PerPrice) or nil end)
    local others = #prices > 0 and 'Others ask ' .. table.concat(prices, ' / ') or 'Nobody else sells it'
    self.form:Write('Others', ('Usually %s gold  ·  %s'):format(Words.Gold(item.row.BourseConfig.DefaultPrice), others))
end

function Sell:ShowTotal()
    self.form:Price('Total', Goods.Gold, self.count.value * self.price.value)
end

function Sell:Confirm()
    local item, count, price, hours = self.things.chosen, self.count.value, self.price.value, self.hours[self.time.number]
    local title, gold = Items.Title(item), Words.Gold(price)
    local question = count == 1 and ('Offer %s for %s gold?'):format(title, gold) or ('Offer %d × %s for %s gold each?'):format(count, title, gold)
    Popup.Sure('Sell', question, 'OFFER', function()
        gate:DoBoursePutawayItem(item.guid, count, price, hours)
    end)
end

return Sell
