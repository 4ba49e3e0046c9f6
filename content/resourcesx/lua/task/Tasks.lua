-- The player's tasks, put together from what the servers say one by one.
local Goods, Lists, Player, Words = require 'part/Goods', require 'Lists', require 'part/Player', require 'part/Words'

local Tasks = {
    EVENTS = { 'TasksNamed', 'OffersNamed', 'AvataSyncTask', 'AvatarTaskFetchReceivable', 'AvatarReceiveTask', 'AvatarCompleteTask', 'AvatarDiscardTask' },
    -- By id: { is_met, progress }, and true.
    running = {},
    offered = {},
}

local VIEWS = { [302031] = 'the ranks' }

local function goal_of(condition)
    local words, kind = condition.ConditionParam, condition.ConditionType.Name
    if kind == 'ClientFinish' then
        local id = tonumber(words[1])
        if words[0] == 'Talk' then return { total = 1, talk = id, icon = 'UI/Icon/Item/bottle', text = 'Read the letter of the harbour master' } end
        return { total = 1, view = id, icon = 'UI/Rank/cup', text = 'Have a look at ' .. (VIEWS[id] or 'this') }
    end
    local total, id = tonumber(words[#words - 1]), #words > 1 and tonumber(words[0])
    local amount = Words.Number(total)
    if kind == 'Attack' then return { total = total, icon = 'Gun/popper-barrel', text = ('Fire %s shots'):format(amount) } end
    if kind == 'ConsumeGold' then
        return { total = total, icon = 'UI/Icon/Item/coins', text = ('Fire shots worth %s gold'):format(Words.Gold(total)), is_gold = true }
    end
    if kind == 'UseProp' then return { total = total, icon = Goods.Of(id).icon, text = ('Use %s × %s'):format(amount, Goods.Of(id).name) } end
    local fish = id and '× ' .. CS.Config_MonsterBasis.GetData(id).MonsterName or 'fish'
    return { total = total, icon = 'UI/Task/fish', fish = id, text = ('Catch %s %s'):format(amount, fish) }
end

local described = {}

-- What the table says of a task: { id, title, icon, fish, total, is_gold, things, goals }. None, if it does not know it.
function Tasks.Of(id)
    if described[id] then return described[id] end
    local row, task, texts = CS.Config_GrowMission.GetData(id), { id = id, total = 0, goals = {} }, {}
    if not row then return end
    for _, condition in ipairs(row.CompleteCondition.Condition) do
        local goal = goal_of(condition)
        task.goals[#task.goals + 1], texts[#texts + 1], task.total = goal, goal.text, task.total + goal.total
    end
    task.title, task.things = table.concat(texts, ', '), { { row.RewardID, row.RewardNum } }
    task.icon, task.fish, task.is_gold = task.goals[1].icon, task.goals[1].fish, task.goals[1].is_gold
    described[id] = task
    return task
end

-- The player looks at a view, which may be what a task wants.
function Tasks.OnSeen(view)
    for id, task in pairs(Tasks.running) do
        local is_goal = not task.is_met and Tasks.Of(id).goals[1].view == view
        if is_goal then Player.Avatar():AvatarTaskTriggerComplete(view, 0) end
    end
end

function Tasks.Ask()
    Player.Avatar():GetAvatarTask()
    Player.Avatar():GetSceneTask()
end

-- What ran when the servers last named all that do.
local before = {}

function Tasks.BeginRunning()
    before, Tasks.running = Tasks.running, {}
end

function Tasks.KeepOffer(id)
    Tasks.offered[id] = Tasks.Of(id) and true
end

-- The player has accepted it. What the servers say of it may have come before.
function Tasks.Begin(id)
    Tasks.offered[id] = nil
    if Tasks.Of(id) then Tasks.running[id] = Tasks.running[id] or { is_met = false, progress = 0 } end
end

-- Answers whether its goals have been met just now.
function Tasks.Keep(record)
    if not Tasks.Of(record.TaskId) then return end
    local known, task = Tasks.running[record.TaskId] or before[record.TaskId], { is_met = record.State == CS.TaskState.End.Value, progress = 0 }
    for _, goal in ipairs(record.TaskGoalStates) do task.progress = task.progress + goal.Progress end
    Tasks.running[record.TaskId], Tasks.offered[record.TaskId] = task, nil
    return known and task.is_met and not known.is_met
end

-- Those to claim, and those to accept: until then they count nothing.
function Tasks.Waiting()
    return Lists.Count(Tasks.offered) + Lists.Count(Tasks.running, function(task) return task.is_met end)
end

-- The progress and the goal of the open task that has come furthest, of those that playing moves.
function Tasks.Nearest()
    local done, total, nearest
    for id, task in pairs(Tasks.running) do
        local row = Tasks.Of(id)
        local is_played = not task.is_met and not row.goals[1].talk and not row.goals[1].view
        local lead = is_played and (done and task.progress * total - done * row.total or 1) or -1
        if lead > 0 or lead == 0 and id < nearest then done, total, nearest = task.progress, row.total, id end
    end
    return done, total
end

return Tasks
