-- What the jackpots have paid, the newest first.
local Ledger, Lists, Player = require 'part/Ledger', require 'Lists', require 'part/Player'
local Window, Words = require 'part/Window', require 'part/Words'

local PayoutsView = {}

local EVERYBODY = 0

local function entry(payout)
    local boss = CS.Config_MonsterBasis.GetData(payout.MonsterId)
    return {
        picture = 'UI/Icon/Item/chest-captain', title = Words.Plain(payout.NickName), price = payout.DivideValue,
        note = (boss and boss.MonsterName or 'A boss') .. ', ' .. Words.Ago(payout.Timestamp),
    }
end

function PayoutsView:OnInit()
    self.ledger = Ledger.New(self, Window.New(self, 'Jackpot winners'))
    self:Hear('FetchPoolDivideUpRecords', function(_, start, payouts) self.ledger:Show(start, Lists.Map(payouts, entry)) end)
end

function PayoutsView:OnShow()
    self.ledger:Open(function(start, count) Player.Avatar():OnFetchPoolDivideUpRecords(start, count, EVERYBODY) end,
        'Nobody has won it yet. Be the first!')
end

function PayoutsView:Fetch()
    self.ledger:Fetch()
end

return PayoutsView
