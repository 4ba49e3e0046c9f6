local Notices, Part = require 'part/Notices', require 'part/Part'

local NoticeView = {}

local SECONDS, CHECK_SECONDS, DOUBLE_CLICK_SECONDS = 25, 0.25, 0.45

function NoticeView:OnInit()
    self.panel = Part.New(self:Find('Panel'))
end

function NoticeView:OnShow()
    local notice = Notices.First()
    if not notice then return self:Close() end
    self.panel:Picture('Icon', notice.icon)
    self.panel:Write('Message', notice.text)
    self.panel:Button('Yes', notice.yes, function() self:Press(notice.accept) end)
    self.panel:Button('No', notice.no or 'NOT NOW', function() self:Press(notice.decline) end)
    self:After(SECONDS, function() self:Answer(notice.decline) end)
    self:Every(CHECK_SECONDS, function()
        if notice.is_stale() then self:Answer() end
    end)
end

-- The next question appears under the pointer: the second half of a double click is no answer to it.
function NoticeView:Press(call)
    if self.pressed_at and Time.Now - self.pressed_at < DOUBLE_CLICK_SECONDS then return end
    self.pressed_at = Time.Now
    self:Answer(call)
end

function NoticeView:Answer(call)
    self:Close()
    Notices.Answer(call)
end

return NoticeView
