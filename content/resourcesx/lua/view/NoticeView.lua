local Notices = require 'part/Notices'

local NoticeView = {}

local SECONDS, CHECK_SECONDS = 25, 0.25

function NoticeView:OnInit()
    self.panel = self:At('Panel')
end

function NoticeView:OnShow()
    local notice = Notices.First()
    if not notice then return self:Close() end
    self.panel:Picture('Icon', notice.icon)
    self.panel:Write('Message', notice.text)
    self.panel:Button('Yes', notice.yes, function() self:Answer(notice, notice.accept) end)
    self.panel:Button('No', notice.no or 'NOT NOW', function()
        Notices.Quiet(notice.kind)
        self:Answer(notice, notice.decline)
    end)
    self:After(SECONDS, function() self:Answer(notice, notice.decline) end)
    self:Every(CHECK_SECONDS, function()
        if notice.is_stale() then self:Answer(notice) end
    end)
end

function NoticeView:Answer(notice, call)
    self:Close()
    Notices.Answer(notice, call)
end

return NoticeView
