local Events = require 'Events'
local Places = require 'Places'
local Views = require 'Views'

Views.Mail = 200031

Places.Add { name = 'Mail', icon = 'UI/Icon/mail', side = 'Bottom', order = 90, view = Views.Mail }

local function count_anew()
    local avatar = CS.Gate.Instance.PlayerAvatar
    if avatar then avatar:GetMailList() end
end

for _, event in ipairs { 'NewMailRecieved', 'MailReadContent', 'MailAcquireItems', 'MailDelete' } do Events.Hear(event, count_anew) end

Events.Hear('GetMailList', function(mails)
    local waiting = 0
    for _, mail in ipairs(mails) do
        if not mail.HaveRead or mail.ItemState == CS.ZqMailItemState.CanAcquire.Value then waiting = waiting + 1 end
    end
    Places.SetNews('Mail', waiting)
end)

return { OnLogin = count_anew }
