-- A line at the top that goes by itself. While a dialog is open it stands at the bottom, clear of ribbon, tabs and money.
local TipView = {}

local SLIDE_SECONDS = 0.22
local LEAST_SECONDS, MOST_SECONDS, SECONDS_PER_LETTER = 1.9, 8, 0.045
local WIDEST, HIGHEST, SIDES, ENDS, LEAST_HEIGHT, EDGE = 1500, 170, 112, 44, 84, 8

function TipView:OnInit()
    self.panel = self:Find('Panel')
    self.place = self.panel.AnchoredPosition
    self:Hear('ViewShown', function()
        if not self.is_low and CS.NylUiMgr.Instance.HasDialog then self:Slide() end
    end)
end

-- It slides in once it knows its size.
function TipView:Appear() end

function TipView:Slide()
    self.is_low = CS.NylUiMgr.Instance.HasDialog
    -- More lines take their room above: at a table the cheers stand right below.
    local height = self.panel.Size.Y
    local place = CS.Vector2(0, self.is_low and height + EDGE - self.root.Size.Y or math.min(-EDGE, self.place.Y + height - LEAST_HEIGHT))
    self.panel:KillTweens()
    self.panel.AnchoredPosition = place + CS.Vector2(0, self.is_low and -90 or 90)
    self.panel:SlideTo(place, SLIDE_SECONDS):Ease(CS.Ease.OutBack)
end

function TipView:OnShow(text)
    text = tostring(text or '')
    self:Fit(text)
    self:Slide()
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
