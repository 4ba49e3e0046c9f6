-- The player's own scenes, and those that he may still buy.
local Home, Popup, Words = require 'home/Home', require 'part/Popup', require 'part/Words'
local Config = require 'part/Config'

local ScenesPage = {}
ScenesPage.__index = ScenesPage

local LETTERS = 60

local gate = CS.Gate.Instance
local own = gate.CustomSceneData.SelfCustomData

local function fill_own(buttons, scene, is_published)
    local id, me, is_complete = scene.SceneId, gate.PlayerEntityID, scene.FinalUnitId ~= 0
    buttons:Button('Build', 'BUILD', not is_published and function() Home.EnterScene(id, me, true) end)
    buttons:Button('Try', 'TRY', is_complete and function() Home.EnterScene(id, me, false) end)
    buttons:Button('Publish', is_published and 'WITHDRAW' or 'PUBLISH', function() gate:PublishCustomScene(id, not is_published) end)
    buttons:Button('Mode', 'MODE', function() gate:CustomSceneEditSceneDesc(id, scene.Desc, scene.SceneMode % #Home.MODES + 1) end)
    buttons:Button('Describe', 'DESCRIBE', function()
        Popup.Text({ title = 'Description', message = 'Players read this in the list of hunts.', text = scene.Desc, limit = LETTERS, may_be_empty = true },
            function(text) gate:CustomSceneEditSceneDesc(id, text, scene.SceneMode) end)
    end)
    buttons:Button('Reset', 'RESET', not is_published and function()
        Popup.Sure('Reset scene', 'All that you have placed in this scene will be taken away.', 'RESET', function() gate:CustomSceneResetScene(id, '', 1) end)
    end)
end

local function offer_of(level)
    local price = Config.Constant('CustomScenePrice')
    return { 'BUY', function() Popup.Buy({ thing = level.SceneName, price = price }, function() gate:CustomSceneBuyScene(level.UID) end) end, gold = price }
end

local function fill(cell, level)
    local scene, is_published = own.CustomScenes[level.UID], own.PublishSceneId == level.UID
    cell:Write('Name', level.SceneName)
    cell:Write('State', is_published and 'Published for ' .. Words.TimeLeft(own.PublishEndSecs - Words.Now()) or '')
    cell:WritePlain('Words', not scene and 'Fill it with fish, treasure and a guardian, and let others hunt there.'
        or scene.Desc ~= '' and scene.Desc or 'No description yet')
    cell:Write('Facts', scene and ('%s  ·  %s  ·  %s points  ·  space %d / %d'):format(
        Home.MODES[scene.SceneMode] or '', Home.Guardian(scene), Words.Number(scene.Score), scene.Space, Config.Constant('CustomSceneSpace')) or '')
    Home.Offer(cell:At('Offer'), not scene and offer_of(level) or nil)
    cell:SetActive('Own', scene)
    if scene then fill_own(cell:At('Own'), scene, is_published) end
end

function ScenesPage.New(_, page)
    return setmetatable({ page = page, list = page:List('List', fill) }, ScenesPage)
end

function ScenesPage:Show()
    self.list:Show(Config.Rows(CS.Config_Scene, function(row) return row.SceneType == CS.ZqSceneType.CustomSceneFight end))
    self.page:Write('Income', ('One scene can be published at a time. Plays so far: %s, which have brought you %s gold.'):format(
        Words.Number(own.PlayerEnterCount), Words.Gold(own.RealTotalIncome)))
end

return ScenesPage
