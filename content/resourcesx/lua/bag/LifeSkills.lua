-- The page of the life skills.
local Items, Goods, Player = require 'part/Items', require 'part/Goods', require 'part/Player'

local LifeSkills = {}
LifeSkills.__index = LifeSkills

-- By their type.
local CRAFTS = {
    { name = 'Angling', icon = 'UI/Skill/angling', about = 'Every fish that you catch is practice.' },
    { name = 'Crafting', icon = 'UI/Skill/crafting', about = 'Making things and taking them apart is practice.' },
    { name = 'Smithing', icon = 'UI/Skill/smithing', about = 'Strengthening and refining equipment is practice.' },
}

local function fill(cell, skill)
    local craft, step = CRAFTS[skill.type], CS.Config_Exp.GetData(skill.level)
    local needed = step and step.LifeSkillLevelUpNeedExp or 0
    cell:Picture('Icon', craft.icon)
    cell:Write('Name', craft.name .. '   <color=#ffe27a>Level ' .. skill.level .. '</color>')
    cell:Write('About', craft.about)
    cell:Progress('Practice', skill.exp, needed, needed == 0 and 'Mastered' or nil)
    cell:SetActive('Gold', needed > 0 and step.LifeSkillLevelUpNeedGold > 0)
    if needed == 0 then return cell:Button('Raise', 'AT ITS BEST') end
    cell:Price('Gold', Goods.Gold, step.LifeSkillLevelUpNeedGold, Items.Owned(Goods.Gold))
    if skill.exp < needed then return cell:Button('Raise', 'PRACTISE FIRST') end
    cell:Button('Raise', 'RAISE', function() Player.Avatar():DoLifeSkillLevelUp(skill.type) end)
end

function LifeSkills.New(_, page)
    return setmetatable({ list = page:List('List', fill, { empty = 'What you practise will be listed here.' }) }, LifeSkills)
end

function LifeSkills:Refresh()
    local skills = {}
    for type, skill in pairs(Player.Avatar().LifeSkill.LifeSkillDict) do
        if CRAFTS[type] then skills[#skills + 1] = { type = type, level = skill.Level, exp = skill.Exp } end
    end
    table.sort(skills, function(a, b) return a.type < b.type end)
    self.list:Show(skills)
end

LifeSkills.Show = LifeSkills.Refresh

return LifeSkills
