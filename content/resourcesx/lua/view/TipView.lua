-- A line at the top that goes by itself.
local TipView = {}

local SLIDE_SECONDS = 0.22
local LEAST_SECONDS, MOST_SECONDS, SECONDS_PER_LETTER = 1.9, 8, 0.045
local WIDEST, HIGHEST, SIDES, ENDS, LEAST_HEIGHT = 1500, 170, 112, 44, 84

function TipView:OnInit()
    self.panel = self:Find('Panel')
    self.place = self.panel.AnchoredPosition
end

function TipView:Appear()
    self.panel:KillTweens()
    self.panel.AnchoredPosition = self.place + CS.Vector2(0, 90)
    self.panel:SlideTo(self.place, SLIDE_SECONDS):Ease(CS.Ease.OutBack)
end

function TipView:OnShow(text)
    text = tostring(text or '')
    self:Fit(text)
    local group, letters = self:Find('Panel', CS.Group), #text:gsub('<[^<>]*>', '')
    group:KillTweens()
    group.Alpha = 1
    group:FadeTo(0, SLIDE_SECONDS):Delay(math.max(LEAST_SECONDS, math.min(MOST_SECONDS, letters * SECONDS_PER_LETTER))):OnDone(function() self:Close() end)
end

-- It grows with its words, and into more lines before it would leave the window.
function TipView:Fit(text)
    local message, box = self:Find('Panel/Message', CS.Text), self:Find('Panel/Message')
    box:SetSize(WIDEST, HIGHEST)
    message.Content = text
    local size = message.PreferredSize
    local width, height = math.min(WIDEST, math.ceil(size.X) + 1), math.min(HIGHEST, math.ceil(size.Y))
    box:SetSize(width, height)
    self.panel:SetSize(width + SIDES, math.max(LEAST_HEIGHT, height + ENDS))
end

return TipView
