-- Reading the configuration tables.
local Config = {}

-- The rows of a table, or those that are wanted, in their order: Config.Rows(CS.Config_Vip).
function Config.Rows(config, wanted)
    local rows = {}
    for _, row in pairs(config.Datas) do
        if not wanted or wanted(row) then rows[#rows + 1] = row end
    end
    return rows
end

-- The ids of the constants by their keys.
local constant_ids

function Config.ConstantRow(key)
    if not constant_ids then
        constant_ids = {}
        for id, row in pairs(CS.Config_Constant.Datas) do constant_ids[row.Key or ''] = id end
    end
    return CS.Config_Constant.GetData(constant_ids[key] or error('there is no constant ' .. key, 2))
end

-- A constant as a whole number: Config.Constant('HomePrice').
function Config.Constant(key)
    return math.floor(Config.ConstantRow(key).Value)
end

return Config
