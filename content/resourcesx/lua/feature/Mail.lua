local Events, Lists, Places, Player, Views = require 'Events', require 'Lists', require 'Places', require 'part/Player', require 'Views'

Views.Mail = 200031

Places.Add { name = 'Mail', icon = 'UI/Icon/mail', side = 'Bottom', order = 90, view = Views.Mail }

local function count_anew()
    local avatar = Player.Avatar()
    if avatar then avatar:GetMailList() end
end

for _, event in ipairs { 'NewMailRecieved', 'MailReadContent', 'MailAcquireItems', 'MailDelete' } do Events.Hear(event, count_anew) end

Events.Hear('GetMailList', function(mails)
    Places.SetNews('Mail', Lists.Count(mails, function(mail) return not mail.HaveRead or mail.ItemState == CS.ZqMailItemState.CanAcquire.Value end))
end)

return { OnLogin = count_anew }
