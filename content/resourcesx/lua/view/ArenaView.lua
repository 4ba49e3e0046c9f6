local Fight, Goods, Items, Player = require 'battle/Fight', require 'part/Goods', require 'part/Items', require 'part/Player'
local Popup, Window, Words = require 'part/Popup', require 'part/Window', require 'part/Words'

local ArenaView = {}

local SCENES = { Arena = 281001, Dome = 282001 }
local SLOTS, SNAPJAW = 3, 281027

local function ask(kind)
    if kind == 'Arena' then Player.Avatar():OnArenaMatch() else CS.Gate.Instance:OnDomeMatch() end
end

local function cancel(kind)
    if kind == 'Arena' then Player.Avatar():OnCancelArenaMatch() else CS.Gate.Instance:OnCancelDomeMatch() end
end

local function show_facts(page, facts)
    local names, values = {}, {}
    for number, fact in ipairs(facts) do names[number], values[number] = fact[1], fact[2] end
    page:Write('Facts/Names', table.concat(names, '\n'))
    page:Write('Facts/Values', table.concat(values, '\n'))
end

local function fill_task(cell, task)
    cell:Write('Name', CS.Config_DropUnit.GetData(task.TaskId).Name)
    cell:Items('Items', Fight.Award(task.TaskId))
    cell:Button('Take', task.HaveGetAward and 'COLLECTED' or task.IsCompleted and 'COLLECT' or 'NOT YET',
        task.IsCompleted and not task.HaveGetAward and function() Player.Avatar():OnGetArenaDailyTaskAward(task.TaskSlotId) end or nil)
end

local function wear(rune)
    for slot = 1, SLOTS do
        if not Player.Avatar().ArenaData.ActiveRunes:ContainsKey(slot) then return Player.Avatar():OnEquipArenaRune(slot, rune) end
    end
    Popup.Tip('All three places are taken. Take a rune off first.')
end

local function fill_rune(cell, rune)
    local thing = Goods.Of(rune.id)
    cell:Item('Item', rune.id, rune.count)
    cell:Write('Name', thing.title)
    cell:Write('About', thing.about)
    cell:Button('Wear', 'WEAR', function() wear(rune.id) end)
    cell:Button('Sell', 'SELL', function()
        local question = ('Sell one %s for %s gold?'):format(thing.name, Words.Gold(CS.Config_Props.GetData(rune.id).SalePrice))
        Popup.Sure('Sell', question, 'SELL', function() Player.Avatar():OnSellArenaRune(rune.id, false) end)
    end)
end

function ArenaView:OnInit()
    local panel = Window.New(self, 'Arena', { money = true })
    self.panel, self.figures = panel, {}
    for kind, id in pairs(SCENES) do
        local row = CS.Config_Scene.GetData(id)
        panel:Write(kind .. '/Name', row.SceneName)
        panel:Write(kind .. '/About', row.SceneDes)
        self.figures[kind] = panel:Showcase(kind .. '/Figure')
    end
    self.tabs = panel:Tabs('Tabs', { 'Arena', 'Dome', 'Runes', 'Tasks' }, function() self:ShowPage() end)
    self.runes = panel:List('Runes/List', fill_rune, { empty = 'The best two of a match in the arena win a rune.' })
    self.tasks = panel:List('Tasks/List', fill_task)
    for _, event in ipairs { 'CPersonalArenaData', 'ActiveRunesSync', 'ArenaRuneItemsSync', 'SellArenaRuneResp', 'ArenaDailyTaskSync' } do
        self:Hear(event, self.Refresh)
    end
    for event, kind in pairs { BhvArenaMatchResult = 'Arena', DomeMatch = 'Dome', BhvArenaMatchCancelResult = false, DomeCancelMatch = false } do
        self:Hear(event, function() self:SetSearch(kind) end)
    end
    for _, event in ipairs { 'BhvArenaMatchSuccess', 'StartDomeNotice' } do self:Hear(event, function() self.asked = nil end) end
end

function ArenaView:OnShow()
    self:SetSearch(false)
    self:ShowPage()
end

function ArenaView:Fetch()
    -- The reply with the counts raises no event.
    self:Request(function() Player.Avatar():OnGetPersonalArenaData() end, function()
        if self.is_shown then self:Refresh() end
    end)
end

-- Whoever closes it does not want to be called any more, also if the servers have not answered yet.
function ArenaView:OnHide()
    if self.asked and Player.Avatar() then cancel(self.asked) end
end

function ArenaView:ShowPage()
    if self.tabs.name == 'Arena' then self.figures.Arena:Captain() elseif self.tabs.name == 'Dome' then self.figures.Dome:Fish(SNAPJAW) end
    self:Refresh()
end

function ArenaView:SetSearch(search)
    self.asked = search
    for kind in pairs(SCENES) do
        self.panel:Write(kind .. '/Status', search == kind and 'Looking for other captains…' or '')
        self.panel:Button(kind .. '/Go', search == kind and 'CANCEL' or 'FIND A MATCH',
            search == kind and function() cancel(kind) end or not search and function()
                self.asked = kind
                ask(kind)
            end or nil)
    end
end

function ArenaView:Refresh()
    local data = Player.Avatar().ArenaData
    show_facts(self.panel:At('Arena'), {
        { 'Honour', Words.Number(data.HonourPoint) }, { 'Matches', data.TotalFightCount }, { 'Wins', data.TotalWinCount },
        { 'Among the best three', data.TotalTop3Count }, { 'Kills', data.TotalKillCount },
        { 'Kills per match', data.TotalFightCount > 0 and ('%.1f  ·  best %d'):format(data.AvgKillCount, data.MostKillCount) or 'none yet' },
    })
    show_facts(self.panel:At('Dome'), {
        { 'Captains, side by side', 'up to 4' }, { 'A kill', Fight.KILL_POINTS .. ' points' },
        { 'A second on your feet', Fight.SECOND_POINTS .. ' points' }, { 'Prize', 'none but the score' },
    })
    self:ShowRunes(data)
    local tasks = {}
    for _, task in pairs(data.DailyTasks) do
        if CS.Config_DropUnit.HasData(task.TaskId) then tasks[#tasks + 1] = task end
    end
    self.tasks:Show(tasks)
    self.tabs:Mark('Tasks', Fight.TasksWaiting())
end

function ArenaView:ShowRunes(data)
    local runes, total = {}, {}
    for id, count in pairs(data.RuneBag) do
        if CS.Config_Props.HasData(id) then runes[#runes + 1] = { id = id, count = count } end
    end
    self.runes:Show(runes)
    for slot = 1, SLOTS do
        local part, rune = self.panel:At('Runes/Worn/Slot' .. slot), data.ActiveRunes:ContainsKey(slot) and data.ActiveRunes[slot] or nil
        part:Item('Item', rune)
        part:SetActive('Off', rune)
        part:Button('Off', 'TAKE OFF', function() Player.Avatar():OnEquipArenaRune(slot, 0) end)
    end
    for _, entry in ipairs(data.TotalRuneEntrys) do
        total[#total + 1] = ('<color=#5ce08a>+%d</color> %s'):format(entry.AttrValue, (Items.Attributes[entry.AttrId] or ''):lower())
    end
    self.panel:Write('Runes/Worn/Total', #total > 0 and table.concat(total, '\n') or 'Runes that you wear make you stronger in arena and dome.')
end

return ArenaView
