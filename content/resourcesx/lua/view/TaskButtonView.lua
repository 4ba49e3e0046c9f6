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
    if trial.CurLevel == self.level and trial.CompletedCount == self.caught then return end
    local catches = Activities.TrialLevel(trial.CurLevel)
    if trial.CurLevel ~= self.level then
        local has_paid = self.top and trial.TopLevel > self.top
        local paid = has_paid and ('A new record pays %s gold! '):format(Words.Gold(select(2, Activities.TrialLevel(self.top)))) or ''
        Popup.News(('%s<color=#ffe27a>Trial level %d:</color> catch %d fish'):format(paid, trial.CurLevel, catches))
    end
    self.level, self.top, self.caught = trial.CurLevel, trial.TopLevel, trial.CompletedCount
    self:SetActive('Trial', true)
    self:Write('Trial/Label', ('<color=#ffe27a>Trial %d:</color> %d / %d fish'):format(self.level, self.caught, catches))
end

return TaskButtonView
