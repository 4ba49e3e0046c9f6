-- ui/part/tabs, ui/part/side-tabs and ui/part/page-tabs.
local Tabs = {}
Tabs.__index = Tabs

-- One tab for each name; the first is chosen. An object beside the tabs that has a tab's name, less its spaces, is that tab's page and only seen
-- with it. changed(number, name, ...) is called when one is chosen; tabs.number and tabs.name tell which.
function Tabs.New(part, names, changed)
    local tabs = setmetatable({ names = names, tabs = {}, pages = {}, changed = changed }, Tabs)
    local original, row = part:Find('Tab'), part:Find('', CS.RowLayout)
    local size, room, gap = original.Size, part.root.Size, part:Find('', CS.Layout).Gap.X
    -- Many tabs move closer.
    if row then
        original:SetSize(math.min(size.X, (room.X + gap) / #names - gap), size.Y)
    else
        original:SetSize(size.X, math.min(size.Y, (room.Y + gap) / #names - gap))
    end
    for number, name in ipairs(names) do
        local short = name:gsub('[%s/]', '')
        local tab, page = part:Copy('Tab', short), part.root.Parent:Find(short)
        tabs.tabs[number], tabs.pages[number] = tab, page ~= part.root and page or nil
        tab:Button('', name, function() tabs:Choose(number) end)
    end
    tabs:Show(1)
    return tabs
end

-- Here and below a tab goes by its number or its name.
function Tabs:NumberOf(tab)
    for number, name in ipairs(self.names) do
        if tab == number or tab == name then return number end
    end
    error('there is no tab ' .. tostring(tab), 3)
end

-- Changes to a tab without telling.
function Tabs:Show(tab)
    self.number = self:NumberOf(tab)
    self.name = self.names[self.number]
    for number, part in ipairs(self.tabs) do
        part:SetActive('Chosen', number == self.number)
        if self.pages[number] then self.pages[number].Object.IsActive = number == self.number end
    end
end

-- What follows the tab goes to "changed".
function Tabs:Choose(tab, ...)
    self:Show(tab)
    if self.changed then self.changed(self.number, self.name, ...) end
end

-- A dot for true, or a count.
function Tabs:Mark(tab, news)
    self.tabs[self:NumberOf(tab)]:Mark('Mark', news)
end

return Tabs
