-- The page of what is worn and what could be. The work on the chosen piece is the smithy's.
local Items, Player, Smithy, Views, Words = require 'part/Items', require 'part/Player', require 'bag/Smithy', require 'Views', require 'part/Words'

local Equipment = {}
Equipment.__index = Equipment

local SLOTS = {
    Head = 'Head', Pauldrons = 'Shoulders', Clothes = 'Coat', Pants = 'Legs', Arms = 'Weapon', HandGuard = 'Hands', Necklace = 'Neck', Ring = 'Ring',
}

function Equipment.New(_, page)
    local equipment = setmetatable({ page = page, work = page:At('Work/Piece'), smithy = Smithy.New(page:At('Work/Piece')) }, Equipment)
    equipment.figure = page:Showcase('Worn/Figure')
    equipment.spare = page:List('Spare', function(cell, piece)
        Items.Show(cell, '', piece)
        equipment:MakeChoosable(cell, piece)
    end, { empty = 'Equipment from your bag will appear here.' })
    page:Button('Work/None/Store', 'STORE', function() Views.Open(Views.Shop, 'Store', 'Equipment') end)
    return equipment
end

function Equipment:Show(guid)
    self.guid = guid
    self.figure:Captain()
    self:Refresh()
end

function Equipment:MakeChoosable(cell, piece)
    cell:SetActive('Chosen', piece and piece == self.piece)
    cell:OnClick('', piece and function()
        self.guid = piece.guid
        self:Refresh()
    end)
end

function Equipment:Refresh()
    local worn, spare = Items.Worn(), Items.InBag(function(item) return item.bonuses end)
    local all, by_slot = table.move(spare, 1, #spare, #worn + 1, { table.unpack(worn) }), {}
    -- The choice is kept while its piece is on the way between bag and body.
    self.piece = all[1]
    for _, piece in ipairs(all) do
        if piece.guid == self.guid then self.piece = piece end
        if piece.is_worn then by_slot[piece.row.ItemSmall.Name] = piece end
    end
    self.guid = self.guid or self.piece and self.piece.guid
    for slot, label in pairs(SLOTS) do
        local cell = self.page:At('Worn/' .. slot)
        Items.Show(cell, '', by_slot[slot])
        cell:Write('Empty', by_slot[slot] and '' or label)
        self:MakeChoosable(cell, by_slot[slot])
    end
    self.page:Write('Worn/Score', 'Score ' .. Words.Number(Player.Avatar().SelfbagInfo.EquipBag.TotalEquipScore))
    self.spare:Show(spare)
    self.page:SetActive('Work/None', not self.piece)
    self.work:SetActive('', self.piece)
    if self.piece then self:ShowPiece(self.piece, by_slot[self.piece.row.ItemSmall.Name], all) end
end

function Equipment:ShowPiece(piece, worn, all)
    local facts = { SLOTS[piece.row.ItemSmall.Name] or '', 'Score ' .. Words.Number(piece.score) }
    local gain = piece.score - (worn and worn.score or 0)
    if piece.row.NeedLevel > Player.Avatar().Level then
        facts[3] = '<color=#ff9a9a>From level ' .. piece.row.NeedLevel .. '</color>'
    elseif not piece.is_worn then
        facts[3] = ('<color=%s>%+d when worn</color>'):format(gain < 0 and '#ff9a9a' or '#5ce08a', gain)
    end
    Items.Show(self.work, 'Item', piece)
    self.work:Write('Name', Items.Title(piece))
    self.work:Write('Facts', table.concat(facts, ' · '))
    self.work:Button('Wear', piece.is_worn and 'TAKE OFF' or 'WEAR', function()
        if piece.is_worn then Player.Avatar():DoEquipOffPlayer(piece.guid) else Player.Avatar():DoEquipOnPlayer(piece.guid) end
    end)
    self.smithy:Show(piece, all)
end

return Equipment
