-- Each page is a table with Init and Show, and with Fetch if it needs more from the servers than the own home and the own scenes.
local Home, Popup, Window = require 'home/Home', require 'part/Popup', require 'part/Window'

local HomeView = {}

local PAGES = {
    { 'My Home', 'OwnPage' }, { 'Furniture', 'FurniturePage' }, { 'Relics', 'HalidomPage' }, { 'Neighbours', 'NeighboursPage' },
    { 'Town', 'TownPage' }, { 'Hunts', 'HuntsPage' }, { 'My Scenes', 'ScenesPage' }, { 'Units', 'UnitsPage' },
}

local CHANGES = {
    'HomeChange', 'GetHomeBaseInfo', 'HomeChangeLocationAddress', 'FurnitureComposeResult', 'HomeFastBuyFurniture', 'LevelUp', 'HalidomInfoChangeSync',
    'HomeAddAttent', 'WarehouseChange', 'UpdateCommunitiesInfo', 'ChangeHouseOwner', 'GetAllCustomList', 'GetSelfCustomInfo', 'BuyUnitItemSync',
    'EventEnterCustomCount',
}

local TIPS = {
    HomeFastBuyFurniture = 'It lies in the store of your home.', LevelUp = 'Your home has reached the next level!', BuyHouse = 'This house is yours now.',
    ChangeToTitleDeed = 'The title deed is in your bag.', BuyUnitItemResp = 'The unit has been upgraded.',
}

function HomeView:OnInit()
    self.panel, self.pages = Window.New(self, 'Home', { money = true }), {}
    local names = {}
    for number, page in ipairs(PAGES) do
        names[number] = page[1]
        self.pages[number] = setmetatable({ view = self, page = self.panel:At((page[1]:gsub(' ', ''))) }, { __index = require('home/' .. page[2]) })
        self.pages[number]:Init()
    end
    self.tabs = self.panel:Tabs('Tabs', names, function(number)
        self.page = self.pages[number]
        self:Refresh()
        self:Renew()
    end)
    for _, event in ipairs(CHANGES) do self:Hear(event, self.Refresh) end
    for event, tip in pairs(TIPS) do self:Hear(event, function() Popup.Tip(tip) end) end
end

function HomeView:OnShow(tab)
    self.tabs:Choose(tab or self.tabs.number)
end

function HomeView:Fetch()
    Home.AskForOwn()
    CS.Gate.Instance:GetSelfCustomSceneViewData()
end

function HomeView:Refresh()
    self.page:Show()
end

return HomeView
