-- What the player's shots cost and what he has to pay them with. The servers have the last word on both.
local Config, OutOfGold, Player, Popup = require 'part/Config', require 'welfare/OutOfGold', require 'part/Player', require 'part/Popup'
local Purse, Room, Wish, Words = require 'part/Purse', require 'table/Room', require 'part/Wish', require 'part/Words'

local Stake = {}
Stake.__index = Stake

local GOLD, TOO_LITTLE = CS.Color(1, 0.89, 0.48, 1), CS.Color(1, 0.42, 0.42, 1)

function Stake.New(view)
    local self = setmetatable({ view = view, bets = Room.Bets() }, Stake)
    local function show() self:Show() end
    self.step, self.is_double = Wish.New(view, 1, show), Wish.New(view, false, show)
    self.view:OnClick('Own/Less', function() self:Ask(self.step:Value() - 1) end)
    self.view:OnClick('Own/More', function() self:Raise() end)
    local function refused() Popup.Tip('The double mode cannot be changed now.') end
    self.view:OnClick('Actions/Double', function() self:SetDouble(not self.is_double:Value(), refused) end)
    view:Hear('SettingMultipleTask', function(_, ret, bet)
        if not Popup.Refused(ret) then self:Take(bet) end
    end)
    view:Hear('SwitchDoubleMode', function(_, is_on)
        if is_on and not self.is_double.confirmed then Popup.Tip('Double: each shot costs twice as much, each catch pays twice.') end
        self.is_double:Confirm(is_on)
    end)
    view:Listen(CS.EventTriggerType.MyMoneyChange, function() self:ShowMoney() end)
    view:Listen(CS.EventTriggerType.GuideRecharge, function() self:OnRefused() end)
    return self
end

-- Each visit begins with the least that the room takes.
function Stake:Begin(seat)
    self.seat, self.gold_text = seat, seat:Find('Plate/Gold', CS.Text)
    self.is_double:Confirm(Player.Avatar().IsDouble)
    self:SetDouble(false)
    self:Ask(1)
end

function Stake:Cost()
    return self.bets[self.step:Value()] * (self.is_double:Value() and 2 or 1)
end

function Stake:SetDouble(is_on, refused)
    self.is_double:Ask(is_on, function() Player.Avatar():OnSwitchDoubleMode(is_on) end, refused)
end

-- A bet that his VIP level does not allow would only jump back.
function Stake:Raise()
    local step = self.step:Value() + 1
    local bet = self.bets[step]
    local least = bet and Config.Rows(CS.Config_Vip, function(level) return level.GunMultiple >= bet end)[1]
    if not least or least.VipLv <= Player.Avatar().VipLv then return self:Ask(step) end
    Popup.Tip(('Bets of %s gold need VIP %d.'):format(Words.Gold(bet), least.VipLv))
end

function Stake:Ask(step)
    if not self.bets[step] then return end
    self.step:Ask(step, function() Player.Avatar():OnSettingBattleMultiple(self.bets[step], self:Cost(), false) end)
    local plate = self.seat:Find('Bet')
    plate:KillTweens()
    plate:SetScale(1.3, 1.3, 1)
    plate:ScaleTo(1, 0.2)
end

function Stake:Take(bet)
    for step, known in ipairs(self.bets) do
        if known == bet then self.step:Confirm(step) end
    end
end

function Stake:Show()
    if not self.seat then return end
    CS.NylLuaUtils.OnSettingNormelConsume(self:Cost())
    -- The plates on the great fish tell what they pay for this bet.
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.UpdateMultiple, Player.Avatar().ID, self:Cost())
    self.seat:Write('Bet/Amount', Words.Gold(self:Cost()))
    self.view:SetEnabled('Own/Less', self.step:Value() > 1)
    self.view:SetEnabled('Own/More', self.step:Value() < #self.bets)
    self.view:SetActive('Actions/Double/Dial', self.is_double:Value())
    self:ShowMoney()
end

function Stake:ShowMoney()
    if not self.seat or not Player.Avatar() then return end
    local gold, gems = Purse.Gold(), Purse.Gems()
    self.gold_text.Content = Words.Gold(gold)
    if gems ~= self.gems then
        self.gems = gems
        self.view:Write('Actions/Gems/Amount', Words.Number(self.gems))
    end
    local is_short = gold < self:Cost()
    if is_short == self.is_short then return end
    self.is_short, self.was_told = is_short, false
    self.gold_text.Color = is_short and TOO_LITTLE or GOLD
end

-- It comes with every shot that cannot be paid. The player is told once; after that his purse only shakes.
function Stake:OnRefused()
    if not self.is_short then return end
    self.view.auto:Set(false)
    local purse = self.gold_text.Transform
    purse:KillTweens()
    purse:SetScale(1.15, 1.15, 1)
    purse:ScaleTo(1, 0.18)
    if self.was_told then return end
    self.was_told = true
    local gold = Player.Avatar().GambleGold
    local cheaper = Room.Affordable(gold)
    if gold >= self.bets[1] then
        -- The last bullets may still win something while he reads this.
        local advice = 'A shot costs %s gold, which was more than you had. A lower bet lets you play on.'
        Popup.Sure('Bet too high', advice:format(Words.Gold(self:Cost())), 'LOWER BET', function() self:Lower() end)
    elseif cheaper then
        local advice = 'A shot here costs %s gold at least, and you have less. %s takes bets from %s.'
        Popup.Sure('Room too dear', advice:format(Words.Gold(self.bets[1]), cheaper.CopyTypeName, Words.Gold(cheaper.Multiple)), 'LOBBY', Room.Leave, 'STAY')
    else
        OutOfGold.Tell()
    end
end

function Stake:Lower()
    if self.is_double:Value() then self:SetDouble(false) end
    self:Ask(1)
end

return Stake
