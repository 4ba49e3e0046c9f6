-- What the player types for a binding or a gift. None of the secrets is kept.
local Player, Popup, Views = require 'part/Player', require 'part/Popup', require 'Views'

local Forms = {
    -- The events that bring the results.
    ANSWERS = { 'WelfareCdKeyReward', 'BindIntroducer', 'WelfareBindingMobile', 'RealIdentityAuth', 'BindOpenAccount' },
    -- Another platform's account has been bound since the login.
    has_account = false,
}

local DEVICE_ACCOUNT = 1

-- The one whose reply is awaited.
local introducer

-- No record tells of either, and the form may be closed by then.
function Forms.OnIntroducer(ret)
    if ret <= 0 and introducer then Player.Avatar().UidIntro = introducer end
    introducer = nil
end

function Forms.OnAccount(ret)
    if ret > 0 then return end
    Forms.has_account = true
    Popup.Tip('The account is bound.')
end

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
        send = function(number)
            introducer = math.tointeger(tonumber(number)) or 0
            Player.Avatar():OnBindIntroducer(introducer)
        end,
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
    })
end

return Forms
