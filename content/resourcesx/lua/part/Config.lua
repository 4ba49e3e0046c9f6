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

-- A row of the constants, as a whole number.
function Config.Constant(id)
    return math.floor(CS.Config_Constant.GetData(id).Value)
end

return Config
