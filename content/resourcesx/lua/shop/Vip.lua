-- The VIP levels, and the cards that bring something every day.
local Config, Entry, Goods, Lists = require 'part/Config', require 'part/Entry', require 'part/Goods', require 'Lists'
local Player, Popup, Words = require 'part/Player', require 'part/Popup', require 'part/Words'

local Vip = {}
Vip.__index = Vip

local function fill_level(cell, level)
    local is_own = level.VipLv == Player.Avatar().VipLv
    local daily = level.AwardGold > 0 and ('  ·  %s gold a day'):format(Words.Gold(level.AwardGold)) or ''
    Entry.Fill(cell, {
        picture = 'UI/Icon/Item/vip',
        title = ('VIP %d  ·  %s'):format(level.VipLv, is_own and '<color=#5ce08a>your level</color>' or Words.Number(level.VipExp) .. ' points')
            .. (level.AutoAttack and '  ·  auto fire' or ''),
        note = 'Bets up to ' .. Words.Gold(level.GunMultiple) .. daily,
    })
    cell:Items('Gifts', Goods.Things(level.Rewards.Unit))
end

local function card_entry(card)
    local id, row = card.PrivilegeUid, CS.Config_RechargePrivilege.GetData(card.PrivilegeUid)
    local reward = row and CS.Config_WelfareReward.GetData(row.Reward)
    local daily = reward and Goods.Things(reward.Rewards.Unit)[1] or {}
    return {
        item = daily[1], amount = daily[2], title = row and row.PermissionsName or 'Card',
        note = 'Daily, for ' .. Words.TimeLeft(card.ExpiredTime - Words.Now()),
        first = card.Receivable and { 'COLLECT', function() Player.Avatar():GetChargePrivilegeReward(id) end } or { 'COLLECTED' },
    }
end

function Vip.New(view, page)
    local self = setmetatable({ page = page, levels = page:List('Levels', fill_level) }, Vip)
    self.cards = page:List('Cards', Entry.Fill, { empty = 'A card brings gold every day. Yours will appear here.' })
    view:HearOn(self, { ChargePrivilegeInfoTask = Vip.OnCards })
    return self
end

function Vip:Refresh()
    local avatar = Player.Avatar()
    local next = Config.Rows(CS.Config_Vip, function(level) return level.VipLv > avatar.VipLv end)[1]
    self.page:Write('Level', 'You are VIP ' .. avatar.VipLv)
    self.page:Progress('Progress', avatar.VipExp, next and next.VipExp or 0, not next and 'The highest there is' or nil)
    self.levels:Show(Config.Rows(CS.Config_Vip))
end

Vip.Show = Vip.Refresh

function Vip:OnCards(ret, cards)
    if not Popup.Refused(ret) then self.cards:Show(Lists.Map(cards, card_entry)) end
end

return Vip
