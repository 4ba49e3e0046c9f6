local Notices, Part = require 'team/Notices', require 'part/Part'

local TeamNoticeView = {}

local SECONDS, CHECK_SECONDS = 25, 0.25

function TeamNoticeView:OnInit()
    self.panel = Part.New(self:Find('Panel'))
end

function TeamNoticeView:OnShow()
    local notice = Notices.First()
    if not notice then return self:Close() end
    self.root:SetAsLast()
    self.panel:Write('Message', notice.text)
    self.panel:Button('Yes', notice.yes, function() self:Answer(notice.accept) end)
    self.panel:Button('No', notice.no or 'NOT NOW', function() self:Answer(notice.decline) end)
    self:After(SECONDS, function() self:Answer(notice.decline) end)
    self:Every(CHECK_SECONDS, function()
        if notice.is_stale() then self:Answer() end
    end)
end

function TeamNoticeView:Answer(call)
    table.remove(Notices.waiting, 1)
    self:Close()
    if call then call() end
    Notices.Show()
end

return TeamNoticeView
