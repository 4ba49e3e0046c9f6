local Activities, Config, Goods, Offer = require 'task/Activities', require 'part/Config', require 'part/Goods', require 'task/Offer'
local Player, Popup, Room, Views = require 'part/Player', require 'part/Popup', require 'table/Room', require 'Views'
local Window, Words = require 'part/Window', require 'part/Words'

local ActivityView = {}

local DAY, TRIAL = 86400, 'Infinite trial'

function ActivityView:OnInit()
    self.panel, self.chests = Window.New(self, 'Events', { money = true }), {}
    self.tabs = self.panel:Tabs('Tabs', { 'Today', TRIAL }, function() self:Refresh() end)
    self.activities = self.panel:List('Today/List', Offer.Fill)
    self.rooms = self.panel:List('Infinitetrial/List', Offer.Fill)
    self:HearTogether({ 'ActivityChange' }, self.Refresh)
end

function ActivityView:OnShow()
    self:Refresh()
    self:Every(1, self.ShowRenewal)
end

function ActivityView:Fetch()
    Activities.Ask()
end

function ActivityView:Refresh()
    self:ShowActivities()
    self:ShowChests()
    self:ShowRenewal()
    self:ShowTrial()
end

function ActivityView:ShowRenewal()
    self.panel:Write('Today/Chests/Renewal', 'New chests in ' .. Words.TimeLeft(DAY - Words.Now() % DAY))
end

function ActivityView:Begin(row)
    if row.Copy > 0 then return Room.Travel(function() Player.Avatar():DoBeginActivity(row.UID) end) end
    if row.View == 0 then return self.tabs:Choose(TRIAL) end
    self:Close()
    Views.Open(row.View)
end

function ActivityView:ShowActivities()
    local counts, offers = {}, {}
    for id, unit in pairs(CS.Gate.Instance.ActivityData.ActCompleteDatas) do counts[id] = unit.CompletedCount end
    for number, row in ipairs(Config.Rows(CS.Config_Activity)) do
        local done = counts[row.UID] or 0
        offers[number] = {
            title = row.Name, icon = row.ImagePath, note = ('%s  ·  <color=#ffe27a>+%d activity</color>'):format(row.Des, row.Activeness),
            done = done, total = row.Amount, is_gold = row.Goal == CS.GoalKind.GoldWon or row.Goal == CS.GoalKind.GoldSpent,
            is_done = done >= row.Amount, label = 'GO', press = function() self:Begin(row) end,
        }
    end
    self.activities:Show(Offer.Sorted(offers))
end

local function contents(row)
    local names = {}
    for number, thing in ipairs(Offer.Reward(row.LivenessReward)) do names[number] = Goods.Amount(thing[1], thing[2]) .. ' ' .. Goods.Of(thing[1]).title end
    return table.concat(names, ', ')
end

function ActivityView:ShowChests()
    local well, chests, total = self.panel:At('Today/Chests'), Activities.Chests(), CS.Gate.Instance.ActivityData.TotalActiveness
    local most = chests[#chests].row.LivenessNeed
    well:Write('Total', total)
    well:Progress('Way', total, most, '')
    for number, chest in ipairs(chests) do
        local part, row = self.chests[number] or well:Copy('Way/Chest', 'Chest' .. number), chest.row
        self.chests[number] = part
        part.root:SetAnchPos((row.LivenessNeed / most - 1) * (well:Find('Way').Size.X - 40) - 40, 2)
        part:Picture('', chest.is_opened and row.OpenedImagePath or chest.can_open and row.OpenImagePath or row.GreyImagePath)
        part:Write('Need', row.LivenessNeed)
        part:Mark('Mark', chest.can_open)
        part:Find('', CS.Hint):Say(row.LivenessNeed .. ' activity points', contents(row))
        part:OnClick('', function()
            if chest.can_open then return CS.Gate.Instance:GetActivenessAward(row.UID) end
            Popup.Tip(chest.is_opened and 'You have opened this chest today.' or ('It opens at %d activity points.'):format(row.LivenessNeed))
        end)
    end
    self.tabs:Mark('Today', Activities.Waiting())
end

function ActivityView:EnterTrial(room)
    Activities.wanted_trial = room.SceneID
    Room.Travel(function() Player.Avatar():EnterInfiniteTrial(room.UID) end, function(is_refused)
        if is_refused then Activities.wanted_trial = nil end
    end)
end

function ActivityView:ShowTrial()
    local avatar, trial, offers = Player.Avatar(), CS.Gate.Instance.ActivityData.InfiTrialData, {}
    local top, about = math.max(1, trial.TopLevel), self.panel:At('Infinitetrial/About')
    local step, _, gold = Activities.TrialLevel(1), Activities.TrialLevel(top)
    about:Write('Record', top > 1 and ('Your best: level %d passed'):format(top - 1) or 'No level passed yet')
    about:Write('Rules', ('A table of your own. Each level asks for %d more catches than the last, and who leaves starts over. '):format(step)
        .. ('Passing level %d for the first time pays %s gold.'):format(top, Words.Gold(gold)))
    for _, room in ipairs(Room.All()) do
        local lack = avatar.Level < room.EnterLevel and 'Opens at level ' .. room.EnterLevel
            or avatar.GambleGold < room.EnterGold and ('Opens at %s gold'):format(Words.Gold(room.EnterGold))
        offers[#offers + 1] = {
            title = room.CopyTypeName, note = lack or 'Bets from ' .. Words.Gold(room.Multiple), icon = 'UI/Task/fish', is_dim = lack,
            label = 'ENTER', press = not lack and function() self:EnterTrial(room) end,
        }
    end
    self.rooms:Show(offers)
end

return ActivityView
