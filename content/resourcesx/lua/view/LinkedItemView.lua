local Goods, Window, Words = require 'part/Goods', require 'part/Window', require 'part/Words'

local LinkedItemView = {}

function LinkedItemView:OnInit()
    self.panel = Window.New(self, 'Item')
end

function LinkedItemView:OnShow(item)
    self.root:SetAsLast()
    local thing, facts = Goods.Of(item.id), {}
    if item.score > 0 then facts[#facts + 1] = 'Score ' .. Words.Number(item.score) end
    if item.is_bound then facts[#facts + 1] = 'Bound to its owner' end
    self.panel:Item('Item', item.id, item.count)
    self.panel:Write('Name', thing.title)
    self.panel:Write('About', thing.about)
    self.panel:Write('Facts', table.concat(facts, ' · '))
end

return LinkedItemView
