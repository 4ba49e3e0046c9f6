local Events, Places, Views = require 'Events', require 'Places', require 'Views'
local Jobs, Notices, Popup, Words = require 'market/Jobs', require 'part/Notices', require 'part/Popup', require 'part/Words'

Views.Market, Views.Job = 240031, 241031

local ICON = 'UI/Market/market'

Places.Add { name = 'Market', icon = ICON, side = 'Bottom', order = 70, view = Views.Market }

local gate = CS.Gate.Instance

-- The fish that he still has to catch; false without a job, and none before the server has told.
local left = nil

-- Whether he offers his work or has a job.
local is_engaged = false

-- All that his stall has earned, once the server has told.
local earned = nil

-- Whether his stall may have sold what he has not been told of.
local may_have_sold = false

-- No push says that others have bought from his stall, hired him or ended his job, so the servers are asked for as long as that may be.
local function look()
    if may_have_sold then
        gate:DoBourseGetSelfStallInfo()
        gate:DoBourseGetSelfDealRecord()
    end
    if is_engaged or Jobs.has_applied then gate:DoGetMyBeemployeList() end
end

Events.Hear('MyShopSync', function() may_have_sold = may_have_sold or gate.BourseSelfData.StallItemDict.Count > 0 end)

Events.Hear('MyShopRecordSync', function()
    local before = earned
    earned, may_have_sold = gate.BourseSelfData.TotalDealCurrency, gate.BourseSelfData.StallItemDict.Count > 0
    if before and earned > before then Popup.News(('<color=#5ce08a>Sold:</color> your stall has earned %s gold.'):format(Words.Gold(earned - before))) end
end)

Events.Hear('OpenEmployerPublishView', function(target)
    -- Nobody is being asked yet. After an order that was refused, the tip says why.
    if Jobs.wanted and not Jobs.wanted.has_order then CS.NylUiMgr.Instance:Hide(Views.Tip) end
    Views.Open(Views.Job, Jobs.Employer, target, Jobs.wanted)
end)

Events.Hear('OpenEmployeeConfirmView', function(name, target, count, employer)
    Notices.Add {
        icon = ICON, kind = 'job ' .. employer, text = ('%s wants you to catch %s, at your price.'):format(Words.Plain(name), Jobs.Task(target, count)),
        yes = 'ACCEPT', decline = function() end, is_stale = function() return false end,
        accept = function()
            gate:DoBeEmployeConfirmApply(employer)
            gate:DoGetMyBeemployeList()
        end,
    }
end)

Events.Hear('MyEmployList', function(side, lists)
    if lists.Ret > 0 then return end
    if side == Jobs.Employer then
        Jobs.has_orders = #lists.PublishInfo + #lists.ExecuteInfo > 0
        return
    end
    local job, before = #lists.ExecuteInfo > 0 and lists.ExecuteInfo[0], left
    left, is_engaged = job and job.TargetCount, job or #lists.PublishList > 0
    if job then Jobs.has_applied = false end
    if before == nil or before == left then return end
    if not job then return Popup.News('Your job is over, and what you have earned is paid.') end
    Popup.Tip((before and 'Your job: %s to go.' or 'You are hired: catch %s at the tables.'):format(Jobs.Task(job.TargetId, left)))
end)

return {
    OnLogin = function()
        gate:DoGetMyBeemployeList()
        gate:DoBourseGetSelfStallInfo()
        gate:DoBourseGetSelfDealRecord()
    end,
    OnLook = look,
}
