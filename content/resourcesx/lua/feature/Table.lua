local Events, LuckyBag, Views = require 'Events', require 'table/LuckyBag', require 'Views'

Views.Table = 40031
Views.Guns = 210031
Views.Payouts = 211031

Events.Hear('AvatarExtendCmdTask', LuckyBag.OnOpened)
