local Events, LuckyBag, Room, Views = require 'Events', require 'table/LuckyBag', require 'table/Room', require 'Views'

Views.Table = 40031
Views.Guns = 210031
Views.Payouts = 211031

Events.Hear('AvatarExtendCmdTask', LuckyBag.OnOpened)

Events.Hear('GambleSyncTask', function(avatar, seat)
    if avatar.IsPlayer then Room.energy = seat.GoldConsume end
end)
