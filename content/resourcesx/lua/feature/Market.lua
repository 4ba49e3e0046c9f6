local Events, Places, Views = require 'Events', require 'Places', require 'Views'
local Jobs, Popup, Words = require 'market/Jobs', require 'part/Popup', require 'part/Words'

Views.Market, Views.Job = 240031, 241031

Places.Add { name = 'Market', icon = 'UI/Market/market', side = 'Bottom', order = 70, view = Views.Market }

-- The fish that he still has to catch; false without a job, and none before the server has told.
local left = nil

-- All that his stall has earned, once the server has told.
local earned = nil

Events.Hear('MyShopRecordSync', function()
    local before = earned
    earned = CS.Gate.Instance.BourseSelfData.TotalDealCurrency
    if before and earned > before then Popup.News(('<color=#5ce08a>Sold:</color> your stall has earned %s gold.'):format(Words.Number(earned - before))) end
end)

Events.Hear('OpenEmployerPublishView', function(target)
    -- Nobody is being asked yet. After an order that was refused, the tip says why.
    if Jobs.wanted and not Jobs.wanted.has_order then CS.NylUiMgr.Instance:Hide(Views.Tip) end
    Views.Open(Views.Job, Jobs.Employer, target, Jobs.wanted)
end)

Events.Hear('OpenEmployeeConfirmView', function(name, target, count, employer)
    Popup.Sure('A job for you', ('%s wants you to catch %s, at your price.'):format(Words.Plain(name), Jobs.Task(target, count)), 'ACCEPT', function()
        CS.Gate.Instance:DoBeEmployeConfirmApply(employer)
    end)
end)

Events.Hear('MyEmployList', function(side, lists)
    if side ~= Jobs.Worker then return end
    local job, before = #lists.ExecuteInfo > 0 and lists.ExecuteInfo[0], left
    left = job and job.TargetCount
    if before == nil or before == left then return end
    if not job then return Popup.News('Your job is over, and what you have earned is paid.') end
    Popup.Tip((before and 'Your job: %s to go.' or 'You are hired: catch %s at the tables.'):format(Jobs.Task(job.TargetId, left)))
end)

return {
    OnLogin = function()
        CS.Gate.Instance:DoGetMyBeemployeList()
        CS.Gate.Instance:DoBourseGetSelfDealRecord()
    end,
    OnLogout = function() left, earned, Jobs.wanted = nil, nil, nil end,
}
