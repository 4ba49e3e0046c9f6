local Items, Window = require 'bag/Items', require 'part/Window'

local GearView = {}

local TABS = { 'Equipment', 'Skills', 'Life skills', 'Fashion' }
local PAGES = { 'Equipment', 'Skills', 'LifeSkills', 'Fashion' }

function GearView:OnInit()
    self.panel, self.pages = Window.New(self, 'Gear', { money = true }), {}
    self.tabs = self.panel:Tabs('Tabs', TABS, function() self:Refresh() end)
    for number, page in ipairs(PAGES) do
        self.pages[number] = require('bag/' .. page).New(self.panel:At((TABS[number]:gsub(' ', ''))), self)
    end
    Items.Watch(self, {
        'BhvEquipOn', 'BhvEquipOff', 'SyncAvatarAttrInfo', 'MyEquipedSkillChange', 'BhvLifeSkill', 'FashionDressAllInfo', 'FashionDressChangeInfo',
        'FashionDressRoleInfo',
    })
end

-- May come with a tab and the guid of the piece to work on.
function GearView:OnShow(tab, guid)
    self.root:SetAsLast()
    self.pages[1].guid = guid
    self.tabs:Choose(tab or 1)
end

function GearView:Refresh()
    self.pages[self.tabs.number]:Refresh()
end

return GearView
