local Actions, Events, Goods, Lists = require 'bag/Actions', require 'Events', require 'part/Goods', require 'Lists'
local Places, Popup, Presents = require 'Places', require 'part/Popup', require 'bag/Presents'
local Views, Words = require 'Views', require 'part/Words'

Views.Bag, Views.Gear, Views.Choose = 220031, 221031, 222031

Places.Add { name = 'Bag', icon = 'UI/Icon/bag', side = 'Bottom', order = 10, view = Views.Bag }
Places.Add { name = 'Gear', icon = 'UI/Equipment/gear', side = 'Bottom', order = 20, view = Views.Gear }

local ATTRIBUTES = { { 'Life', 'MaxHp' }, { 'Attack', 'MaxAttack' }, { 'Defence', 'PhyDefence' }, { 'Critical', 'PhyCritical' } }

-- What the rings of a target pay.
local PRIZES = { [CS.ZqCurrencyType.GambleGold.Value] = Goods.Gold, [CS.ZqCurrencyType.GambleGem.Value] = Goods.Gems }

Events.Hear('AvatarItemUsePrepare', Actions.OnPrepared)

Events.Hear('PresentItemTask', Presents.OnGiven)

Events.Hear('ShootArrowTask', function(_, _, currency, value)
    if PRIZES[currency] then Popup.Rewards({ { PRIZES[currency], value } }, 'On target!') end
end)

Events.Hear('SkillUpResult', function(changes)
    local lines = Lists.Map(changes, function(change)
        local row = CS.Config_UnitsSkillBasis.GetData(change.SkillidAfter)
        return ('%s is level %d now.'):format(row and row.SkillName or 'Your skill', change.CurSkillLv)
    end)
    if #lines > 0 then Popup.Tip(table.concat(lines, ' ')) end
end)

Events.Hear('BhvNewItemShow', function(gains)
    local things = {}
    for _, gain in ipairs(gains) do things[#things + 1] = { gain.Itemid, gain.Itemnum } end
    Popup.Rewards(things)
end)

Events.Hear('SyncAvatarAttrInfo', function(old_score, old, new_score, new)
    local changes = { ('Score %s → %s'):format(Words.Number(old_score), Words.Number(new_score)) }
    for _, attribute in ipairs(ATTRIBUTES) do
        local change = new[attribute[2]] - old[attribute[2]]
        if change ~= 0 then changes[#changes + 1] = ('<color=%s>%s %+d</color>'):format(change > 0 and '#5ce08a' or '#ff9a9a', attribute[1], change) end
    end
    Popup.Tip(table.concat(changes, '   '))
end)
