local Goods, Items, Window, Words = require 'part/Goods', require 'part/Items', require 'part/Window', require 'part/Words'

local LinkedItemView = {}

local HEIGHT = 420

function LinkedItemView:OnInit()
    self.panel = Window.New(self, 'Item')
end

function LinkedItemView:OnShow(item)
    local thing, facts = Goods.Of(item.id), {}
    if item.score > 0 then facts[#facts + 1] = 'Score ' .. Words.Number(item.score) end
    if item.is_bound then facts[#facts + 1] = 'Bound to its owner' end
    Items.Show(self.panel, 'Item', item)
    -- Its card would only cover the same words.
    self.panel:Find('Item', CS.Hint):Say('', '')
    self.panel:Write('Name', Items.Title(item))
    self.panel:Write('Bonuses', item.bonuses and Items.Bonuses(item) or '')
    self.panel.root:SetSize(self.panel.root.Size.X, HEIGHT + (item.bonuses and self.panel:Find('Bonuses', CS.Text).PreferredHeight or 0))
    self.panel:Write('About', thing.about)
    self.panel:Write('Facts', table.concat(facts, ' · '))
end

return LinkedItemView
