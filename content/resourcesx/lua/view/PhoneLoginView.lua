local PhoneLoginView = {}

function PhoneLoginView:OnInit()
    self:OnClick('Panel/Close', self.GiveUp)
    self:OnClick('Panel/LogIn', self.LogIn)
end

function PhoneLoginView:OnShow()
    self:Find('Panel/Phone', CS.InputField):Select()
end

function PhoneLoginView:LogIn()
    local phone, code = self:Find('Panel/Phone', CS.InputField).Content, self:Find('Panel/Code', CS.InputField).Content
    if phone == '' or code == '' then return end
    self:Close()
    CS.NylLuaUtils.OnPhoneLogin(phone, code)
end

-- The login screen waits to be told.
function PhoneLoginView:GiveUp()
    self:Close()
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.ClosePhoneLogin)
end

return PhoneLoginView
