local Popup = require 'part/Popup'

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
    Popup.Sure('Log out', 'Leave the game and go back to the login?', 'LOG OUT', CS.NylLuaUtils.OnLoginOut, 'STAY')
end

return SettingsView
