-- The offers of the exchange market: by kind, those that are only shown yet, and those that the player follows.
local Config, Entry, Goods, Items = require 'part/Config', require 'part/Entry', require 'part/Goods', require 'part/Items'
local Lists, Popup, Words = require 'Lists', require 'part/Popup', require 'part/Words'

local Buy = {}
Buy.__index = Buy

local ALL = 0
local SORTS = { [0] = 'NEWEST FIRST', 'CHEAPEST FIRST', 'DEAREST FIRST' }
local LISTS = {
    { name = 'On sale', type = 'OnSale', empty = 'Nobody sells this now. What others put on sale will appear here.' },
    { name = 'Coming', type = 'Public', empty = 'Rare things are shown here for a while before they go on sale.' },
    { name = 'Followed', type = 'OnSaleAttent', empty = 'Offers that you follow will appear here.' },
    { name = 'Awaited', type = 'PublicAttent', empty = 'Coming offers that you follow will appear here.' },
}

local gate = CS.Gate.Instance

local function fill_kind(cell, kind)
    cell:Picture('Icon', kind.id == ALL and 'UI/Market/market' or Goods.Of(kind.id).icon)
    cell:Write('Name', kind.id == ALL and 'Everything' or Goods.Of(kind.id).title)
    cell:Write('Count', kind.count)
end

local function buy(item, price)
    Popup.Buy({ thing = Items.Title(item), item = item.id, most = item.count, price = price }, function(count)
        gate:DoBourseBuyItem(item.guid, count, gate.BourseSys.PageIndex)
    end)
end

local function is_own(guid)
    for _, offer in pairs(gate.BourseSelfData.StallItemDict) do
        if offer.ItemData.ItemGuid == guid then return true end
    end
end

local function offer_entry(offer)
    local item, price, follows = Items.Copy(offer.ItemData), offer.PerPrice, offer.IsAttent
    -- What is taken back stays on its page, without any left.
    if not item or item.count == 0 then return end
    local is_coming = offer.CurState == CS.ZqBourseItemState.Public
    local facts = { item.bonuses and 'Score ' .. Words.Number(item.score) or item.count .. (item.count > 1 and ' left, price for one' or ' left') }
    if offer.AttentNum > 0 then facts[#facts + 1] = offer.AttentNum .. ' following' end
    return {
        item = item.id, amount = item.count, more = item.bonuses and Items.Bonuses(item), title = Items.Title(item), note = table.concat(facts, '  ·  '),
        price = price, owned = Items.Owned(Goods.Gold),
        first = is_coming and { 'IN ' .. Words.TimeLeft(offer.PublicEndTime - Words.Now()) } or is_own(item.guid) and { 'YOURS' }
            or { 'BUY', function() buy(item, price) end },
        second = follows and { 'UNFOLLOW', function() gate:DoBourseCancelItemAttent(item.guid) end }
            or { 'FOLLOW', function() gate:DoBourseAddItemAttent(item.guid) end },
    }
end

function Buy.New(view, page)
    local self = setmetatable({ view = view, page = page, kind = ALL, sort = 0, list = page:List('List', Entry.Fill) }, Buy)
    self.ids = Lists.Map(Config.Rows(CS.Config_Props, function(row) return row.BourseConfig.CanSale end), function(row) return row.UID end)
    self.kinds = page:List('Kinds', fill_kind, { key = 'id', empty = 'Nothing has this name.', choose = function(kind)
        self.kind = kind.id
        self.tabs:Choose(1)
    end })
    self.search = page:Find('Search', CS.InputField)
    self.search.Changed:Add(function()
        self:ShowKinds()
        self.kinds:Reveal(1)
        if not self.kinds.chosen then self.kinds:Choose(1) end
    end)
    -- It has searched already, and Enter must press nothing of what was found.
    self.search.Submitted:Add(function() Pointer:Select(nil) end)
    self.tabs = page:Tabs('Tabs', Lists.Map(LISTS, function(list) return list.name end), function() self:Turn(1) end)
    self.pager = page:Pager('Pager', function(number) self:Turn(number) end)
    page:OnClick('Sort', function()
        self.sort = (self.sort + 1) % (#SORTS + 1)
        self:Turn(1)
    end)
    view:HearOn(self, { ExchangeGoodsSyncList = Buy.OnPage, ExchangeGoodsSync = Buy.Refresh, ExchangeGoodsSellCount = Buy.ShowKinds, MyShopSync = Buy.Refresh })
    return self
end

function Buy:Show()
    self.search.Content = ''
    self:ShowKinds()
    self.kinds:Choose(1)
    self.view:StopTimer(self.timer)
    self.timer = self.view:Every(1, function() if self.view.page == self then self:CountDown() end end)
end

function Buy:Turn(number)
    self.number, self.is_new = number, true
    self.page:SetActive('Sort', LISTS[self.tabs.number].type == 'OnSale')
    self.page:Write('Sort/Label', SORTS[self.sort])
    self.view:Renew()
end

function Buy:Fetch()
    local type = LISTS[self.tabs.number].type
    gate:DoBourseGetSelfStallInfo()
    gate:DoBourseGetSellItemCount(self.ids)
    if type == 'OnSale' then return gate:DoBourseGetOnSaleItem(self.kind, self.number - 1, self.sort) end
    if type == 'Public' then return gate:DoBourseGetPublicItem(self.number - 1) end
    if type == 'OnSaleAttent' then return gate:DoBourseGetOnSaleAttentItem() end
    gate:DoBourseGetPublicAttentItem()
end

function Buy:OnPage(_, index, _, _, pages)
    self:Refresh()
    if self.is_new then self.list:Reveal(1) end
    self.is_new = false
    self.pager:Show(index + 1, pages)
end

function Buy:Refresh()
    local list, market = LISTS[self.tabs.number], gate.BourseSys
    if market.PageType.Name == list.type then self.list:Show(Lists.Map(market.BourseItemList, offer_entry), list.empty) end
end

-- An offer whose time has come leaves the list of the coming ones.
function Buy:CountDown()
    for _, offer in ipairs(gate.BourseSys.BourseItemList) do
        if offer.CurState == CS.ZqBourseItemState.Public then
            if offer.PublicEndTime < Words.Now() then return self.view:Renew() end
            return self:Refresh()
        end
    end
end

-- Without a search only what is on sale is named.
function Buy:ShowKinds()
    local search, counts, total = Words.Trim(self.search.Content):lower(), {}, 0
    for id, count in pairs(gate.BourseSys.BourseItemSellCount) do counts[id], total = count, total + count end
    local kinds = { search == '' and { id = ALL, count = total } or nil }
    for _, id in ipairs(self.ids) do
        local count = counts[id] or 0
        if search == '' and (count > 0 or id == self.kind) or search ~= '' and Goods.Of(id).name:lower():find(search, 1, true) then
            kinds[#kinds + 1] = { id = id, count = count }
        end
    end
    self.kinds:Show(kinds)
end

return Buy
