-- All that the player has under way at the employment market, on either side.
local Entry, Jobs, Lists, Popup, Words = require 'part/Entry', require 'market/Jobs', require 'Lists', require 'part/Popup', require 'part/Words'

local MyWork = {}
MyWork.__index = MyWork

-- Others apply, accept and catch unheard.
local LOOK_SECONDS = 5

local gate = CS.Gate.Instance

local function applicant_entry(applicant)
    return {
        picture = 'UI/Icon/friends', title = Words.Plain(applicant.NickName) .. ' applies',
        note = ('Level %d  ·  for your order of %s'):format(applicant.Level, Jobs.Fish(applicant.TargetId)),
        first = { 'ACCEPT', function() gate:DoEmployerConfirmApply(applicant.RoleGuid) end },
    }
end

local function order_entry(order)
    return {
        fish = order.TargetId, title = 'Your order: ' .. Jobs.Task(order.TargetId, order.TargetCount), price = order.PerPrice * order.TargetCount,
        note = 'Waits for a worker. If you withdraw it, its gold comes back.',
        second = { 'WITHDRAW', function() gate:DoEmployerCancelPublish(order.OrderGuid) end },
    }
end

local function running_entry(order)
    local function finish()
        Popup.Sure('End job', 'The worker is paid for what has been caught, and the rest comes back to you.', 'END', function()
            gate:DoEmployerFinishExecute(order.OrderGuid)
        end)
    end
    return {
        fish = order.TargetId, title = ('Your worker has %s to go'):format(Jobs.Task(order.TargetId, order.TargetCount)),
        note = 'Began ' .. Words.Ago(order.BeginTime), second = { 'END JOB', finish },
    }
end

local function offer_entry(offer)
    return {
        fish = offer.TargetId, title = 'You offer to catch ' .. Jobs.Fish(offer.TargetId), note = 'Waits for an employer.', price = offer.PerPrice,
        second = { 'WITHDRAW', function() gate:DoBeemployeCancelPublish() end },
    }
end

local function job_entry(job)
    return {
        fish = job.TargetId, title = ('Your job: %s to go'):format(Jobs.Task(job.TargetId, job.TargetCount)),
        note = ('Began %s  ·  catch them at any table'):format(Words.Ago(job.BeginTime)),
    }
end

function MyWork.New(view, page)
    local self = setmetatable({ view = view }, MyWork)
    self.list = page:List('List', Entry.Fill, { empty = 'Your orders, their applicants, your offer and your job will appear here.' })
    view:HearOn(self, { MyEmployList = MyWork.OnLists, EmployApplyListInfo = MyWork.OnApplicants })
    return self
end

function MyWork:Show()
    self.groups = {}
end

function MyWork:Fetch()
    gate:DoGetEmployerApplyList()
    gate:DoGetMyEmployerList()
    gate:DoGetMyBeemployeList()
    self.view:StopTimer(self.timer)
    self.timer = self.view:After(LOOK_SECONDS, function() if self.view.page == self then self.view:Renew() end end)
end

function MyWork:OnApplicants(applicants)
    if Jobs.AreDeals(applicants) then return end
    self.groups.applicants = Lists.Map(applicants, applicant_entry)
    self:List()
end

function MyWork:OnLists(side, lists)
    if Popup.Refused(lists.Ret) then return end
    if side == Jobs.Employer then
        self.groups.orders, self.groups.running = Lists.Map(lists.PublishInfo, order_entry), Lists.Map(lists.ExecuteInfo, running_entry)
    else
        self.groups.offers, self.groups.jobs = Lists.Map(lists.PublishList, offer_entry), Lists.Map(lists.ExecuteInfo, job_entry)
    end
    self:List()
end

function MyWork:List()
    local entries = {}
    for _, name in ipairs { 'jobs', 'offers', 'applicants', 'running', 'orders' } do
        for _, entry in ipairs(self.groups[name] or {}) do entries[#entries + 1] = entry end
    end
    self.list:Show(entries)
end

return MyWork
