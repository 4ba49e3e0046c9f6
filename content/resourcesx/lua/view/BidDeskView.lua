-- The lots, the one whose turn it is, and what has happened at the desk.
local Bids, Goods = require 'team/Bids', require 'part/Goods'
local Window, Words = require 'part/Window', require 'part/Words'
local Player = require 'part/Player'

local BidDeskView = {}

local MOST_STEPS, FULL_BAR_SECONDS = 100, 30

local RECORDS = {}
for kind, words in pairs {
    Start = '<color=#ffe27a>A new item, from $price</color>', Bid = '$name bids $price', GiveUp = '$name passes', LordGiveUp = '$name passes',
    Gian = '<color=#5ce08a>Sold to $name for $price</color>', Abort = '<color=#ff8080>Nobody wants it</color>',
    OnlyLord = 'Those with a deposit bid first', NoLord = 'Now everyone may bid', LostDep = '$name loses the deposit', ReturnDep = '$name has the deposit back',
} do RECORDS[CS.ZqBidRecordType[kind]] = words end

local function fill_record(cell, record)
    local words = { name = Words.Plain(record.NickName, 16), price = Words.Gold(record.Price) }
    cell:Write('Line', ((RECORDS[record.RecordType] or ''):gsub('%$(%a+)', words)))
end

local function fill_lot(cell, item, number)
    local _, current = Bids.Current(CS.Gate.Instance.CurBidDesk.BidItems)
    cell:Item('Item', item.ItemId, item.ItemCount)
    cell:Write('Name', Goods.Of(item.ItemId).title)
    cell:SetActive('Chosen', item.IsBiding)
    cell:Write('About', item.IsBiding and 'Up for bids' or item.IsSold and 'Sold to ' .. Words.Plain(item.FinalNick, 16)
        or current and number > current and 'Next, from ' .. Words.Gold(item.FloorPrice) or 'Not sold')
end

function BidDeskView:OnInit()
    self.panel = Window.New(self, 'Bid desk', { money = true })
    self.stage = self.panel:At('Stage/Lot')
    self.lots = self.panel:List('Lots', fill_lot, { empty = 'Loot will appear here.' })
    self.records = self.panel:List('Records', fill_record, { empty = 'No bids yet.' })
    self.steps = self.stage:Amount('Steps', function() self:ShowButtons() end)
    self:Hear('CustomBidChange', self.ShowLots)
    self:Hear('CustomBidChange', self.ShowRecords)
    self:Hear('CustomBidRecord', self.ShowRecords)
end

function BidDeskView:OnShow()
    self:ShowLots()
    self:ShowRecords()
    self:Every(0.1, self.ShowTime)
end

function BidDeskView:Fetch()
    local gate = CS.Gate.Instance
    if gate.CurBidDesk.BidDeskId ~= 0 then gate:GetBidDeskInfo(gate.CurBidDesk.BidDeskId) end
end

function BidDeskView:ShowRecords()
    self.records:Show(CS.Gate.Instance.CurBidDesk.BidRecords)
    if #self.records.rows > 0 then self.records:Reveal(#self.records.rows) end
end

function BidDeskView:ShowLots()
    local items, before = CS.Gate.Instance.CurBidDesk.BidItems, self.item
    local item = Bids.Current(items)
    self.item = item
    self.lots:Show(items)
    self.panel:SetActive('Stage/Idle', not item)
    self.stage:SetActive('', item)
    if not item then return end
    if not before or before.ItemGuid ~= item.ItemGuid then self.steps:SetRange(1, MOST_STEPS) end
    self.stage:Item('Item', item.ItemId, item.ItemCount)
    self.stage:Write('Name', Goods.Of(item.ItemId).title)
    self.stage:Price('Price', Goods.Gold, math.max(item.FloorPrice, item.FinalPrice))
    self.stage:Write('Leader', item.FinalOwner == 0 and 'No bid yet'
        or Player.Is(item.FinalOwner) and '<color=#5ce08a>Yours is the highest bid</color>'
        or 'Highest bid: ' .. Words.Plain(item.FinalNick, 18))
    self.stage:Write('StepsTitle', 'Steps of ' .. Words.Gold(Bids.Step(item)) .. ' gold')
    self:ShowButtons()
    self:ShowTime()
end

function BidDeskView:ShowButtons()
    local gate, item, steps = CS.Gate.Instance, self.item, self.steps.value
    if not item then return end
    local desk, is_open = gate.CurBidDesk.BidDeskId, Bids.IsOpenToSelf(item)
    local can_press = is_open and not Bids.Rest(item, self, self.ShowButtons)
    self.stage:Button('Pass', 'PASS', can_press and function() gate:BidItemGiveUp(desk, item.ItemGuid) end)
    self.stage:Button('Bid', is_open and 'BID ' .. Words.Gold(Bids.PriceAfter(item, steps)) or Bids.HasPassed(item) and 'PASSED' or 'LEADING',
        can_press and function() gate:BidItemGivePrice(desk, item.ItemGuid, steps) end)
end

function BidDeskView:ShowTime()
    if not self.item then return end
    local left = self.item.SecondsLeft
    self.stage:Progress('Time', left, FULL_BAR_SECONDS, Words.TimeLeft(left))
end

return BidDeskView
