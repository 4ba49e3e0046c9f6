-- Asks for one of some choices and calls back with it. Each has a name and a line "about" it, and is a thing (id, amount) or a player (is_player, role, level).
local Window = require 'part/Window'

local ChooseView = {}

local PANEL_WIDTH, FRAME_HEIGHT, ROW_HEIGHT, LEAST_ROWS, MOST_ROWS = 960, 164, 140, 2, 4.5

local function fill(cell, choice)
    cell:SetActive('Item', not choice.is_player)
    cell:SetActive('Head', choice.role)
    cell:SetActive('Anybody', choice.is_player and not choice.role)
    cell:Write('About', choice.about)
    if choice.is_player then
        cell:HeadOf('Head', choice.role, choice.level)
        cell:WritePlain('Name', choice.name)
    else
        cell:Item('Item', choice.id, choice.amount)
        cell:Find('Name', CS.Text).IsRich = true
        cell:Write('Name', choice.name)
    end
end

function ChooseView:OnInit()
    self.panel = Window.New(self)
    self.list = self.panel:List('Choices', fill, { choose = function(choice) self:Answer(choice) end })
end

function ChooseView:OnShow(title, choices, call, empty)
    self.call = call
    self.panel:Write('Ribbon/Title', title)
    self.panel.root:SetSize(PANEL_WIDTH, FRAME_HEIGHT + ROW_HEIGHT * math.max(LEAST_ROWS, math.min(MOST_ROWS, #choices)))
    self.list:Show(choices, empty)
end

function ChooseView:OnHide()
    self.call = nil
end

function ChooseView:Answer(choice)
    local call = self.call
    self:Close()
    if call then call(choice) end
end

return ChooseView
