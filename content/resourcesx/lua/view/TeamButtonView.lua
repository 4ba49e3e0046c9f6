local Team, Views = require 'team/Team', require 'Views'

local TeamButtonView = {}

function TeamButtonView:OnInit()
    self.button = self:At('Button')
    self.button:OnClick('', function() Views.Open(Views.Team) end)
    for _, event in ipairs(Team.EVENTS) do self:Hear(event, self.OnShow) end
end

function TeamButtonView:OnShow()
    self.button:SetActive('', Team.Own())
    self.button:Mark('Mark', Team.News())
end

return TeamButtonView
