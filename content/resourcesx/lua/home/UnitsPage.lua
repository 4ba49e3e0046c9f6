-- The units to build with: bought, drawn by chance, and upgraded with their chips.
local Home, Shelf, Words = require 'home/Home', require 'home/Shelf', require 'part/Words'
local Config, Popup = require 'part/Config', require 'part/Popup'

local UnitsPage = {}
UnitsPage.__index = UnitsPage

local gate = CS.Gate.Instance
local own = gate.CustomSceneData.SelfCustomData

function UnitsPage.New(view, page)
    local self = setmetatable({ page = page }, UnitsPage)
    self.shelf = Shelf.New(page, 362000, function(row) return self:Describe(row) end)
    page:Write('Draw/Drawn', 'A unit that you have already turns into its chips. Hunts that you finish bring common chips.')
    view:Hear('RandUnitItemResp', function(_, gains) page:Write('Draw/Drawn', Home.Drawn(gains)) end)
    return self
end

-- An offer at a price in gold, or in common chips: call(chips) is told what it comes to in those.
function UnitsPage:Priced(label, gold, call)
    local chips = self.in_chips and gold // Config.Constant('CustomGoldAChip') .. ' chips' or nil
    return { label, function() call(chips) end, gold = not chips and gold or nil, words = chips }
end

function UnitsPage:Describe(row)
    local item = own.CustomItems[row.UID]
    local quality = item and item.Qlty or 1
    local needed = quality * Config.Constant('CustomChips')
    return {
        note = item and Home.Stars(quality),
        about = ('%s %s  ·  %d points  ·  space %d\n%s'):format(Home.QUALITIES[quality], tostring(row.Type):lower(), row.Score * quality, row.Space,
            item and 'Each upgrade adds to the points of those that you place afterwards.' or 'Buy it once, and place as many as you like.'),
        second = item and quality < #Home.QUALITIES and {
            'UPGRADE', item.ChipCount >= needed and function() gate:CustomSceneUpgradeUnitItem(row.UID) end,
            words = ('%d / %d chips'):format(item.ChipCount, needed),
        } or nil,
        third = quality < #Home.QUALITIES
            and self:Priced(item and 'BUY CHIPS' or 'BUY', row.Price, function() gate:BuyCustomSceneItem(row.UID, self.in_chips == true) end) or nil,
    }
end

function UnitsPage:Show()
    local draw, price = self.page:At('Draw'), Config.Constant('CustomDrawPrice')
    self.shelf:Show(Config.Rows(CS.Config_CustomUnit))
    draw:Write('Chips', 'Common chips: ' .. Words.Number(own.CommonChipCount))
    draw:Button('Pay', self.in_chips and 'PAY: CHIPS' or 'PAY: GOLD', function()
        self.in_chips = not self.in_chips
        self:Show()
    end)
    Home.Offer(draw:At('One'), self:Priced('DRAW 1', price, function() gate:BuyCustomSceneRandItem(false, self.in_chips == true) end))
    local function draw_ten() gate:BuyCustomSceneRandItem(true, self.in_chips == true) end
    Home.Offer(draw:At('Ten'), self:Priced('DRAW 10', price * 9, function(chips)
        -- Chips lie in no bag.
        if chips then return Popup.Sure('Buy', ('Buy ten random units for %s?'):format(chips), 'BUY', draw_ten) end
        Popup.Buy({ thing = 'ten random units', price = price * 9 }, draw_ten)
    end))
end

return UnitsPage
