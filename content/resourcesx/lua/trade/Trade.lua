-- What the shop, the markets and the safe share.
local Config = require 'part/Config'

local Trade = {
    Envelopes = 3001,
    -- The gold fired today, as this table has told it last. None where there is no envelope to see.
    energy = nil,
}

local CONSTANTS = {
    MostStalls = 241034, StallPrice = 242034, MostSaleHours = 243034, ShowMinutes = 244034, MostCatches = 246034, MostWage = 247034,
    CoralItem = 249034, CoralPrice = 250034, ShortestPassword = 252034,
}

function Trade.Constant(name)
    return Config.Constant(CONSTANTS[name])
end

-- What "make" makes of each entry of a list.
function Trade.Map(list, make)
    local made = {}
    for _, entry in ipairs(list) do made[#made + 1] = make(entry) end
    return made
end

-- Tabs whose pages are made when they are first opened. "kinds" lists { name, module }; a module has New(view, part), and its page Show(...)
-- and perhaps Refresh(). view.page is the open one. Returns a function that opens a tab by its name.
function Trade.Pages(view, kinds)
    local pages, tabs = {}, nil
    local function open(tab, ...)
        tabs:Show(tab)
        local name, module = table.unpack(kinds[tabs.number])
        pages[name] = pages[name] or require(module).New(view, view.panel:At((name:gsub(' ', ''))))
        view.page = pages[name]
        view.page:Show(...)
    end
    tabs = view.panel:Tabs('Tabs', Trade.Map(kinds, function(kind) return kind[1] end), function(number) open(number) end)
    return open
end

-- Has methods of a page hear the servers while it is the open one: { Event = method }.
function Trade.Hear(view, page, methods)
    for event, method in pairs(methods) do
        view:Hear(event, function(_, ...) if view.page == page then method(page, ...) end end)
    end
end

return Trade
