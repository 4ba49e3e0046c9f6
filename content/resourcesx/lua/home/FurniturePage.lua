-- New furniture: bought, or made of materials.
local Home, Items, Shelf = require 'home/Home', require 'part/Items', require 'home/Shelf'
local Config = require 'part/Config'

local FurniturePage = {}
FurniturePage.__index = FurniturePage

local USES = {
    Ornament = 'Nice to look at.', Small = 'May stand on a table.', Table = 'Holds a small piece.', Seat = 'To sit on.', Planter = 'Plants grow in it.',
}

local gate = CS.Gate.Instance

local function describe(row)
    local home = Home.Own()
    local stack = home and home.m_Warehouse.m_WarehouseData[row.UID]
    local is_open = home and home.m_HomeUid >= row.HomeLevel
    local things, rest = {}, 0
    for _, material in ipairs(row.Materials) do
        local owned = Items.Owned(material.Item)
        things[#things + 1] = { material.Item, math.min(owned, material.Count) .. '/' .. material.Count }
        rest = rest + math.max(0, material.Count - owned) * CS.Config_Props.GetData(material.Item).BourseConfig.DefaultPrice
    end
    local more = not home and 'You need a home first.' or not is_open and ('From home level %d on.'):format(row.HomeLevel)
        or rest > 0 and 'Missing materials can be paid in gold.' or ''
    return {
        note = stack and '×' .. stack.m_FurnitureCount or home and not is_open and 'Lv ' .. row.HomeLevel or nil,
        about = ('%s Prosperity +%d.\n%s'):format(USES[tostring(row.Kind)], row.Prosperity, more),
        first = { 'MAKE', is_open and rest == 0 and function() gate:DoHomeFurnitureDCompose(row.UID, false) end, things = things },
        second = rest > 0 and { 'MAKE NOW', is_open and function() gate:DoHomeFurnitureDCompose(row.UID, true) end, gold = rest } or nil,
        third = { 'BUY', is_open and function() gate:DoHomeFurnitureFastBuy(row.UID) end, gold = row.Price },
    }
end

function FurniturePage.New(_, page)
    return setmetatable({ shelf = Shelf.New(page, 361000, describe) }, FurniturePage)
end

function FurniturePage:Show()
    self.shelf:Show(Config.Rows(CS.Config_Furniture, function(row) return row.Kind ~= CS.FurnitureKind.Halidom end))
end

return FurniturePage
