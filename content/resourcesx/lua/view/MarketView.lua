local Items, Window = require 'part/Items', require 'part/Window'

local MarketView = {}

function MarketView:OnInit()
    self.panel = Window.New(self, 'Market', { money = true })
    self.tabs = Window.Pages(self, {
        { 'Buy', 'market/Buy' }, { 'Sell', 'market/Sell' }, { 'Jobs', 'market/Orders' }, { 'Workers', 'market/Workers' },
        { 'My work', 'market/MyWork' }, { 'Records', 'market/Records' },
    })
    Items.Watch(self)
end

function MarketView:OnShow(tab)
    self.tabs:Choose(tab or 1)
end

function MarketView:Refresh()
    if self.page.Refresh then self.page:Refresh() end
end

return MarketView
