-- What the player has sold, and the jobs that he has given or done.
local Entry, Goods, Jobs, Lists, Words = require 'part/Entry', require 'part/Goods', require 'market/Jobs', require 'Lists', require 'part/Words'

local Records = {}
Records.__index = Records

local function deal_entry(deal)
    local name, fish = Words.Plain(deal.NickName), Jobs.Fish(deal.TargetId)
    return {
        fish = deal.TargetId, title = deal.IsEmployer and ('%s caught %s for you'):format(name, fish) or ('You caught %s for %s'):format(fish, name),
        note = ('%s  ·  %s'):format(deal.IsEmployer and 'Paid' or 'Earned', Words.Ago(deal.EndTime)), price = deal.Money,
    }
end

function Records.New(view, page)
    local self = setmetatable({ view = view, list = page:List('List', Entry.Fill) }, Records)
    self.tabs = page:Tabs('Tabs', { 'Sales', 'Past jobs' }, function() self:Show() end)
    view:HearOn(self, { MyShopRecordSync = Records.OnSales, EmployApplyListInfo = Records.OnDeals })
    return self
end

function Records:Show()
    if self.tabs.name == 'Sales' then self:OnSales() else self.list:Show({}, 'Jobs that you have given or done will be noted here.') end
    self.view:Renew()
end

function Records:Fetch()
    if self.tabs.name == 'Sales' then CS.Gate.Instance:DoBourseGetSelfDealRecord() else CS.Gate.Instance:DoGetMyEMployerRecord() end
end

function Records:OnSales()
    if self.tabs.name ~= 'Sales' then return end
    local stall, entries = CS.Gate.Instance.BourseSelfData, {}
    for _, sale in ipairs(stall.RecordList) do
        table.insert(entries, 1, {
            item = sale.ItemId, title = ('%d × %s'):format(sale.Count, Goods.Of(sale.ItemId).title),
            note = 'Sold ' .. Words.Ago(sale.SaleTime), price = sale.TotalPrice,
        })
    end
    if #entries > 1 then
        table.insert(entries, 1, { picture = 'UI/Market/market', title = 'All your sales', note = 'Paid into your purse', price = stall.TotalDealCurrency })
    end
    self.list:Show(entries, 'What your stall sells will be noted here.')
end

function Records:OnDeals(deals)
    if self.tabs.name ~= 'Sales' and Jobs.AreDeals(deals) then self.list:Show(Lists.Map(deals, deal_entry)) end
end

return Records
