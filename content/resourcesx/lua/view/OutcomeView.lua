-- The end of a fight: { title, summary, rows = { { name, things }, ... } } and, if wanted, { empty, seconds } until the servers take him out.
local Fight = require 'battle/Fight'

local OutcomeView = {}

function OutcomeView:OnInit()
    self.panel = self:At('Panel')
    self.list = self.panel:List('List', function(cell, row)
        cell:WritePlain('Name', row.name)
        cell:Items('Items', row.things or {})
    end)
end

function OutcomeView:OnShow(outcome)
    Fight.Rest()
    self.panel:Write('Ribbon/Title', outcome.title)
    self.panel:Write('Summary', outcome.summary)
    self.list:Show(outcome.rows, outcome.empty)
    self.panel:Button('Leave', 'LEAVE', Fight.Leave)
    if not outcome.seconds then return end
    local ends_at = Time.Now + outcome.seconds
    self:Every(0.25, function() self.panel:Write('Leave/Label', ('LEAVE (%d)'):format(math.max(0, math.ceil(ends_at - Time.Now)))) end)
end

return OutcomeView
