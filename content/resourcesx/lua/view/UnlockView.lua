-- A function that has opened shows itself, and flies to its place in the lobby.
local Sounds = require 'part/Sounds'

local UnlockView = {}

local SHOW_SECONDS, FLIGHT_SECONDS, ICON_AT_REST = 3, 0.55, 100 / 260

function UnlockView:OnInit()
    self:OnClick('Anywhere', self.Fly)
    self:Find('Stage/Rays'):RotateBy(CS.Vector3(0, 0, -3600), 300):Ease(CS.Ease.Linear)
end

function UnlockView:OnShow(text, point, sprite, arrived)
    local title, about = text:match('([^\n]*)\n?(.*)')
    self.point, self.arrived, self.is_flying = point, arrived, false
    self:Write('Stage/Title', title)
    self:Write('Stage/About', about)
    self:Find('Icon', CS.Image).Sprite = sprite
    local icon, stage, mask = self:Find('Icon'), self:Find('Stage', CS.Group), self:Find('mask', CS.Image)
    for _, part in ipairs { icon, stage, mask } do part:KillTweens() end
    self.dark = self.dark or mask.Color
    stage.Alpha, mask.Color = 1, self.dark
    icon:SetAnchPos(0, 70)
    icon:SetScale(0.2, 0.2, 1)
    icon:ScaleTo(1, 0.35):Ease(CS.Ease.OutBack)
    Sounds.Play(Sounds.Win)
    self:After(SHOW_SECONDS, self.Fly)
end

function UnlockView:Fly()
    if self.is_flying then return end
    self.is_flying = true
    local icon = self:Find('Icon')
    icon:KillTweens()
    icon:MoveTo(self.point, FLIGHT_SECONDS):Ease(CS.Ease.InOutQuad)
    icon:ScaleTo(ICON_AT_REST, FLIGHT_SECONDS)
    self:Find('Stage', CS.Group):FadeTo(0, 0.2)
    self:Find('mask', CS.Image):FadeTo(0, FLIGHT_SECONDS)
    self:After(FLIGHT_SECONDS, self.Close)
end

-- However the view goes, the function is open.
function UnlockView:OnHide()
    local arrived = self.arrived
    self.arrived = nil
    if arrived then arrived() end
end

return UnlockView
