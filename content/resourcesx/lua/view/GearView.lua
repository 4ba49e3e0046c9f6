local Items, Window = require 'part/Items', require 'part/Window'

local GearView = {}

function GearView:OnInit()
    self.panel = Window.New(self, 'Gear', { money = true })
    self.tabs = Window.Pages(self, {
        { 'Equipment', 'bag/Equipment' }, { 'Skills', 'bag/Skills' }, { 'Life skills', 'bag/LifeSkills' }, { 'Fashion', 'bag/Fashion' },
    })
    Items.Watch(self, {
        'BhvEquipOn', 'BhvEquipOff', 'SyncAvatarAttrInfo', 'MyEquipedSkillChange', 'BhvLifeSkill', 'FashionDressAllInfo', 'FashionDressChangeInfo',
        'FashionDressRoleInfo',
    })
end

-- May come with a tab and with what to choose there: the guid of a piece, the id of a dress.
function GearView:OnShow(tab, chosen)
    self.tabs:Choose(tab or 1, chosen)
end

function GearView:Refresh()
    self.page:Refresh()
end

return GearView
