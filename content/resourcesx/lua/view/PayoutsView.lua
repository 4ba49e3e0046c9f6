-- What the jackpots have paid, the newest first.
local Player, Window, Words = require 'part/Player', require 'part/Window', require 'part/Words'

local PayoutsView = {}

local MOST, EVERYBODY = 30, 0

function PayoutsView:OnInit()
    self.list = Window.New(self, 'Jackpot winners'):List('List', function(cell, payout)
        cell:WritePlain('Name', payout.name)
        cell:Write('Catch', payout.catch .. ', ' .. Words.Ago(payout.time))
        cell:Write('Amount', '+' .. CS.NylLuaUtils.GetMoneyText(payout.amount))
    end, { empty = 'Nobody has won it yet. Be the first!' })
    self:Hear('FetchPoolDivideUpRecords', self.ShowPayouts)
end

function PayoutsView:OnShow()
    Player.Avatar():OnFetchPoolDivideUpRecords(0, MOST, EVERYBODY)
end

function PayoutsView:ShowPayouts(_, records)
    local payouts = {}
    for _, record in ipairs(records) do
        local boss = CS.Config_MonsterBasis.GetData(record.MonsterId)
        payouts[#payouts + 1] = { name = record.NickName, catch = boss and boss.MonsterName or 'A boss', time = record.Timestamp, amount = record.DivideValue }
    end
    self.list:Show(payouts)
end

return PayoutsView
