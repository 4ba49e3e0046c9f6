local Items, Window = require 'bag/Items', require 'part/Window'

local GearView = {}

local TABS = { 'Equipment', 'Skills', 'Life skills', 'Fashion' }
local PAGES = { 'Equipment', 'Skills', 'LifeSkills', 'Fashion' }

function GearView:OnInit()
    self.panel, self.pages = Window.New(self, 'Gear', { money = true }), {}
    self.tabs = self.panel:Tabs('Tabs', TABS, function() self:Turn() end)
    for number, page in ipairs(PAGES) do
        self.pages[number] = require('bag/' .. page).New(self.panel:At((TABS[number]:gsub(' ', ''))), self)
    end
    Items.Watch(self, {
        'BhvEquipOn', 'BhvEquipOff', 'SyncAvatarAttrInfo', 'MyEquipedSkillChange', 'BhvLifeSkill', 'FashionDressAllInfo', 'FashionDressChangeInfo',
        'FashionDressRoleInfo',
    })
end

-- May come with a tab and with what to choose there: the guid of a piece, the id of a dress.
function GearView:OnShow(tab, chosen)
    self.tabs:Show(tab or 1)
    self:Turn(chosen)
end

function GearView:Turn(chosen)
    local page = self.pages[self.tabs.number]
    if page.Enter then page:Enter(chosen) end
    page:Refresh()
end

function GearView:Refresh()
    self.pages[self.tabs.number]:Refresh()
end

return GearView
