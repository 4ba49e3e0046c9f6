local Home, Window = require 'home/Home', require 'part/Window'

local HomeView = {}

local CHANGES = {
    'HomeChange', 'GetHomeBaseInfo', 'HomeChangeLocationAddress', 'FurnitureComposeResult', 'HomeFastBuyFurniture', 'LevelUp', 'HalidomInfoChangeSync',
    'HomeAddAttent', 'WarehouseChange', 'UpdateCommunitiesInfo', 'ChangeHouseOwner', 'GetAllCustomList', 'GetSelfCustomInfo', 'BuyUnitItemSync',
    'EventEnterCustomCount',
}

function HomeView:OnInit()
    self.panel = Window.New(self, 'Home', { money = true })
    self.tabs = Window.Pages(self, {
        { 'My Home', 'home/OwnPage' }, { 'Furniture', 'home/FurniturePage' }, { 'Relics', 'home/HalidomPage' }, { 'Neighbours', 'home/NeighboursPage' },
        { 'Town', 'home/TownPage' }, { 'Hunts', 'home/HuntsPage' }, { 'My Scenes', 'home/ScenesPage' }, { 'Units', 'home/UnitsPage' },
    })
    for _, event in ipairs(CHANGES) do self:Hear(event, self.Refresh) end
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
