local Views = require 'Views'

local SettingsView = {}

local SWITCHES = { Sound = 'audiosetting', Music = 'bgmsetting', Vibration = 'vibrationsetting' }

function SettingsView:OnInit()
    for name, key in pairs(SWITCHES) do
        local toggle = self:Find('Panel/Switches/' .. name .. '/Switch', CS.Toggle)
        toggle.IsOn = CS.NylCoreSetting.GetPlayerString(key) ~= 'off'
        toggle.Changed:Add(function(is_on) CS.NylCoreSetting.SetCoreString(key, is_on and 'on' or 'off') end)
    end
    self:Write('Panel/Version', 'Version ' .. CS.NylGameCore.Instance.Version)
    self:CanBeClosed()
    self:OnClick('Panel/LogOut', self.AskToLogOut)
end

function SettingsView:AskToLogOut()
    self:Close()
    Views.Open(Views.Prompt, 'Log out', 'Leave the game and go back to the login?', 'LOG OUT', 'STAY', CS.NylLuaUtils.OnLoginOut)
end

return SettingsView
