local Events, Goods, Lists, Places = require 'Events', require 'part/Goods', require 'Lists', require 'Places'
local Player, Popup, Views = require 'part/Player', require 'part/Popup', require 'Views'

Views.Mail = 200031

Places.Add { name = 'Mail', icon = 'UI/Icon/mail', side = 'Bottom', order = 90, view = Views.Mail }

-- Whoever sends thousands of mails must not have them all fetched: only those of the newest page are known, and what has arrived since is counted.
local NEWEST = 20
local mails, arrived = {}, 0

local function mark()
    Places.SetNews('Mail', arrived + Lists.Count(mails, function(mail) return mail.is_new or mail.has_gift end))
end

Events.Hear('NewMailRecieved', function()
    arrived = arrived + 1
    mark()
end)

Events.Hear('GetMailListPaged', function(start, page)
    if start > 0 then return end
    mails, arrived = {}, 0
    for _, mail in ipairs(page) do
        mails[mail.MailGuid] = { is_new = not mail.HaveRead, has_gift = mail.ItemState == CS.ZqMailItemState.CanAcquire.Value }
    end
    mark()
end)

for event, done in pairs { MailReadContent = { 'is_new' }, MailAcquireItems = { 'has_gift' }, MailDelete = { 'is_new', 'has_gift' } } do
    Events.Hear(event, function(guid)
        for _, what in ipairs(done) do (mails[guid] or {})[what] = false end
        mark()
    end)
end

-- What lies in the letters that he has opened, by their guids: when he takes it, the reply does not name it.
local attached = {}

Events.Hear('MailReadContent', function(guid, _, items) attached[guid] = Goods.Things(items, 'ItemCount') end)

Events.Hear('MailAcquireItems', function(guid)
    Popup.Rewards(attached[guid] or {})
    attached[guid] = nil
end)

return { OnLogin = function() Player.Avatar():GetMailListPaged(0, NEWEST) end }
