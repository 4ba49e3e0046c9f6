-- Draws for gold, envelopes and coral, with their chances.
local Config, Goods, Items = require 'part/Config', require 'part/Goods', require 'part/Items'
local Player, Popup = require 'part/Player', require 'part/Popup'

local LuckyDips = {}
LuckyDips.__index = LuckyDips

local BUNDLE, COLUMN = 10, 120
local PICTURES = { SilverDraw = 'UI/Shop/silver', GoldDraw = 'UI/Shop/golden', CoralDraw = 'UI/Icon/Item/coral' }

-- The currency, and how much of it one draw takes.
local function price_of(dip)
    if dip.ConsumptionType.Name == 'DrawByGold' then return Goods.Gold, dip.SingleGoldPrice end
    if dip.ConsumptionType.Name == 'DrawByEnvelope' then return Goods.Envelopes, dip.SingleEnvelopePrice end
    return Config.Constant('CoralItem'), Config.Constant('CoralPrice')
end

local function show_prizes(cell, prizes)
    local total = 0
    for _, prize in ipairs(prizes) do total = total + prize.Weight end
    cell:Items('Prizes', Goods.Things(prizes))
    for number = 1, #prizes do cell:Write('Prizes/Item' .. number .. '/Chance', ('%.3g%%'):format(100 * prizes[number - 1].Weight / total)) end
end

local function fill(cell, dip)
    local avatar, is_coral, currency, price = Player.Avatar(), dip.ConsumptionType.Name == 'ByCoral', price_of(dip)
    local owned, bundle_price = Items.Owned(currency), price * BUNDLE * dip.DiscountValue // 100
    cell:Picture('Picture', PICTURES[dip.DrawType.Name])
    cell:Write('Name', dip.Name)
    show_prizes(cell, dip.Member.Unit)
    cell:Write('Owned', 'You have ' .. Goods.Sum(currency, owned))
    cell:Price('Price', currency, price, owned)
    cell:Button('Once', 'DRAW', function()
        if Popup.Lacks(currency, price) then return end
        if is_coral then avatar:OnCoralDrawAward(dip.UID) else avatar:OnItemLuckyDip(dip.UID, 1) end
    end)
    cell:Find('Price'):SetAnchPos(is_coral and 0 or -COLUMN, 104)
    cell:Find('Once'):SetAnchPos(is_coral and 0 or -COLUMN, 22)
    cell:SetActive('Bundle', not is_coral)
    cell:SetActive('BundlePrice', not is_coral)
    cell:Price('BundlePrice', currency, bundle_price, owned)
    cell:Button('Bundle', 'DRAW ' .. BUNDLE, function()
        Popup.Buy({ verb = 'Draw', thing = BUNDLE .. ' times', price = bundle_price, currency = currency }, function()
            avatar:OnItemLuckyDip(dip.UID, BUNDLE)
        end)
    end)
end

function LuckyDips.New(_, page)
    return setmetatable({ list = page:List('List', fill) }, LuckyDips)
end

function LuckyDips:Refresh()
    self.list:Show(Config.Rows(CS.Config_DrawReward, function(dip) return PICTURES[dip.DrawType.Name] end))
end

LuckyDips.Show = LuckyDips.Refresh

return LuckyDips
