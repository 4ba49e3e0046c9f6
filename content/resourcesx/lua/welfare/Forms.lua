-- What the player types for a binding or a gift. Nothing of it is kept.
local Player, Popup, Views = require 'part/Player', require 'part/Popup', require 'Views'

local Forms = {
    -- Another platform's account has been bound. No record tells of an earlier one.
    has_account = false,
}

local DEVICE_ACCOUNT = 1

function Forms.GiftCode()
    Views.Open(Views.Form, {
        title = 'Gift code', message = 'Type the code that you were given.', fields = { 'Code' }, button = 'REDEEM', answer = 'WelfareCdKeyReward',
        send = function(code) Player.Avatar():GetCdkeyReward(code) end,
    })
end

function Forms.Introducer()
    Views.Open(Views.Form, {
        title = 'Introducer', message = "Your friend finds his number in his profile. You can name one player only.", fields = { 'Player number' },
        button = 'NAME', answer = 'BindIntroducer', is_number = true,
        send = function(number) Player.Avatar():OnBindIntroducer(math.tointeger(tonumber(number)) or 0) end,
        done = function(number) Player.Avatar().UidIntro = math.tointeger(tonumber(number)) end,
    })
end

function Forms.Phone()
    Views.Open(Views.Form, {
        title = 'Phone number', message = 'Type your number and its code of 4 to 8 digits.', fields = { 'Phone number', 'Code' }, button = 'BIND',
        answer = 'WelfareBindingMobile',
        send = function(phone, code) Player.Avatar():OnBindingMobile(phone, code) end,
    })
end

-- Who has not bound a phone yet can do so with the same press.
function Forms.Identity(has_phone)
    local fields = { 'Full name', 'Number of the card' }
    if not has_phone then table.move({ 'Phone number, if you like', 'Its code' }, 1, 2, 3, fields) end
    Views.Open(Views.Form, {
        title = 'Identity', message = 'As printed on your identity card.\nNo other player sees it.', fields = fields, needed = 2,
        button = 'CONFIRM', answer = 'RealIdentityAuth',
        send = function(name, card, phone, code) Player.Avatar():OnRealIdentityAuth(name, card, phone or '', code or '', Player.Avatar().Nickname) end,
    })
end

function Forms.Account()
    Views.Open(Views.Form, {
        title = 'Another account', message = 'Type the sign-in code that the other platform shows you.', fields = { 'Sign-in code' }, button = 'BIND',
        answer = 'BindOpenAccount', is_secret = true,
        send = function(code) Player.Avatar():BindOpenAccount(DEVICE_ACCOUNT, code, '') end,
        done = function()
            Forms.has_account = true
            Popup.Tip('The account is bound.')
        end,
    })
end

return Forms
