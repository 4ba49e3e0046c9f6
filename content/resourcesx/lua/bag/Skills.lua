-- The page of the skills. Each level of one is a row of its own.
local Items, Goods, Player, Popup = require 'part/Items', require 'part/Goods', require 'part/Player', require 'part/Popup'

local Skills = {}
Skills.__index = Skills

local Button = CS.ZqSkillBtnType

-- The buttons among which blows can be moved, and the one after each.
local FREE = {
    [Button.BtnA.Value] = { name = 'KEY 1', next = Button.BtnB.Value },
    [Button.BtnB.Value] = { name = 'KEY 2', next = Button.BtnC.Value },
    [Button.BtnC.Value] = { name = 'KEY 3', next = Button.BtnA.Value },
}

local function effect(row, next_row)
    if row.SkillDamage == 0 then return 'For the fishing tables' end
    local function both(form, field, unit)
        return form:format(row[field] / unit) .. (next_row and ' → <color=#5ce08a>' .. form:format(next_row[field] / unit) .. '</color>' or '')
    end
    return ('Damage %s   ·   Ready again after %s'):format(both('%.0f', 'SkillDamage', 1), both('%.1f s', 'SkillCd', 1000))
end

local function fill(cell, skill)
    local row, free = skill.row, FREE[skill.button]
    local about, next_row, cost = CS.Config_UnitsSkill.GetData(row.SkillId), CS.Config_UnitsSkillBasis.GetData(row.NextSkillUid), row.UpgradeCost
    cell:Picture('Icon', about.SkillIcon)
    cell:Write('Name', row.SkillName .. (free and '   <color=#ffe27a>Level ' .. row.SkillLv .. '</color>' or ''))
    cell:Write('About', about.SkillDes)
    cell:Write('Effect', effect(row, next_row))
    cell:SetActive('Move', free)
    cell:SetActive('Raise', free or next_row)
    cell:SetActive('Gold', next_row)
    cell:SetActive('Scrolls', next_row and cost.UpGradeCostItemNum > 0)
    if free then cell:Button('Move', free.name, function() Player.Avatar():SwapSkill(row.UID, free.next) end) end
    if not next_row then return cell:Button('Raise', 'AT ITS BEST') end
    cell:Price('Gold', Goods.Gold, cost.UpgradeCostGold, Items.Owned(Goods.Gold))
    cell:Find('Gold'):SetAnchPos(-270, cost.UpGradeCostItemNum > 0 and 24 or 0)
    cell:Price('Scrolls', cost.UpgradeCostItem, cost.UpGradeCostItemNum, Items.Owned(cost.UpgradeCostItem))
    if Player.Avatar().Level < next_row.StudyLv then return cell:Button('Raise', 'FROM LEVEL ' .. next_row.StudyLv) end
    cell:Button('Raise', 'RAISE', function() Player.Avatar():DoSkillOnceLevelUp(row.UID) end)
end

function Skills.New(_, page)
    page:Button('All', 'RAISE ALL', function()
        Popup.Sure('Raise all', 'Raise your skills as far as your gold and scrolls go?', 'RAISE', function() Player.Avatar():DoSkillAutoLevelUp() end)
    end)
    return setmetatable({ list = page:List('List', fill, { empty = 'The skills that you learn will be listed here.' }) }, Skills)
end

function Skills:Refresh()
    local skills = {}
    for id, skill in pairs(Player.Avatar().BasisSkill.Skills) do
        local row = CS.Config_UnitsSkillBasis.GetData(id)
        if row and skill.SkillBtnType ~= Button.BtnAtk.Value then
            skills[#skills + 1] = { row = row, button = skill.SkillBtnType, order = skill.SkillIndex + (FREE[skill.SkillBtnType] and 0 or 1000) }
        end
    end
    table.sort(skills, function(a, b) return a.order < b.order end)
    self.list:Show(skills)
end

Skills.Show = Skills.Refresh

return Skills
