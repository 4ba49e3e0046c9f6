local Home, Popup, Window = require 'home/Home', require 'part/Popup', require 'part/Window'

local HomeView = {}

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
    self.panel = Window.New(self, 'Home', { money = true })
    self.tabs = Window.Pages(self, {
        { 'My Home', 'home/OwnPage' }, { 'Furniture', 'home/FurniturePage' }, { 'Relics', 'home/HalidomPage' }, { 'Neighbours', 'home/NeighboursPage' },
        { 'Town', 'home/TownPage' }, { 'Hunts', 'home/HuntsPage' }, { 'My Scenes', 'home/ScenesPage' }, { 'Units', 'home/UnitsPage' },
    })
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
