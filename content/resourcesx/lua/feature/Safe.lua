local Events, Places, Popup = require 'Events', require 'Places', require 'part/Popup'
local Views, Words = require 'Views', require 'part/Words'

Views.Safe = 242031

Places.Add { name = 'Safe', icon = 'UI/Safe/safe', side = 'Right', order = 40, view = Views.Safe }

Events.Hear('WarehouseTransfer', function(ret, amount)
    if not Popup.Refused(ret) then Popup.Tip(('You have sent %s gold.'):format(Words.Gold(amount))) end
end)
