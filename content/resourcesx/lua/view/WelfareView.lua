local DipPage, Offer, Rewards = require 'welfare/DipPage', require 'task/Offer', require 'welfare/Rewards'
local Player, SignInPage, Window = require 'part/Player', require 'welfare/SignInPage', require 'part/Window'

local WelfareView = {}

-- Those without a page of their own are lists of offers, which Rewards makes under the same name.
local TABS = { 'Sign in', 'Gifts', 'Milestones', 'Lucky dip', 'Friends', 'Account' }

function WelfareView:OnInit()
    self.panel = Window.New(self, 'Rewards', { money = true })
    self.tabs = self.panel:Tabs('Tabs', TABS, function() self:OnTab() end)
    self.offers = self.panel:List('Offers/List', Offer.Fill)
    self.sign_in = SignInPage.New(self.panel:At('Signin'))
    self.dip = DipPage.New(self, self.panel:At('Luckydip'))
    self:Hear('GetWelfareData', self.OnData)
end

function WelfareView:OnShow()
    self.is_fresh = true
    self.tabs:Choose(self:FirstTab())
    -- The times of the gifts run.
    self:Every(1, function()
        if self.tabs.name == 'Gifts' then self:Refresh() end
    end)
end

function WelfareView:Fetch()
    Player.Avatar():GetWelfareData()
end

function WelfareView:OnHide()
    if Player.Avatar() then self.dip:Finish() end
end

-- Where something waits; for one who has run out of gold, the help.
function WelfareView:FirstTab()
    if not Rewards.data then return 1 end
    if Rewards.data.RelieveData.CanReceive then return 'Gifts' end
    local news = Rewards.News()
    for _, tab in ipairs(TABS) do
        if (news[tab] or 0) > 0 then return tab end
    end
    return 1
end

function WelfareView:OnData(data)
    if not data then return end
    local needs_help = self.is_fresh and Rewards.data.RelieveData.CanReceive
    self.is_fresh = false
    if needs_help then self.tabs:Choose('Gifts') else self:Refresh() end
end

function WelfareView:OnTab()
    if self.tabs.name == 'Lucky dip' then self.dip:Ask() end
    self:Refresh()
    if #self.offers.rows > 0 then self.offers:Reveal(1) end
end

function WelfareView:Refresh()
    local tab = self.tabs.name
    self.panel:SetActive('Offers', Rewards.data and Rewards[tab])
    self.panel:SetActive('Signin', Rewards.data and tab == 'Sign in')
    if not Rewards.data then return end
    for name, count in pairs((Rewards.News())) do self.tabs:Mark(name, count) end
    if Rewards[tab] then self.offers:Show(Offer.Sorted(Rewards[tab]())) end
    if tab == 'Sign in' then self.sign_in:Show() end
    if tab == 'Lucky dip' then self.dip:Show() end
end

return WelfareView
