local Activities, Part, Popup = require 'task/Activities', require 'part/Part', require 'part/Popup'
local Tasks, Views, Words = require 'task/Tasks', require 'Views', require 'part/Words'

local TaskButtonView = {}

function TaskButtonView:OnInit()
    self.button = Part.New(self:Find('Button'))
    self.button:OnClick('', function() Views.Open(Views.Tasks) end)
    self:HearTogether(Tasks.EVENTS, self.ShowTasks)
end

function TaskButtonView:OnShow()
    self:ShowTasks()
    if Activities.is_in_trial then self:Every(0.5, self.WatchTrial) end
end

function TaskButtonView:ShowTasks()
    local done, total = Tasks.Nearest()
    self.button:Mark('Mark', Tasks.Waiting())
    self.button:SetActive('Progress', done)
    if done then self.button:Progress('Progress', done, total, total < 1000 and done .. '/' .. total or done * 100 // total .. '%') end
end

function TaskButtonView:WatchTrial()
    local trial = CS.Gate.Instance.ActivityData.InfiTrialData
    if trial.CurLevel == self.level then return end
    local has_paid = self.top and trial.TopLevel > self.top
    local paid = has_paid and ('A new record pays %s gold! '):format(Words.Gold(select(2, Activities.TrialLevel(self.top)))) or ''
    self.level, self.top = trial.CurLevel, trial.TopLevel
    local catches = Activities.TrialLevel(self.level)
    self:SetActive('Trial', true)
    self:Write('Trial/Label', ('<color=#ffe27a>Trial %d:</color> %d fish'):format(self.level, catches))
    Popup.News(('%s<color=#ffe27a>Trial level %d:</color> catch %d fish'):format(paid, self.level, catches))
end

return TaskButtonView
