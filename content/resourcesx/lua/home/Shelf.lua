-- ui/home/shelf: rows with a name and a template as cards, and the chosen one in large.
local Home = require 'home/Home'

local Shelf = {}
Shelf.__index = Shelf

local CARD_WIDTH, CARD_HEIGHT, MARGIN = 200, 186, 20

-- describe(row) answers with { note, about, first, second, third }: what stands on its card, a few lines, and the offers from the top down.
-- The showcases know their models by one id, so each shelf has its own from "first_id" on.
function Shelf.New(page, first_id, describe)
    return setmetatable({ page = page, first_id = first_id, describe = describe, show = page:Showcase('Detail/Show'), number = 1 }, Shelf)
end

function Shelf:Show(rows)
    local page, chosen = self.page, rows[self.number]
    local in_a_line = math.floor((page:Find('Cards').Size.X - MARGIN / 2) / CARD_WIDTH)
    page:Cells('Cards/Card', rows, function(card, row, number)
        card.root:SetAnchPos(MARGIN + (number - 1) % in_a_line * CARD_WIDTH, -MARGIN - (number - 1) // in_a_line * CARD_HEIGHT)
        Home.Card(card, row, self.describe(row).note, row == chosen, function()
            self.number = number
            self:Show(rows)
        end)
    end)
    local detail = self.describe(chosen)
    page:Write('Detail/Name', chosen.Name)
    page:Write('Detail/About', detail.about)
    Home.Offer(page:At('Detail/First'), detail.first)
    Home.Offer(page:At('Detail/Second'), detail.second)
    Home.Offer(page:At('Detail/Third'), detail.third)
    self.show:Thing(self.first_id + chosen.UID, chosen.Template)
end

return Shelf
