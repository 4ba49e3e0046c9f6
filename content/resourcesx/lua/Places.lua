-- The buttons round the lobby that lead to the features, and their marks for news.
local Places = {
    all = {},
    -- Set by the lobby, to hear of a mark that changes.
    on_news = nil,
}

local news = {}

-- place: name, icon (its path), side ('Bottom', 'Left' or 'Right'), order (low ones first), view (its id) or open (a function).
function Places.Add(place)
    table.insert(Places.all, place)
    table.sort(Places.all, function(a, b) return a.order < b.order end)
end

-- A number of things that wait there, true for a mark without one, 0 or false for none.
function Places.SetNews(name, count)
    news[name] = count ~= 0 and count or nil
    if Places.on_news then Places.on_news() end
end

function Places.NewsOf(name)
    return news[name]
end

return Places
