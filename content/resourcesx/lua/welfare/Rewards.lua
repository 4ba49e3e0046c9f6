-- The record of the player's rewards, and the offers that come of it.
local Forms, Goods, Offer = require 'welfare/Forms', require 'part/Goods', require 'task/Offer'
local Config, Lists, Player = require 'part/Config', require 'Lists', require 'part/Player'
local Popup, Words = require 'part/Popup', require 'part/Words'

local Rewards = {
    -- A copy of the last record, if one has come.
    data = nil,
}

local DAY = 86400
local WAITING, TAKEN = 1, 2

local PARTS = {
    SignInData = CS.PbSignInData, SevenDaysData = CS.PbSevenDaysData, OnlineData = CS.PbOnlineData, RelieveData = CS.PbRelieveData,
    BindMobilePhoneData = CS.PbBindMobilePhoneData, SocialShareData = CS.PbSocialShareData, RealIdentityAuthData = CS.PbRealIdentityAuthenticateData,
    NewbiwData = CS.PbNewbieData, TreasurePotData = CS.PbTreasurePotData, NewbieCarnivalData = CS.PbNewbieCarnivalData,
    SuperCostData = CS.PbSuperCostData, WeeklySignInData = CS.PbWeeklySignInData, ManleyDataEx = CS.PbManleyDataEx,
    VipDailyRewardData = CS.PbVipDailyReward, DailyLuckyDip = CS.PbDailyLuckyDip,
}

-- A part that the server leaves out counts as an empty one.
function Rewards.Keep(record)
    Rewards.data = record:Clone()
    for name, class in pairs(PARTS) do Rewards.data[name] = Rewards.data[name] or class() end
end

-- The entries of a list whose field names a row of the table, each with that row.
local function with_rows(entries, field, config)
    local index = -1
    return function()
        while index + 1 < #entries do
            index = index + 1
            local row = config.GetData(entries[index][field])
            if row then return entries[index], row end
        end
    end
end

local function has_bit(state, number) return state >> (number - 1) & 1 == 1 end

-- The record comes at the server's midnight, which the client's clock reaches a moment later.
local function is_today(time) return time // DAY == math.max(Words.Now(), Rewards.data.OnlineData.LastTime) // DAY end

-- What claims a reward, if that is possible.
local function claim(is_possible, kind, index)
    return is_possible and function() Player.Avatar():GetWelfareReward(CS.ZqWelfareType[kind], index or 0) end or nil
end

local function reward_of(constant) return Offer.Reward(Config.Constant(constant)) end

function Rewards.HasSignedIn()
    return is_today(Rewards.data.SignInData.LastTime)
end

function Rewards.CanDraw()
    return Rewards.data.DailyLuckyDip.Status == WAITING
end

function Rewards.SecondsOnline()
    local online = Rewards.data.OnlineData
    return online.OnlineTimespan + math.max(0, math.floor(Words.Now() - online.LastTime))
end

-- The next bonus for a row of sign-ins, or the last one.
function Rewards.Bonus()
    local week, offer = Rewards.data.WeeklySignInData, nil
    for _, row in ipairs(Config.Rows(CS.Config_NewSign)) do
        if row.ContinuousReward > 0 and (not offer or offer.is_done) then
            local is_taken = has_bit(week.ContinuousRewardFlags, row.DayCount)
            offer = {
                title = ('Bonus for %d days in a row'):format(row.DayCount), icon = 'UI/Icon/Item/chest-captain', things = Offer.Reward(row.ContinuousReward),
                done = week.Continuous, total = row.DayCount, is_done = is_taken, label = 'CLAIM',
                claim = claim(not is_taken and week.Continuous >= row.DayCount, 'WeeklySignIn', row.DayCount),
            }
        end
    end
    return offer
end

local function add_time(offers, data)
    local seconds = Rewards.SecondsOnline()
    for _, row in ipairs(Config.Rows(CS.Config_OnlineReward)) do
        local is_taken, left = has_bit(data.OnlineData.RewardState, row.UID), row.OnlineTime - seconds
        offers[#offers + 1] = {
            title = row.OnlineDesc .. ' at sea today', icon = 'UI/Welfare/clock', things = Offer.Reward(row.Reward), is_done = is_taken, label = 'CLAIM',
            done = seconds, total = row.OnlineTime, text = left > 0 and Words.TimeLeft(left) .. ' to go' or 'Reached',
            claim = claim(not is_taken and data.OnlineData.OnlineTimespan >= row.OnlineTime, 'Online', row.UID),
        }
    end
end

-- The days that wait, and the next one to come.
local function add_days(offers, days)
    for _, row in ipairs(Config.Rows(CS.Config_SevenDaysRewards)) do
        local has_come = has_bit(days.LoginState, row.DayCount)
        if not has_bit(days.RewardState, row.DayCount) then
            offers[#offers + 1] = {
                title = ('Day %d of your first seven'):format(row.DayCount), note = has_come and 'Good to see you!' or 'Come back tomorrow.',
                icon = 'UI/Task/events', things = Offer.Reward(row.Reward), label = 'CLAIM', claim = claim(has_come, 'SevenDays', row.DayCount),
            }
        end
        if not has_come then return end
    end
end

local function add_vip(offers, data)
    local level, gold, status = Player.Avatar().VipLv, 0, data.VipDailyRewardData.Status
    for _, row in ipairs(Config.Rows(CS.Config_Vip)) do
        if row.VipLv <= level or gold == 0 then gold = row.AwardGold end
    end
    offers[#offers + 1] = {
        title = 'VIP gold', note = 'Every day from VIP 1 on, and more with each level.', icon = 'UI/Icon/Item/vip', things = { { Goods.Gold, gold } },
        is_done = status == TAKEN, label = 'CLAIM', claim = claim(status == WAITING, 'VipDailyReward'),
    }
    for gifts, row in with_rows(data.SuperCostData.Items, 'ConfigUid', CS.Config_SuperCost) do
        local pause = gifts.PayTime + row.Interval * DAY - Words.Now()
        offers[#offers + 1] = {
            title = "Patron's gift",
            note = pause > 0 and 'The next in ' .. Words.TimeLeft(pause) .. ' at the earliest.' or 'For the VIP points that you gather.',
            icon = 'UI/Icon/Item/vip', things = Offer.Reward(row.Reward), label = 'CLAIM',
            done = Player.Avatar().VipExp, total = row.FirstRecharge + gifts.RewardCount * row.AgainRecharge,
            claim = claim(gifts.RewardCount < gifts.LimitCount and pause <= 0, 'SuperCost', row.UID),
        }
    end
end

-- The help for those without gold: whether it can be had, and if not, the seconds until the next one. If none are left, it is the gold in the safe
-- or in his orders at the market that stands in the way.
function Rewards.Relief()
    if not Rewards.data then return true, 0 end
    local relief = Rewards.data.RelieveData
    return relief.CanReceive, relief.LastTime + Config.Rows(CS.Config_SystemGivingReward)[1].Interval - Words.Now()
end

function Rewards.Gifts()
    local data, offers, relief = Rewards.data, {}, Config.Rows(CS.Config_SystemGivingReward)[1]
    if data.NewbiwData.Newbie then
        offers[1] = {
            title = 'Welcome gift', note = 'For every new captain.', icon = 'UI/Welfare/gift', things = reward_of('NewbieReward'),
            claim = claim(true, 'Newbie'),
        }
    end
    add_days(offers, data.SevenDaysData)
    add_time(offers, data)
    local can_have, pause = Rewards.Relief()
    offers[#offers + 1] = {
        title = 'Lifebuoy', icon = 'UI/Welfare/lifebuoy', things = Offer.Reward(relief.Reward), label = 'CLAIM',
        note = ('When you have less than %s gold, safe and orders included.'):format(Words.Gold(relief.GoldBelowNum))
            .. (pause > 0 and ' Again in ' .. Words.TimeLeft(pause) or ''),
        claim = claim(can_have, 'Relieve'),
    }
    add_vip(offers, data)
    return offers
end

local function pot_offer(pot)
    local steps, level = Config.Rows(CS.Config_TreasurePot), Player.Avatar().VipLv
    local step = steps[pot.CountToday + 1]
    local offer = { title = 'Treasure pot', icon = 'UI/Welfare/pot', note = 'Come back tomorrow.', is_done = not step }
    if not step then return offer end
    local is_allowed, times = level >= step.NeedVipLv, Lists.Count(steps, function(row) return level >= row.NeedVipLv end)
    local often = times == 1 and 'once' or times .. ' times'
    offer.note = is_allowed and ('Opens %s a day from %s gold on: %d%% of your stakes, or twice that.'):format(often, Words.Gold(step.RewardMin), step.StorePercent)
        or ('Another opening today takes VIP %d.'):format(step.NeedVipLv)
    offer.done, offer.total, offer.is_gold = pot.GoldSaved, step.RewardMax, true
    offer.things, offer.label = { { Goods.Gold, Words.ShortGold(pot.GoldSaved) } }, 'CLAIM'
    -- It can be opened sooner, but no mark calls for that before it is full.
    offer[pot.Full and 'claim' or 'press'] = claim(is_allowed and pot.GoldSaved >= step.RewardMin, 'TreasurePot')
    return offer
end

function Rewards.Milestones()
    local data, offers = Rewards.data, {}
    local carnival = data.NewbieCarnivalData
    local step = CS.Config_NewbieCarnival.GetData(carnival.CurTaskId)
    if step then
        offers[1] = {
            title = 'Carnival: ' .. step.TaskName, note = step.TaskDes, icon = 'UI/Task/fish', things = Goods.Things(step.Reward.Unit), label = 'CLAIM',
            done = carnival.CurProgress, total = step.TaskProgress, claim = claim(carnival.CurProgress >= step.TaskProgress, 'NewbieCarnival', step.UID),
        }
    end
    offers[#offers + 1] = pot_offer(data.TreasurePotData)
    for goal, row in with_rows(data.ManleyDataEx.Items, 'Index', CS.Config_ManleyTask) do
        offers[#offers + 1] = {
            title = row.TaskName, note = row.TaskDesc, icon = 'UI/Rank/cup', things = Offer.Reward(row.Reward), label = 'CLAIM',
            done = goal.Progress, total = row.ObtainGold, is_gold = true, is_done = goal.Status == TAKEN,
            claim = claim(goal.Status == WAITING, 'Manley', row.UID),
        }
    end
    return offers
end

local function share()
    local avatar = Player.Avatar()
    CS.NylLuaUtils.OnCopyTextToClipboard(('Come fishing with me in Oxnyl! Name player %d as your introducer, and there is a gift.'):format(avatar.UserId))
    Popup.Tip('Your invitation is on the clipboard: paste it to a friend.')
    avatar:OnShareComplete()
end

function Rewards.Friends()
    local offers, introducer = {}, Player.Avatar().UidIntro
    for shares, row in with_rows(Rewards.data.SocialShareData.Datas, 'Id', CS.Config_ShareReward) do
        local is_paid = shares.RewardCountToday < row.DailyReceive and shares.RewardCountTotal < shares.LimitCount
        offers[#offers + 1] = {
            title = row.ShareDesc,
            note = ('Rewards: %d of %d today, %d of %d in all'):format(shares.RewardCountToday, row.DailyReceive, shares.RewardCountTotal, shares.LimitCount),
            icon = 'UI/Icon/friends', things = is_paid and Goods.Things(row.Rewards.Unit) or nil, label = 'SHARE', press = share,
            claim = claim(shares.CanReward, 'SocialShare', row.UID),
        }
    end
    offers[#offers + 1] = {
        title = 'Introducer', note = introducer > 0 and ('Player %d brought you here.'):format(introducer) or 'Who brought you here?',
        icon = 'UI/Icon/Item/bottle', things = reward_of('IntroducerReward'), is_done = introducer > 0, label = 'NAME', press = Forms.Introducer,
    }
    offers[#offers + 1] = { title = 'Gift code', note = 'Each code can be used once.', icon = 'UI/Welfare/gift', label = 'ENTER', press = Forms.GiftCode }
    return offers
end

function Rewards.Account()
    local data = Rewards.data
    return {
        {
            title = 'Phone number', note = 'Bind your phone to this account.', icon = 'UI/Icon/phone', things = reward_of('PhoneReward'),
            is_done = data.BindMobilePhoneData.Binded, label = 'BIND', press = Forms.Phone,
        },
        {
            title = 'Identity', note = 'Confirm who you are.', icon = 'UI/Icon/person', things = reward_of('IdentityReward'),
            is_done = data.RealIdentityAuthData.Authenticated, label = 'CONFIRM',
            press = function() Forms.Identity(data.BindMobilePhoneData.Binded) end,
        },
        {
            title = 'Another account', note = 'Bind an account of another platform.', icon = 'UI/Icon/lock',
            is_done = Forms.has_account, label = 'BIND', press = Forms.Account,
        },
    }
end

-- How much waits on each tab, and on all.
function Rewards.News()
    local news, total = {
        ['Sign in'] = (Rewards.HasSignedIn() and 0 or 1) + Offer.Waiting { Rewards.Bonus() },
        ['Lucky dip'] = Rewards.CanDraw() and 1 or 0,
    }, 0
    for _, tab in ipairs { 'Gifts', 'Milestones', 'Friends' } do news[tab] = Offer.Waiting(Rewards[tab]()) end
    for _, count in pairs(news) do total = total + count end
    return news, total
end

-- Seconds until time alone brings something; endless if it will not.
function Rewards.NextChange()
    local data, relief = Rewards.data, Config.Rows(CS.Config_SystemGivingReward)[1]
    local soonest = data.RelieveData.LastTime + relief.Interval - Words.Now()
    for _, row in ipairs(Config.Rows(CS.Config_OnlineReward)) do
        local left = row.OnlineTime - data.OnlineData.OnlineTimespan
        if left > 0 and (soonest <= 0 or left < soonest) then soonest = left end
    end
    return soonest > 0 and soonest or math.huge
end

return Rewards
