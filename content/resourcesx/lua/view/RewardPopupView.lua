local Goods, Sounds = require 'part/Goods', require 'part/Sounds'

local RewardPopupView = {}

local PER_LINE, LINE_HEIGHT, CELL_STEP, MOST_LINES = 5, 218, 181, 2.4
local PANEL_WIDTH, PANEL_HEIGHT = 1040, 270

function RewardPopupView:OnInit()
    self.panel, self.things, self.by_id = self:At('Panel'), {}, {}
    self.list = self.panel:List('Things', function(cell, thing, number)
        cell:Item('Item', thing[1], thing[2])
        cell:Write('Name', Goods.Of(thing[1]).title)
        -- A line that is not full stands in the middle.
        local missing = number > #self.things - #self.things % PER_LINE and PER_LINE - #self.things % PER_LINE or 0
        cell:Find('Item'):SetAnchPos(missing * CELL_STEP / 2, -4)
        cell:Find('Name'):SetAnchPos(missing * CELL_STEP / 2, 12)
    end)
    self:OnClick('Panel/Confirm', self.Close)
    self:CanBeClosed()
    self:Find('Rays'):RotateBy(CS.Vector3(0, 0, -3600), 400):Ease(CS.Ease.Linear)
end

function RewardPopupView:OnShow(things, title)
    for _, thing in ipairs(things) do self:Add(thing[1], thing[2] or 1) end
    self.panel:Write('Ribbon/Title', title or 'You got')
    self.panel.root:SetSize(PANEL_WIDTH, PANEL_HEIGHT + LINE_HEIGHT * math.min(MOST_LINES, math.ceil(#self.things / PER_LINE)))
    self.list:Show(self.things)
    self.panel:Find('Confirm', CS.Button):Select()
    Sounds.Play(Sounds.Win)
end

function RewardPopupView:OnHide()
    self.things, self.by_id = {}, {}
end

function RewardPopupView:Add(id, amount)
    local thing = self.by_id[id]
    if not thing then
        thing = { id, 0 }
        self.by_id[id], self.things[#self.things + 1] = thing, thing
    end
    thing[2] = thing[2] + amount
end

return RewardPopupView
