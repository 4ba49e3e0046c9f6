local Activities, Events, Places = require 'task/Activities', require 'Events', require 'Places'
local Popup, Soon, Tasks, Views = require 'part/Popup', require 'Soon', require 'task/Tasks', require 'Views'

Views.Tasks, Views.Activities, Views.Ranks, Views.TaskButton = 300031, 301031, 302031, 303031

Places.Add { name = 'Tasks', icon = 'UI/Icon/tasks', side = 'Bottom', order = 30, view = Views.Tasks }
Places.Add { name = 'Events', icon = 'UI/Task/events', side = 'Right', order = 30, view = Views.Activities }
Places.Add { name = 'Ranks', icon = 'UI/Rank/cup', side = 'Left', order = 30, view = Views.Ranks }

-- All are named anew, one by one.
Events.Hear('TasksNamed', Tasks.BeginRunning)
Events.Hear('OffersNamed', function() Tasks.offered = {} end)

Events.Hear('AvataSyncTask', function(record)
    if Tasks.Keep(record) then Popup.News('<color=#5ce08a>Task done:</color> ' .. Tasks.Of(record.TaskId).title) end
end)

Events.Hear('AvatarTaskFetchReceivable', Tasks.KeepOffer)

Events.Hear('AvatarReceiveTask', function(id, ret)
    if not Popup.Refused(ret) then Tasks.Begin(id) end
end)

-- It is offered again, or the next one is, which counts also if nobody looks any more.
local function finish(id)
    Tasks.running[id] = nil
    Tasks.Ask()
end

Events.Hear('AvatarCompleteTask', function(id, ret)
    if Popup.Refused(ret) or not Tasks.Of(id) then return end
    Popup.Rewards(Tasks.Of(id).things)
    finish(id)
end)

Events.Hear('AvatarDiscardTask', function(id, ret)
    if not Popup.Refused(ret) then finish(id) end
end)

local count_anew = Soon(function() Places.SetNews('Tasks', Tasks.Waiting()) end)

for _, event in ipairs(Tasks.EVENTS) do Events.Hear(event, count_anew) end

-- The title that the last notice of an achievement has named: it needs no notice of its own.
local named_title

-- With the rows that an event names, as far as the table has them.
local function for_each(event, config, call)
    Events.Hear(event, function(ids)
        for _, id in ipairs(ids) do
            local row = config.GetData(id)
            if row then call(row) end
        end
    end)
end

for_each('AchievementFinished', CS.Config_Achievement, function(row)
    local title = CS.Config_Title.GetData(row.Title)
    named_title = row.Title
    Popup.News('<color=#ffe27a>Achievement:</color> ' .. row.Name .. (title and '  ·  <color=#ffe27a>new title:</color> ' .. title.Name or ''))
end)

for_each('TitleFinished', CS.Config_Title, function(row)
    if row.UID ~= named_title then Popup.News('<color=#ffe27a>New title:</color> ' .. row.Name) end
end)

for_each('TitleExpired', CS.Config_Title, function(row) Popup.News(('Your title %s has run out.'):format(row.Name)) end)

for event, tip in pairs { EquipTitleSucceed = 'Others now see this title on your card.', UnEquipTitleSucceed = 'You wear no title now.' } do
    Events.Hear(event, function() Popup.Tip(tip) end)
end

Events.Hear('ElementWakeUp', function(element, skill)
    local row = element and skill and CS.Config_Element.GetData(element.Uid)
    if row then Popup.Tip(row.SkillName .. ' is yours!') end
end)

Events.Hear('ActivityChange', Soon(function() Places.SetNews('Events', Activities.Waiting()) end))

-- What earns activity points, or opens a chest, without a change of scene.
for _, event in ipairs { 'WelfareSignIn', 'BhvNewItemShow' } do Events.Hear(event, Activities.Ask) end

return {
    OnLogin = Tasks.Ask,
    OnEnterScene = function(scene)
        Activities.is_in_trial, Activities.wanted_trial = Activities.wanted_trial == scene.UID, nil
        Activities.Ask()
        if scene.IsTable then Views.Open(Views.TaskButton) end
    end,
}
