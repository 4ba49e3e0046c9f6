-- What the screens of the employment market share.
local Config = require 'part/Config'

local Jobs = {
    Employer = 1,
    Worker = 2,
    -- The worker whom the player has last wanted to hire: { role, name, target, wage }, and has_order once one was written for him.
    wanted = nil,
    -- Whether an employer may still take him.
    has_applied = false,
    -- Whether he had orders, whose wages are paid in advance, when their list was last asked for.
    has_orders = false,
}

-- The ids of the fish that players are hired for.
function Jobs.Targets()
    local targets = {}
    for id in Config.ConstantRow('JobTargets').StrValue:gmatch('%d+') do targets[#targets + 1] = tonumber(id) end
    return targets
end

function Jobs.Fish(target)
    local row = CS.Config_MonsterBasis.GetData(target)
    return row and row.MonsterName or 'Fish'
end

function Jobs.Task(target, count)
    return ('%d × %s'):format(count, Jobs.Fish(target))
end

-- Applicants and past deals come with the same event, and only deals have an end. An empty list counts as one of applicants.
function Jobs.AreDeals(list)
    local has_field, time = pcall(function() return list[0].EndTime end)
    return has_field and time ~= nil
end

return Jobs
