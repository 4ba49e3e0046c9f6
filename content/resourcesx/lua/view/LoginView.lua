-- The picture round the login screen, whose buttons the game itself leads.
local LoginView = {}

function LoginView:OnInit()
    self:OnClick('Practise', require('battle/Fight').Practise)
    -- An update has been installed.
    self:Listen(CS.EventTriggerType.GameUpResEnd, self.ShowVersion)
end

function LoginView:ShowVersion()
    if exists(self.buttons) then self.buttons:Find('Version').Object:GetComponent(CS.Text).Content = 'Version ' .. CS.NylGameCore.Instance.Version end
end

function LoginView:OnShow(buttons)
    local logo = self:Find('Logo')
    logo:KillTweens()
    logo.LocalScale = CS.Vector3.One * 0.7
    logo:ScaleTo(1, 0.25):Ease(CS.Ease.OutBack)
    self.buttons = buttons
    self:ShowVersion()
    if not exists(buttons) then return end
    buttons:KillTweens()
    buttons.AnchoredPosition = CS.Vector2(0, -120)
    buttons:SlideTo(CS.Vector2(0, 0), 0.25):Ease(CS.Ease.OutCubic)
end

return LoginView
