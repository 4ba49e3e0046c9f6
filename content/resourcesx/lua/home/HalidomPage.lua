-- The treasures of the own home. The one that is equipped adds charm, and its skills count.
local Home, Items, Shelf = require 'home/Home', require 'part/Items', require 'home/Shelf'
local Config = require 'part/Config'

local HalidomPage = {}
HalidomPage.__index = HalidomPage

local SKILLS = { 'faster plants', 'richer harvests', 'more charm' }

local gate = CS.Gate.Instance

local function owned(row)
    for _, halidom in pairs(Home.Own() and Home.Own().m_Warehouse.m_HalidomData or {}) do
        if halidom.m_FurnitureId == row.UID then return halidom end
    end
end

local function describe(row)
    local halidom = owned(row)
    if not halidom then return { note = 'Lv ' .. row.HomeLevel, about = ('It comes with a home of level %d.'):format(row.HomeLevel) } end
    local guid, level, crystal, skills = halidom.m_HalidomGuid, halidom.m_ImproveLevel, Config.Constant('HomeCrystal'), {}
    for _, skill in ipairs(halidom.m_SkillList) do skills[#skills + 1] = SKILLS[skill] end
    return {
        note = halidom.m_OnEquip and 'In use' or nil,
        about = ('Level %d. Equipped, it adds %d charm.\nSkills: %s.'):format(level, level * row.Prosperity,
            #skills > 0 and table.concat(skills, ', ') or 'none yet. Fusing adds one'),
        first = #skills < #SKILLS
            and { 'FUSE', function() gate:DoHalidomFuse(guid, crystal) end, things = { { crystal, Items.Owned(crystal) .. '/1' } } } or nil,
        second = level < Config.Constant('HalidomMostLevel')
            and { 'IMPROVE', function() gate:DoHalidomImprove(guid) end, gold = level * Config.Constant('HalidomPrice') } or nil,
        third = halidom.m_OnEquip and { 'TAKE OFF', function() gate:DoHalidomEquipOff(guid) end } or { 'EQUIP', function() gate:DoHalidomEquipOn(guid) end },
    }
end

function HalidomPage.New(_, page)
    return setmetatable({ shelf = Shelf.New(page, 361000, describe) }, HalidomPage)
end

function HalidomPage:Show()
    self.shelf:Show(Config.Rows(CS.Config_Furniture, function(row) return row.Kind == CS.FurnitureKind.Halidom end))
end

return HalidomPage
