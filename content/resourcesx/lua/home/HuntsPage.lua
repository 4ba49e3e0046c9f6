-- The scenes that have been published, to play.
local Home, Words = require 'home/Home', require 'part/Words'
local Config = require 'part/Config'

local HuntsPage = {}
HuntsPage.__index = HuntsPage

-- Where the number of pages is not told, after a full one another may follow.
local PAGE_SIZE = 5

local gate, Sort = CS.Gate.Instance, CS.ZqCustomSortType

-- Each choice of a filter is its label and its value.
local function choices(any, names)
    local all = { { any, 0 } }
    for value, name in ipairs(names) do all[#all + 1] = { name, value } end
    return all
end

local function fill(cell, scene)
    local level = CS.Config_Scene.GetData(scene.SceneId)
    cell:WritePlain('Name', (scene.IsOfficialScene and 'Official' or scene.OwnerNick) .. '  ·  ' .. (level and level.SceneName or ''))
    cell:WritePlain('Words', scene.Desc)
    cell:Write('Guardian', Home.Guardian(scene))
    cell:Write('Facts', ('%s  ·  %s points  ·  %s'):format(Home.MODES[scene.SceneMode] or '',
        Words.Number(scene.Score), Words.Several(scene.PlayerEnterCount, 'play')))
    cell:Button('Play', 'PLAY', function() Home.EnterScene(scene.SceneId, scene.OwnerGuid, false) end)
end

function HuntsPage.New(view, page)
    local self = setmetatable({ view = view, page = page, picked = { 1, 1, 1, 1 }, number = 1 }, HuntsPage)
    local places = { { 'All places', 0 } }
    for _, row in ipairs(Config.Rows(CS.Config_Scene, function(row) return row.SceneType == CS.ZqSceneType.CustomSceneFight end)) do
        places[#places + 1] = { row.SceneName, row.UID }
    end
    self.filters = {
        { { 'Newest first', Sort.DateDesc }, { 'Oldest first', Sort.Date }, { 'Most points', Sort.ScoreDesc }, { 'Fewest points', Sort.Score } },
        places, choices('All modes', Home.MODES), choices('All guardians', Home.QUALITIES),
    }
    self.list = page:List('List', fill, { empty = 'No such scene has been published.' })
    self.pager = page:Pager('Pager', function(number) self:Turn(number) end)
    return self
end

function HuntsPage:Turn(number)
    self.number = number
    self.view:Renew()
end

function HuntsPage:Fetch()
    local values = {}
    for index, filter in ipairs(self.filters) do values[index] = filter[self.picked[index]][2] end
    gate:GetPublishCustomSceneList(self.number - 1, table.unpack(values))
end

function HuntsPage:Show()
    local scenes, own = gate.CustomSceneData.PublishCustomSceneList, gate.CustomSceneData.SelfCustomData
    self.page:Cells('Filters/Filter', self.filters, function(button, filter, index)
        button:Button('', filter[self.picked[index]][1], function()
            self.picked[index] = self.picked[index] % #filter + 1
            self:Turn(1)
        end)
    end)
    self.list:Show(scenes, self.number > 1 and 'That was all.' or 'No such scene has been published.')
    local pages = gate.CustomSceneData.PublishPageCount
    self.pager:Show(self.number, pages > 0 and math.max(pages, self.number) or scenes.Count >= PAGE_SIZE)
    self.page:Write('Counts', ('A play costs %s gold. Today: %d / %d by players, %d / %d official.'):format(Words.Gold(Config.Constant('CustomEntryPrice')),
        own.SelfEnterCustomCount, own.SelfEnterCustomMax, own.SelfEnterOfficialCount, own.SelfEnterOfficialMax))
end

return HuntsPage
