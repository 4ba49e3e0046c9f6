-- Any object of a screen with what lies below it: a window, a cell of a list. Each function fills the piece of ui/part at a path; '' is the
-- object itself. All of them may be called again and again, as a recycled cell needs it.
local Goods, Heads, Press, Words = require 'part/Goods', require 'part/Heads', require 'Press', require 'part/Words'

local Part = {}
Part.__index = Part

local EMPTY_SLOT = CS.Color(0.11, 0.29, 0.5, 1)
local AFFORDABLE, TOO_DEAR = CS.Color(1, 0.89, 0.48, 1), CS.Color(1, 0.5, 0.5, 1)

function Part.New(root)
    return setmetatable({ root = root, parts = {}, components = {} }, Part)
end

-- The part at a path.
function Part:At(path)
    if path == '' then return self end
    local part = self.parts[path]
    if not part then
        local found = self.root:Find(path) or error(self.root.Name .. ' has no ' .. path, 3)
        -- An object has one part, by whichever way it is reached.
        local first, rest = path:match('([^/]+)/(.+)')
        part = first and self:At(first):At(rest) or Part.New(found)
        self.parts[path] = part
    end
    return part
end

function Part:Has(path)
    return self.parts[path] ~= nil or self.root:Find(path) ~= nil
end

-- The object at a path, or a component on it.
function Part:Find(path, class)
    local part = self:At(path)
    if not class then return part.root end
    part.components[class] = part.components[class] or part.root.Object:GetComponent(class)
    return part.components[class]
end

-- One more of the object at a path, beside it.
function Part:Copy(path, name)
    local original = self:Find(path)
    local copy = original.Object:Copy(original.Parent)
    copy.Name, copy.IsActive = name, true
    return Part.New(copy.Transform)
end

-- As many copies of the hidden object at a path as there are rows; fill(cell, row, number) shows each.
function Part:Cells(path, rows, fill)
    local original = self:At(path)
    original.copies = original.copies or {}
    for number = 1, math.max(#rows, #original.copies) do
        local cell = original.copies[number] or self:Copy(path, original.root.Name .. number)
        original.copies[number] = cell
        cell:SetActive('', rows[number])
        if rows[number] then fill(cell, rows[number], number) end
    end
end

function Part:SetActive(path, is_active)
    self:Find(path).Object.IsActive = is_active and true or false
end

function Part:Write(path, text)
    self:Find(path, CS.Text).Content = tostring(text)
end

-- For what other people wrote: no tag counts, and what does not fit ends in "…".
function Part:WritePlain(path, text)
    local label = self:Find(path, CS.Text)
    label.IsRich, label.Shrinks, label.CutsOff = false, false, true
    label.Content = Words.Line(text)
end

-- A later call takes the place of an earlier one.
function Part:OnClick(path, call)
    local part = self:At(path)
    if part.clicked == nil then
        local button = part:Find('', CS.Button)
        button.Clicked:Add(function()
            if part.clicked then Press.Click(button, part.clicked) end
        end)
    end
    part.clicked = call or false
end

local function trade(one, other, ...)
    for _, key in ipairs { ... } do one[key], other[key] = other[key], one[key] end
end

-- A button that cannot be pressed is dark blue, whatever its own colour.
function Part:SetEnabled(path, is_enabled)
    local part, button = self:At(path), self:Find(path, CS.Button)
    if button.Interactable == (is_enabled and true or false) then return end
    button.Interactable = not button.Interactable
    if not part:Has('Dark') then return end
    trade(part:Find('', CS.Image), part:Find('Dark', CS.Image), 'Sprite')
    trade(part:Find('Label', CS.Text), part:Find('Dark/Letters', CS.Text), 'Color', 'Shadow', 'ShadowColor')
end

-- Names a button and says what it does; with nothing to do it is dark.
function Part:Button(path, label, call)
    self:At(path):Write('Label', label)
    self:OnClick(path, call)
    self:SetEnabled(path, call)
end

-- Shows a drawing, such as 'UI/Icon/gem'.
function Part:Picture(path, picture)
    local part, image = self:At(path), self:Find(path, CS.Image)
    if part.picture ~= picture or not exists(image.Sprite) then
        part.picture, image.Sprite = picture, nil
        if picture and picture ~= '' then CS.NylLuaUtils.LoadSprite(picture, image, false) end
    end
    image.Enabled = exists(image.Sprite)
end

-- ui/part/item: a thing by its id, or an empty slot. The amount is a number, which shows from 2 on, or any text; "more" goes on its card.
function Part:Item(path, id, amount, more)
    local cell, thing = self:At(path), id and id ~= 0 and Goods.Of(id) or nil
    cell:Find('', CS.Image).Color = thing and thing.color or EMPTY_SLOT
    cell:Picture('Icon', thing and thing.icon)
    if type(amount) == 'number' then amount = amount > 1 and Goods.ShortAmount(id, amount) or nil end
    cell:Write('Amount', thing and amount or '')
    cell:Find('', CS.Hint):Say(thing and thing.title or '', thing and (more and thing.about .. '\n' .. more or thing.about) or '')
end

-- ui/part/items: things as { { id, amount }, ... }.
function Part:Items(path, things)
    self:At(path):Cells('Item', things, function(cell, thing) cell:Item('', thing[1], thing[2]) end)
end

-- ui/part/price: so much of the thing with this id. It is red when the player owns less.
function Part:Price(path, id, amount, owned)
    local price = self:At(path)
    price:Picture('Icon', Goods.Of(id).icon)
    price:Write('Amount', Goods.Amount(id, amount))
    price:Find('Amount', CS.Text).Color = owned and owned < amount and TOO_DEAR or AFFORDABLE
end

-- ui/part/progress: it reads "3 / 10" unless there is another text.
function Part:Progress(path, done, total, text)
    local bar = self:At(path)
    local share = total > 0 and math.min(1, done / total) or 1
    -- Its round ends need some room.
    local least = bar.root.Size.Y / bar.root.Size.X
    bar:SetActive('Fill', share > 0)
    bar:Find('Fill'):SetAnchorMax(math.max(least, share), 1)
    bar:Write('Label', text or Words.Number(math.min(done, total)) .. ' / ' .. Words.Number(total))
end

-- ui/part/mark: a dot for true, a count from 1 on, else nothing.
function Part:Mark(path, news)
    local mark, is_count = self:At(path), type(news) == 'number'
    local text = is_count and (news > 99 and '99+' or tostring(news)) or ''
    mark:SetActive('', news and news ~= 0)
    mark:Write('Count', text)
    mark.root:SetSize(30 + 14 * math.max(1, #text), 44)
    mark.root:SetScale(is_count and 0.9 or 0.62, is_count and 0.9 or 0.62, 1)
end

-- ui/part/fish: one by its row of MonsterBasis; nothing without one.
function Part:Fish(path, id)
    local part = self:At(path)
    id = id and CS.Config_MonsterBasis.GetData(id) and id
    part:SetActive('', id)
    if id and id ~= part.fish then part:Showcase(''):Fish(id) end
    part.fish = id
end

-- ui/part/head
function Part:Head(path, photo, level)
    local head = self:At(path)
    Heads.Await(head, nil)
    CS.NylLuaUtils.CreateSprite(photo, head:Find('', CS.Image), nil)
    head:SetActive('Level', level)
    head:Write('Level/Label', level or '')
end

-- The same for a player of whom only the guid is known.
function Part:HeadOf(path, guid, level)
    self:Head(path, guid and Heads.Of(guid) or '', level)
    Heads.Await(self:At(path), guid)
end

-- The pieces that keep a state are made once, and described in their own files.
for _, name in ipairs { 'List', 'Tabs', 'Pager', 'Amount', 'Showcase' } do
    local piece = require('part/' .. name)
    Part[name] = function(self, path, ...) return piece.New(self:At(path), ...) end
end

return Part
