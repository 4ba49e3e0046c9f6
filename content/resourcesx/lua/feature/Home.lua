local Company, Events, Home, Places = require 'home/Company', require 'Events', require 'home/Home', require 'Places'
local PlayerCard, Popup, Views = require 'friend/PlayerCard', require 'part/Popup', require 'Views'

Views.Home, Views.HomeDoor, Views.Plant = 360031, 362031, 363031

Places.Add { name = 'Home', icon = 'UI/Icon/home', side = 'Bottom', order = 80, view = Views.Home }

PlayerCard.AddButton { label = 'VISIT', when = function(info) return info.HaveHome end, press = function(info) Home.Visit(info.Guid) end }

Events.Hear('BhvUpdateInteractState', Company.OnChange)
Events.Hear('EnterRoomResultPsh', Company.Forget)

for event, tip in pairs {
    HomeFastBuyFurniture = 'It lies in the store of your home.', LevelUp = 'Your home has reached the next level!', BuyHouse = 'This house is yours now.',
    ChangeToTitleDeed = 'The title deed is in your bag.', BuyUnitItemResp = 'The unit has been upgraded.',
} do Events.Hear(event, function() Popup.Tip(tip) end) end

-- The open window shows it by itself.
Events.Hear('RandUnitItemResp', function(gains)
    if not Views.IsOpen(Views.Home) then Popup.Tip(Home.Drawn(gains)) end
end)

-- What changes the own home is dropped until that has been asked for.
return { OnLogin = Home.AskForOwn }
