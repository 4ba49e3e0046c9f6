local Popup = require 'part/Popup'

local PhoneLoginView = {}

function PhoneLoginView:OnInit()
    self:OnClick('Panel/Close', self.GiveUp)
    self:OnClick('Panel/LogIn', self.LogIn)
end

function PhoneLoginView:OnShow()
    self:Find('Panel/Phone', CS.InputField):Select()
end

function PhoneLoginView:LogIn()
    local phone, code = self:Find('Panel/Phone', CS.InputField), self:Find('Panel/Code', CS.InputField)
    if phone.Content == '' then return self:AskFor(phone, 'Please enter your phone number') end
    if code.Content == '' then return self:AskFor(code, 'Please enter the code from the message') end
    self:Close()
    CS.NylLuaUtils.OnPhoneLogin(phone.Content, code.Content)
end

function PhoneLoginView:AskFor(field, text)
    Popup.Tip(text)
    field:Select()
end

-- The login screen waits to be told.
function PhoneLoginView:GiveUp()
    self:Close()
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.ClosePhoneLogin)
end

return PhoneLoginView
