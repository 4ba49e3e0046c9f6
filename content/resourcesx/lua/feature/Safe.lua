local Events, Places, Popup = require 'Events', require 'Places', require 'part/Popup'
local Views, Words = require 'Views', require 'part/Words'

Views.Safe = 242031

Places.Add { name = 'Safe', icon = 'UI/Safe/safe', side = 'Right', order = 40, view = Views.Safe }

Events.Hear('WarehouseOperation', function(ret, _, kept)
    if not Popup.Refused(ret) then Popup.Tip(('Your safe holds %s gold now.'):format(Words.Gold(kept))) end
end)

Events.Hear('ModifyWarehousePassword', function(ret)
    if ret <= 0 then return Popup.Tip('Your safe has its new password.') end
    -- The open window says why by itself.
    if not Views.IsOpen(Views.Safe) then Popup.Refused(ret) end
end)

Events.Hear('WarehouseTransfer', function(ret, amount)
    if not Popup.Refused(ret) then Popup.Tip(('You have sent %s gold.'):format(Words.Gold(amount))) end
end)
