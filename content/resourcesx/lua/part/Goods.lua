-- What the table of things says about them, read once.
local Lists, Words = require 'Lists', require 'part/Words'

local Goods = { Gold = 1001, Gems = 2001, Envelopes = 3001 }

local QUALITIES = { Green = '#6ee89a', Blue = '#5cc4ff', Purple = '#c995ff', Orange = '#ffbe4d', Red = '#ff8080', White = '#dcecf7' }

-- Some of these colours are too dark for letters on a blue row.
local FOR_LETTERS = { [QUALITIES.Blue] = '#97dfff', [QUALITIES.Purple] = '#e0bcff', [QUALITIES.Red] = '#ffaaaa' }

local function color(hex)
    local rgb = tonumber(hex:sub(2), 16)
    return CS.Color((rgb >> 16) / 255, (rgb >> 8 & 255) / 255, (rgb & 255) / 255, 1)
end

local known = {}

-- The name, the same in the colour of its quality (title), that colour, the line about it and the path of its icon.
function Goods.Of(id)
    if known[id] then return known[id] end
    local row = CS.Config_Props.GetData(id)
    local hex = QUALITIES.White
    for quality, own in pairs(QUALITIES) do
        if row and row.Quality == CS.ZqQualityType[quality] then hex = own end
    end
    local name = row and row.ItemName or 'Unknown thing'
    known[id] = {
        name = name, title = ('<color=%s>%s</color>'):format(FOR_LETTERS[hex] or hex, name), color = color(hex),
        about = row and row.ItemDescription or '', icon = row and row.ImagePath or '',
    }
    return known[id]
end

-- So many of a thing, or so much of a kind of money.
function Goods.Amount(id, amount)
    return id == Goods.Gold and Words.Gold(amount) or Words.Number(amount)
end

-- The same with its name: 500 gold, 1 gem, 12 coral shards, 3 sea glass.
function Goods.Sum(id, amount)
    local name = Goods.Of(id).name:lower():gsub('([^s])s$', '%1')
    local is_several = amount ~= 1 and id ~= Goods.Gold and name:sub(-1) ~= 's'
    return Goods.Amount(id, amount) .. ' ' .. name .. (is_several and 's' or '')
end

function Goods.ShortAmount(id, amount)
    return id == Goods.Gold and Words.ShortGold(amount) or Words.Short(amount)
end

-- Records with an ItemId as { { id, amount }, ... }. Their amount is ItemNum, unless another field is named.
function Goods.Things(records, amount)
    return Lists.Map(records, function(record) return { record.ItemId, record[amount or 'ItemNum'] } end)
end

return Goods
