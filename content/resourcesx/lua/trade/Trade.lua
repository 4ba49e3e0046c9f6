-- What the shop, the markets and the safe share.
local Lists = require 'Lists'

local Trade = {
    Envelopes = 3001,
    -- The gold fired today, as this table has told it last. None where there is no envelope to see.
    energy = nil,
}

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
    tabs = view.panel:Tabs('Tabs', Lists.Map(kinds, function(kind) return kind[1] end), function(number) open(number) end)
    return open
end

return Trade
