-- Walking a table, or one of the game's lists or maps. What comes back is a table.
local Lists = {}

-- What "make" makes of each entry, where it makes anything.
function Lists.Map(list, make)
    local made = {}
    for _, entry in ipairs(list) do made[#made + 1] = make(entry) end
    return made
end

-- No list holds nothing.
function Lists.Holds(list, wanted)
    for _, entry in ipairs(list or {}) do
        if entry == wanted then return true end
    end
    return false
end

-- How many entries there are, or how many of them are wanted.
function Lists.Count(entries, wanted)
    local count = 0
    for _, entry in pairs(entries) do
        if not wanted or wanted(entry) then count = count + 1 end
    end
    return count
end

-- The entries of a map, in the order of a field that they have.
function Lists.Sorted(map, field)
    local entries = {}
    for _, entry in pairs(map) do entries[#entries + 1] = entry end
    table.sort(entries, function(a, b) return a[field] < b[field] end)
    return entries
end

return Lists
