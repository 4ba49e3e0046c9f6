-- The work on one piece of equipment: strengthening, refining and stones.
local Config, Goods, Items = require 'part/Config', require 'part/Goods', require 'part/Items'
local Player, Views, Words = require 'part/Player', require 'Views', require 'part/Words'

local Smithy = {}
Smithy.__index = Smithy

local Source = CS.AttributeSrcType

local function fill_line(cell, line)
    cell:Write('Kind', line.kind)
    cell:Write('Bonus', line.now.text .. (line.new and ' → <color=#ffe27a>' .. line.new.text .. '</color>' or ''))
    cell:SetActive('Keep', line.keep)
    cell:Button('Keep', 'TAKE NEW', line.keep)
    cell:Button('Go', 'REFINE', line.refine)
end

local function choose_stone(piece, set)
    local choices, listed = {}, {}
    for _, stone in ipairs(Items.InBag(function(item) return Items.Is(item.row, 'Diamond') and not (set and set.id == item.id) end)) do
        if not listed[stone.id] then
            choices[#choices + 1] = { id = stone.id, amount = Items.Owned(stone.id), name = Items.Title(stone), about = Goods.Of(stone.id).about }
        end
        listed[stone.id] = true
    end
    Views.Open(Views.Choose, 'Which stone?', choices, function(choice)
        if set then Player.Avatar():DoEquipDiamondReplace(piece.guid, choice.id, set.id) else Player.Avatar():DoEquipDiamondInset(piece.guid, choice.id) end
    end, 'Stones from your bag will be listed here. The store sells some.')
end

local function fill_socket(cell, socket)
    local piece, stone = socket.piece, socket.stone
    cell:Item('Item', stone and stone.id)
    cell:Write('Name', stone and Goods.Of(stone.id).title or 'Empty socket')
    cell:Write('About', stone and stone.text or 'A stone can be taken out again.')
    cell:SetActive('Out', stone)
    cell:Button('Out', 'TAKE OUT', function() Player.Avatar():DoEquipDiamondSplit(piece.guid, stone.id) end)
    cell:Button('In', stone and 'REPLACE' or 'SET', function() choose_stone(piece, stone) end)
end

function Smithy.New(part)
    local smithy = setmetatable({ part = part }, Smithy)
    smithy.lines, smithy.sockets = part:List('Refine/Lines', fill_line), part:List('Stones/Sockets', fill_socket)
    smithy.tabs = part:Tabs('Tabs', { 'Strengthen', 'Refine', 'Stones' }, function() smithy:Show(smithy.piece, smithy.all) end)
    return smithy
end

-- "all" are the pieces that the player has at hand, this one among them.
function Smithy:Show(piece, all)
    self.piece, self.all = piece, all
    self['Show' .. self.tabs.name](self, self.part:At(self.tabs.name), piece)
end

function Smithy:ShowStrengthen(page, piece)
    local most, level, shard = Config.Constant('MostStrength'), piece.strength + 1, Config.Constant('StrengthenItem')
    local can_rise = level <= most
    page:Progress('Level', piece.strength, most, ('Strengthened +%d of +%d'):format(piece.strength, most))
    page:Write('Bonuses', Goods.Of(piece.id).about .. '\n' .. Items.Bonuses(piece))
    page:SetActive('Gold', can_rise)
    page:SetActive('Shards', can_rise)
    if can_rise then
        page:Price('Gold', Goods.Gold, CS.Config_Exp.GetData(level).ItemLevelExp, Items.Owned(Goods.Gold))
        page:Price('Shards', shard, level, Items.Owned(shard))
    end
    page:Button('Go', can_rise and 'RAISE TO +' .. level or 'AT ITS BEST', can_rise and function() Player.Avatar():DoEquipStrengthen(piece.guid, level) end)
    page:Button('Swap', 'SWAP LEVEL', function() self:Swap(piece) end)
end

function Smithy:Swap(piece)
    local choices = {}
    for _, other in ipairs(self.all) do
        if other.strength ~= piece.strength then
            local about = ('It becomes +%d, your %s +%d.'):format(piece.strength, Goods.Of(piece.id).name, other.strength)
            choices[#choices + 1] = { id = other.id, guid = other.guid, name = Items.Title(other), about = about }
        end
    end
    Views.Open(Views.Choose, 'Swap with', choices, function(choice) Player.Avatar():DoEquipStrengthenSwap(piece.guid, choice.guid) end,
        'Pieces at another level will be listed here. Swapping is free.')
end

function Smithy:ShowRefine(page, piece)
    local avatar, bonuses, glass = Player.Avatar(), piece.bonuses, Config.Constant('RefineItem')
    local function keep(kind)
        return bonuses[kind] and function() avatar:DoEquipRefiningReplace(piece.guid, Source[kind].Value) end
    end
    local lines = {}
    for _, main in ipairs(bonuses.Normal) do
        lines[1] = {
            kind = 'Main', now = main, new = bonuses.SaveNormal and bonuses.SaveNormal[1], keep = keep('SaveNormal'),
            refine = function() avatar:DoEquipRefiningNormalAttr(piece.guid) end,
        }
    end
    for number, entry in ipairs(bonuses.Entry) do
        local single = bonuses.SaveSingleEntry and bonuses.SaveSingleEntry[1].index == entry.index and bonuses.SaveSingleEntry[1]
        lines[#lines + 1] = {
            kind = 'Entry', now = entry, new = single or bonuses.SaveAllEntry and bonuses.SaveAllEntry[number], keep = single and keep('SaveSingleEntry'),
            refine = function() avatar:DoEquipRefiningSingleEntry(piece.guid, entry.index) end,
        }
    end
    self.lines:Show(lines)
    page:Price('Price', glass, piece.row.ItemLevel, Items.Owned(glass))
    page:Write('Note', 'for each try; you have ' .. Words.Number(Items.Owned(glass)))
    page:SetActive('Keep', bonuses.SaveAllEntry)
    page:Button('Keep', 'TAKE NEW', keep('SaveAllEntry'))
    page:Button('Go', 'ALL ENTRIES', function() avatar:DoEquipRefiningAllEntry(piece.guid) end)
end

function Smithy:ShowStones(_, piece)
    local sockets = {}
    for number = 1, math.min(piece.row.ItemLevel, Config.Constant('MostSockets')) do sockets[number] = { piece = piece, stone = piece.stones[number] } end
    self.sockets:Show(sockets)
end

return Smithy
