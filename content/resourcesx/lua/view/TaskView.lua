local ElementsPage, Offer, Popup, Tasks = require 'task/ElementsPage', require 'task/Offer', require 'part/Popup', require 'task/Tasks'
local Config, Player, Views, Window, Words = require 'part/Config', require 'part/Player', require 'Views', require 'part/Window', require 'part/Words'

local TaskView = {}

local MEDAL = 'UI/Task/medal'

-- A list of records by their ids; those of the event are only lent.
local function by_id(records)
    local kept = {}
    for _, record in ipairs(records) do kept[record.Uid] = record:Clone() end
    return kept
end

function TaskView:OnInit()
    self.panel = Window.New(self, 'Tasks', { money = true })
    self.tabs = self.panel:Tabs('Tabs', { 'Tasks', 'Achievements', 'Titles', 'Elements' }, function() self:Renew() end)
    self.tasks = self.panel:List('Tasks/List', Offer.Fill, { empty = 'You have done all there is to do. Well fished!' })
    self.achievements = self.panel:List('Achievements/List', Offer.Fill)
    self.titles = self.panel:List('Titles/List', Offer.Fill)
    self.elements = ElementsPage.New(self, self.panel:At('Elements'))
    self:HearTogether(Tasks.EVENTS, self.ShowTasks)
    for _, event in ipairs { 'AchievementFinished', 'TitleFinished', 'TitleExpired', 'TitleIdSync' } do self:Hear(event, self.Renew) end
    self:Hear('GetAchievementList', self.ShowAchievements)
    self:Hear('GetTitleList', self.ShowTitles)
end

function TaskView:OnShow()
    self:ShowTasks()
end

function TaskView:Fetch()
    local avatar, tab = Player.Avatar(), self.tabs.name
    if tab == 'Tasks' then Tasks.Ask() end
    if tab == 'Achievements' then avatar:GetFinishedAchievementList() end
    if tab == 'Titles' then avatar:GetFinishedTitleList(0) end
    if tab == 'Elements' then avatar:GetElementDetail() end
end

local function read(task, talk)
    local lines = {}
    for _, line in ipairs(CS.Config_NpcTalk.GetData(talk).TalkInfo.NpcTalkInfo) do lines[#lines + 1] = line.TalkDetails end
    Views.Open(Views.Prompt, 'Harbour master', table.concat(lines, ' '), 'AYE', nil, function() Player.Avatar():AvatarCompleteTalk(task.id, talk) end)
end

local function running_offer(task, state)
    local avatar = Player.Avatar()
    local offer = {
        title = task.title, icon = task.icon, fish = task.fish, things = task.things,
        done = state.progress, total = task.total, is_gold = task.is_gold,
    }
    if state.is_met then
        offer.claim = function() avatar:AvatarCompleteTask(task.id) end
        return offer
    end
    offer.other_label, offer.other = 'Give up', function()
        Popup.Sure('Give up', 'You can take this task again, but its progress will be lost.', 'GIVE UP', function() avatar:AvatarDiscardTask(task.id) end)
    end
    offer.label = 'CLAIM'
    for _, goal in ipairs(task.goals) do
        if goal.talk then
            offer.label, offer.press = 'READ', function() read(task, goal.talk) end
        elseif goal.view then
            offer.label, offer.press = 'GO', function() Views.Open(goal.view) end
        end
    end
    return offer
end

-- In the table's order, so that the next task of a chain takes the place of the last.
function TaskView:ShowTasks()
    local offers = {}
    for _, row in ipairs(Config.Rows(CS.Config_GrowMission)) do
        local id = row.UID
        if Tasks.running[id] then
            offers[#offers + 1] = running_offer(Tasks.Of(id), Tasks.running[id])
        elseif Tasks.offered[id] then
            local task = Tasks.Of(id)
            offers[#offers + 1] = {
                title = task.title, icon = task.icon, fish = task.fish, things = task.things, note = 'New: it counts once you have accepted it.',
                label = 'ACCEPT', press = function() Player.Avatar():AvatarReceiveTask(id) end,
            }
        end
    end
    self.tasks:Show(offers)
    self.tabs:Mark('Tasks', Tasks.Waiting())
end

function TaskView:ShowAchievements(records)
    local finished, offers = by_id(records), {}
    for number, row in ipairs(Config.Rows(CS.Config_Achievement)) do
        local record, title = finished[row.UID], CS.Config_Title.GetData(row.Title)
        local note = row.Des .. (title and ('  ·  title <color=#ffe27a>%s</color>'):format(title.Name) or '')
        offers[number] = {
            title = row.Name, icon = MEDAL, is_dim = not record, is_done = record, note = record and note .. '  ·  ' .. Words.Ago(record.FinishTime) or note,
        }
    end
    self.achievements:Show(offers)
end

function TaskView:ShowTitles(records)
    local avatar, owned, offers = Player.Avatar(), by_id(records), {}
    for number, row in ipairs(Config.Rows(CS.Config_Title)) do
        local record, is_worn = owned[row.UID], avatar.TitleId == row.UID
        local lasts = record and record.ExpiryTime > 0 and '  ·  ' .. Words.TimeLeft(record.ExpiryTime - Words.Now()) .. ' left' or ''
        offers[number] = {
            title = is_worn and ('<color=#ffe27a>%s</color>  ·  worn'):format(row.Name) or row.Name, note = row.Des .. lasts,
            icon = 'UI/Icon/Item/crown', is_dim = not record, label = is_worn and 'TAKE OFF' or 'WEAR',
            press = record and function()
                if is_worn then avatar:UnEquipTitle() else avatar:EquipTitle(row.UID) end
            end,
        }
    end
    self.titles:Show(offers)
end

return TaskView
