-- Past exchanges of envelopes, and presents given and got.
local Goods, Ledger, Lists = require 'part/Goods', require 'part/Ledger', require 'Lists'
local Player, Popup, Words = require 'part/Player', require 'part/Popup', require 'part/Words'

local Records = {}
Records.__index = Records

local ALL_KINDS = 0

local function exchange_entry(record)
    return {
        item = record.ItemId, title = ('%s × %s'):format(Goods.Amount(record.ItemId, record.ConvertValue), Goods.Of(record.ItemId).title),
        note = Words.Ago(record.Timestamp), price = record.RedpacketConsume, currency = Goods.Envelopes,
    }
end

local function present_entry(record)
    return {
        item = record.ItemId, title = ('%d × %s'):format(record.ItemCount, Goods.Of(record.ItemId).title),
        note = ('%s %s  ·  %s'):format(record.InOrOut and 'From' or 'To', Words.Plain(record.RelativeNick), Words.Ago(record.Timestamp)),
    }
end

function Records.New(view, page)
    local self = setmetatable({ ledger = Ledger.New(view, page) }, Records)
    self.tabs = page:Tabs('Tabs', { 'Exchanges', 'Presents' }, function() self:Show() end)
    view:HearOn(self, { RedPacketConvertRecordTask = Records.OnExchanges, QueryItemPresentRecordTask = Records.OnPresents })
    return self
end

function Records:Show()
    if self.tabs.name == 'Exchanges' then
        self.ledger:Open(function(start, count) Player.Avatar():OnRedPacketConvertRecord(start, count, ALL_KINDS) end,
            'What you get for envelopes will be noted here.')
    else
        self.ledger:Open(function(start, count) Player.Avatar():OnQueryItemPresentRecord(start, count) end, 'Presents that you give or get will be noted here.')
    end
end

function Records:Fetch()
    self.ledger:Fetch()
end

function Records:OnExchanges(ret, start, records)
    if self.tabs.name == 'Exchanges' and not Popup.Refused(ret) then self.ledger:Show(start, Lists.Map(records, exchange_entry)) end
end

function Records:OnPresents(start, records)
    if self.tabs.name == 'Presents' then self.ledger:Show(start, Lists.Map(records, present_entry)) end
end

return Records
