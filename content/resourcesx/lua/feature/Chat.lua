local Channels = require 'chat/Channels'
local Events = require 'Events'
local Items = require 'part/Items'
local Views = require 'Views'

Views.ChatBar, Views.Chat, Views.LinkedItem = 340031, 341031, 345031

Events.Hear('ReceiveChatMessage', Channels.Add)

Events.Hear('QueryItemInfo', function(item)
    local copy = Items.Copy(item)
    if copy then Views.Open(Views.LinkedItem, copy) end
end)

return { OnEnterScene = function() Views.Open(Views.ChatBar) end }
