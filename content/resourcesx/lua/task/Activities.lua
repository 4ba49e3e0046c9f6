-- The day's activities and the infinite trial.
local Config, Lists, Player = require 'part/Config', require 'Lists', require 'part/Player'

local Activities = {
    -- The scene of the trial that the player has asked for, until he enters that or another one.
    wanted_trial = nil,
    is_in_trial = false,
}

-- What earns activity points changes the rewards too.
function Activities.Ask()
    local avatar = Player.Avatar()
    if not avatar then return end
    avatar:GetActivityData()
    CS.Gate.Instance:GetInfiTrialData()
    avatar:GetWelfareData()
end

-- { row, is_opened, can_open } of each chest.
function Activities.Chests()
    local data, chests, opened = CS.Gate.Instance.ActivityData, {}, {}
    for _, id in ipairs(data.ActivenessAwarded) do opened[id] = true end
    for number, row in ipairs(Config.Rows(CS.Config_LivenessReward)) do
        chests[number] = { row = row, is_opened = opened[row.UID], can_open = not opened[row.UID] and data.TotalActiveness >= row.LivenessNeed }
    end
    return chests
end

function Activities.Waiting()
    return Lists.Count(Activities.Chests(), function(chest) return chest.can_open end)
end

-- The catches that a level of the trial asks for, and the gold that it pays the first time.
function Activities.TrialLevel(level)
    return level * Config.Constant('TrialCatches'), Config.Constant('TrialGold')
end

return Activities
