-- ui/part/list and ui/part/grid: any number of rows, of which only those in sight have a cell.
local List = {}
List.__index = List

-- fill(cell, row, number) shows a row in a cell, which is a part. Options:
--   empty   says what will come here
--   choose  is called with row and number when the player chooses one; list.chosen is that row
--   key     the field by which the chosen row is known again among new rows; without it, it has to be the very same
function List.New(part, fill, options)
    local list = setmetatable({ part = part, rows = {}, cells = {}, fill = fill, options = options or {} }, List)
    list.grid = part:Find('', CS.UIGroup)
    list.grid.onInitializeItem = function(object, index) list:FillCell(object, index + 1) end
    if list.options.empty then part:Write('Empty/Label', list.options.empty) end
    return list
end

-- Shows these rows, a table or one of the game's lists, and stays where it was scrolled to. "empty" takes the place of that option.
function List:Show(rows, empty)
    local key = self.options.key
    self.rows, self.chosen, self.number = {}, nil, nil
    for _, row in ipairs(rows) do
        self.rows[#self.rows + 1] = row
        if self.mark ~= nil and not self.chosen and (key and row[key] or row) == self.mark then self.chosen, self.number = row, #self.rows end
    end
    if not self.chosen then self.mark = nil end
    if empty then self.part:Write('Empty/Label', empty) end
    self.part:SetActive('Empty', #self.rows == 0)
    self:Refresh()
end

-- The rows are the same, but what they say has changed.
function List:Refresh()
    self.grid:Show(#self.rows)
end

-- Scrolls until the row with this number is seen: 1 for the top.
function List:Reveal(number)
    self.grid:Reveal(number - 1)
end

-- As if the player had chosen this row. Without a number, or with one that no row has, none is chosen.
function List:Choose(number)
    local row, key = self.rows[number or 0], self.options.key
    self.chosen, self.number, self.mark = row, row and number, row and (key and row[key] or row)
    self:Refresh()
    if row and self.options.choose then self.options.choose(row, number) end
end

function List:FillCell(object, number)
    local cell = self.cells[object] or self:NewCell(object)
    cell.number = number
    if cell.shows_choice then cell:SetActive('Chosen', number == self.number) end
    self.fill(cell, self.rows[number], number)
end

function List:NewCell(object)
    local cell = self.part.New(object.Transform)
    self.cells[object] = cell
    if self.options.choose then
        cell.shows_choice = cell:Has('Chosen')
        cell:OnClick('', function() self:Choose(cell.number) end)
    end
    return cell
end

return List
