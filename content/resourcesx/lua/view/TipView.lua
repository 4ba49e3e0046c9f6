-- A line at the top that goes by itself.
local TipView = {}

local SLIDE_SECONDS, READING_SECONDS = 0.22, 1.9

function TipView:OnInit()
    self.panel = self:Find('Panel')
    self.place = self.panel.AnchoredPosition
end

function TipView:Appear()
    local group = self:Find('Panel', CS.Group)
    group:KillTweens()
    group.Alpha = 1
    group:FadeTo(0, SLIDE_SECONDS):Delay(READING_SECONDS):OnDone(function() self:Close() end)
    self.panel:KillTweens()
    self.panel.AnchoredPosition = self.place + CS.Vector2(0, 90)
    self.panel:SlideTo(self.place, SLIDE_SECONDS):Ease(CS.Ease.OutBack)
end

function TipView:OnShow(text)
    self:Write('Panel/Message', text or '')
end

return TipView
