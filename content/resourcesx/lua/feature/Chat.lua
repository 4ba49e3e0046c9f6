local Channels = require 'chat/Channels'
local Events = require 'Events'
local Views = require 'Views'

Views.ChatBar, Views.Chat, Views.LinkedItem = 340031, 341031, 345031

Events.Hear('ReceiveChatMessage', Channels.Add)

Events.Hear('QueryItemInfo', function(item)
    if item then Views.Open(Views.LinkedItem, { id = item.ItemId, count = item.ItemCount, score = item.EquipScore, is_bound = item.IsBind }) end
end)

return {
    OnEnterScene = function() Views.Open(Views.ChatBar) end,
    OnLogout = Channels.ForgetAll,
}
