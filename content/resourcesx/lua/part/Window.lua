-- The "Panel" of a view that begins as ui/part/window or ui/part/dialog.
local Lists, Purse = require 'Lists', require 'part/Purse'

local Window = {}

local RIBBON_HEIGHT = 130

-- Lets it be closed, and returns it as a part. With { money = true } it shows what the player owns.
function Window.New(view, title, options)
    local panel = view:At('Panel')
    view:CanBeClosed()
    if title then panel:Write('Ribbon/Title', title) end
    if options and options.money then
        panel:SetActive('Money', true)
        local money = panel:At('Money')
        view:Listen(CS.EventTriggerType.MyMoneyChange, function() Purse.Show(money) end)
        Purse.Show(money)
    end
    return panel
end

-- Tabs whose pages are made when they are first opened. "kinds" lists { name, module }; a module has New(view, part), and its page Show(...), which gets
-- what follows the tab in tabs:Choose(tab, ...), and perhaps Fetch() and Refresh(). view.page is the open one.
function Window.Pages(view, kinds)
    local pages = {}
    return view.panel:Tabs('Tabs', Lists.Map(kinds, function(kind) return kind[1] end), function(number, name, ...)
        pages[name] = pages[name] or require(kinds[number][2]).New(view, view.panel:At((name:gsub(' ', ''))))
        view.page = pages[name]
        view.page:Show(...)
        view:Renew()
    end)
end

-- How high the ribbon of a view stands, if it has one.
local function height_of_ribbon(view)
    local panel = exists(view.root) and view.root:Find('Panel')
    return panel and panel:Find('Ribbon') and panel.AnchoredPosition.Y + panel.Size.Y / 2
end

-- The ribbons of windows that lie on each other would stick together: of those at the same height only the uppermost is seen.
function Window.ShowRibbons(views)
    for view in pairs(views) do
        local height, is_seen = height_of_ribbon(view), true
        for other in pairs(height and views or {}) do
            local above = other.turn > view.turn and height_of_ribbon(other)
            if above and math.abs(above - height) < RIBBON_HEIGHT then is_seen = false end
        end
        if height then view.root:Find('Panel/Ribbon').Object.IsActive = is_seen end
    end
end

return Window
