-- The envelopes that firing fills, and what their contents can be exchanged for.
local Config, Entry, Goods, Lists = require 'part/Config', require 'part/Entry', require 'part/Goods', require 'Lists'
local Player, Popup, Room, Words = require 'part/Player', require 'part/Popup', require 'table/Room', require 'part/Words'

local Envelopes = {}
Envelopes.__index = Envelopes

-- Only a table tells how full they are. Until then, whoever has played before may try.
local function can_open(envelope)
    if Room.energy then return Room.energy >= envelope.Consumption end
    return Player.Avatar().Level > 1 or Player.Avatar().Exp > 0
end

local function fill(cell, envelope)
    local contents, energy, needed = envelope.DropItemList.DropItem, Room.energy, envelope.Consumption
    Entry.Fill(cell, {
        picture = envelope.IconPath, title = envelope.EnvelopeName,
        note = ('Holds %d or %d small envelopes'):format(contents[0].Count, contents[#contents - 1].Count),
        first = { 'OPEN', can_open(envelope) and function() Player.Avatar():OnRedPacketDraw(envelope.UID) end },
    })
    cell:Find('First'):SetAnchPos(-16, 26)
    cell:Progress('Progress', energy or 0, needed, not energy and ('Takes %s gold fired'):format(Words.Gold(needed)) or nil)
end

function Envelopes.New(view, page)
    local self = setmetatable({ view = view, page = page, done = {}, list = page:List('List', fill), offers = page:List('Offers', Entry.Fill) }, Envelopes)
    view:HearOn(self, { RedPacketEnergyInfoTask = Envelopes.OnReset, RedPacketConvertInfoTask = Envelopes.OnCounts })
    return self
end

function Envelopes:Show()
    self:Refresh()
end

function Envelopes:Fetch()
    Player.Avatar():GetRedPacketEnergyInfo()
    Player.Avatar():GetRedPacketConvertInfo()
end

function Envelopes:Refresh()
    self.page:Write('Owned/Amount', Words.Number(Player.Avatar().GambleEnvelope))
    self.list:Show(Config.Rows(CS.Config_ObtainEnvelope))
    self.offers:Show(Lists.Map(Config.Rows(CS.Config_RedeemEnvelope), function(offer) return self:Entry(offer) end))
end

function Envelopes:Entry(offer)
    local avatar, left = Player.Avatar(), offer.MaxExchange - (self.done[offer.UID] or 0)
    local function exchange()
        Popup.Buy({ thing = offer.RedeemName, price = offer.Consumption, currency = Goods.Envelopes }, function() avatar:OnRedPacketConvert(offer.UID) end)
    end
    local is_limited = offer.MaxExchange > 0
    return {
        item = offer.RedeemProp, title = offer.RedeemName, note = is_limited and ('%d of %d left today'):format(left, offer.MaxExchange) or offer.RedeemDes,
        price = offer.Consumption, currency = Goods.Envelopes, owned = avatar.GambleEnvelope,
        first = avatar.VipLv < offer.NeedVip and { 'VIP ' .. offer.NeedVip } or is_limited and left <= 0 and { 'TOMORROW' } or { 'EXCHANGE', exchange },
    }
end

function Envelopes:OnReset(ret, seconds)
    if Popup.Refused(ret) then return end
    local time = Words.Now() + seconds
    local function show()
        self.page:Write('Reset', 'Firing fills all of them, and opening one drains the others.\nThey empty in ' .. Words.TimeLeft(time - Words.Now()))
        if Words.Now() <= time then return end
        self.view:StopTimer(self.timer)
        Room.energy = 0
        self.view:Renew()
    end
    self.view:StopTimer(self.timer)
    self.timer = self.view:Every(1, show)
    show()
end

function Envelopes:OnCounts(ret, counts)
    if Popup.Refused(ret) then return end
    self.done = {}
    for _, count in ipairs(counts) do self.done[count.ConvertUid] = count.ConvertCount end
    self:Refresh()
end

return Envelopes
