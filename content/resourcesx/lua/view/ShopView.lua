local Items, Lists, Player, Window = require 'part/Items', require 'Lists', require 'part/Player', require 'part/Window'

local ShopView = {}

function ShopView:OnInit()
    self.panel = Window.New(self, 'Shop', { money = true })
    self.tabs = Window.Pages(self, {
        { 'Store', 'shop/Store' }, { 'Top up', 'shop/TopUp' }, { 'VIP', 'shop/Vip' }, { 'Envelopes', 'shop/Envelopes' },
        { 'Lucky dips', 'shop/LuckyDips' }, { 'Records', 'shop/Records' },
    })
    Items.Watch(self, { 'BhvGoodsLimitCount' })
    self:Hear('ChargePrivilegeInfoTask', self.ShowMark)
end

-- What follows the tab's name goes to its page.
function ShopView:OnShow(tab, ...)
    self.tabs:Choose(tab or 1, ...)
end

function ShopView:Fetch()
    Player.Avatar():GetChargePrivilegeInfo()
end

function ShopView:Refresh()
    if self.page.Refresh then self.page:Refresh() end
end

function ShopView:ShowMark(_, cards)
    self.tabs:Mark('VIP', Lists.Count(cards, function(card) return card.Receivable end) > 0)
end

return ShopView
