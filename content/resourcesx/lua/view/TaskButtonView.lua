local Activities, Player, Popup = require 'task/Activities', require 'part/Player', require 'part/Popup'
local Tasks, Views, Words = require 'task/Tasks', require 'Views', require 'part/Words'

local TaskButtonView = {}

-- A command of the scripts. The answer says how many fish have been caught at this level of the trial.
local TRIAL_CATCHES = 212

function TaskButtonView:OnInit()
    self.button = self:At('Button')
    self.button:OnClick('', function() Views.Open(Views.Tasks) end)
    self:HearTogether(Tasks.EVENTS, self.ShowTasks)
    if not Activities.is_in_trial then return end
    self:Hear('ActivityChange', self.ShowTrial)
    self:Hear('AvatarExtendCmdTask', function(_, ret, command, caught)
        if ret > 0 or command ~= TRIAL_CATCHES then return end
        self.caught = tonumber(caught)
        self:ShowTrial()
    end)
    self:Listen(CS.EventTriggerType.FishingSuccessful, self.Renew)
end

function TaskButtonView:OnShow()
    self:ShowTasks()
    if Activities.is_in_trial then self:ShowTrial() end
end

function TaskButtonView:Fetch()
    if Activities.is_in_trial then Player.Avatar():OnBaseExtend(TRIAL_CATCHES, '') end
end

function TaskButtonView:ShowTasks()
    local done, total = Tasks.Nearest()
    self.button:Mark('Mark', Tasks.Waiting())
    self.button:SetActive('Progress', done)
    if done then self.button:Progress('Progress', done, total, total < 1000 and done .. '/' .. total or done * 100 // total .. '%') end
end

function TaskButtonView:ShowTrial()
    local trial = CS.Gate.Instance.ActivityData.InfiTrialData
    local catches = Activities.TrialLevel(trial.CurLevel)
    if trial.CurLevel ~= self.level then
        local has_paid = self.top and trial.TopLevel > self.top
        local paid = has_paid and ('A new record pays %s gold! '):format(Words.Gold(select(2, Activities.TrialLevel(self.top)))) or ''
        self.caught = 0
        Popup.News(('%s<color=#ffe27a>Trial level %d:</color> catch %d fish'):format(paid, trial.CurLevel, catches))
    end
    self.level, self.top = trial.CurLevel, trial.TopLevel
    self:SetActive('Trial', true)
    self:Write('Trial/Label', ('<color=#ffe27a>Trial %d:</color> %d / %d fish'):format(self.level, self.caught, catches))
end

return TaskButtonView
