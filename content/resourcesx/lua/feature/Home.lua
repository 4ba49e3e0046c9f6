local Home, Places, PlayerCard, Views = require 'home/Home', require 'Places', require 'friend/PlayerCard', require 'Views'

-- It has to hear from the start.
require 'home/Company'

Views.Home, Views.HomeDoor, Views.Plant = 360031, 362031, 363031

Places.Add { name = 'Home', icon = 'UI/Icon/home', side = 'Bottom', order = 80, view = Views.Home }

PlayerCard.AddButton { label = 'VISIT', when = function(info) return info.HaveHome end, press = function(info) Home.Visit(info.Guid) end }

-- What changes the own home is dropped until that has been asked for.
return { OnLogin = Home.AskForOwn }
