local Config, Goods, Items = require 'part/Config', require 'part/Goods', require 'part/Items'
local Offer, Player, Popup = require 'task/Offer', require 'part/Player', require 'part/Popup'

local ElementsPage = {}
ElementsPage.__index = ElementsPage

local LIFE = 1

function ElementsPage.New(view, part)
    local page = setmetatable({ owned = {} }, ElementsPage)
    page.list = part:List('List', function(cell, row) page:Fill(cell, row) end)
    view:Hear('GetElementDetail', function(_, elements)
        page.owned = {}
        for _, element in ipairs(elements) do page.owned[element.Uid] = element:Clone() end
        page.list:Show(Config.Rows(CS.Config_Element))
    end)
    for _, event in ipairs { 'ElementUnlock', 'ElementUpdate', 'ElementWakeUp' } do
        view:Hear(event, function(_, element)
            local row = element and CS.Config_Element.GetData(element.Uid)
            if not row then return end
            page.owned[row.UID] = element:Clone()
            page.list:Refresh()
        end)
    end
    return page
end

function ElementsPage:Fill(cell, row)
    local avatar, element = Player.Avatar(), self.owned[row.UID]
    local level, is_awake = element and math.max(1, element.Level) or 1, element and element.Awaken
    local is_grown = level > #row.LevelExp
    local points = row.PointsALevel * level * (is_awake and 2 or 1)
    cell:Picture('Icon', row.ImagePath)
    Offer.Dim(cell, 'Icon', not element)
    cell:SetActive('Glow', is_awake)
    cell:Write('Name', element and ('%s · Lv %d'):format(row.Name, level) or row.Name)
    cell:Write('Bonus', ('+%d %s'):format(row.Attribute == LIFE and 10 * points or points, Items.Attributes[row.Attribute]))
    cell:SetActive('Progress', element)
    if element then cell:Progress('Progress', element.Exp, is_grown and 0 or row.LevelExp[level - 1], is_grown and 'Full grown' or nil) end
    cell:SetActive('Price', not is_awake)
    cell:SetActive('Buttons', not is_awake)
    cell:SetActive('Buttons/All', element and not is_grown)

    local function offer(note, item, price, label, call)
        cell:Write('Note', note)
        cell:Price('Price', item, price, Items.Owned(item))
        cell:Button('Buttons/Do', label, call)
    end

    if not element then
        local is_open = avatar.Level >= row.NeedLevel
        offer(is_open and 'It guards you in adventures.' or 'Opens at level ' .. row.NeedLevel .. '.', Goods.Gold, row.UnlockGold, 'UNLOCK',
            is_open and function() avatar:ElementUnlock(row.UID) end)
    elseif not is_grown then
        local owned = Items.Owned(row.Food)
        offer(('It grows on %s.\nYou have %d.'):format(Goods.Of(row.Food).title, owned), row.Food, 1, 'FEED',
            owned > 0 and function() avatar:ElementUpdate(row.UID, row.Food, false) end)
        cell:Button('Buttons/All', 'ALL', owned > 0 and function() avatar:ElementUpdate(row.UID, row.Food, true) end)
    elseif not is_awake then
        offer(('Awake it brings %s: twice as much.'):format(row.SkillName), Goods.Gems, row.WakeUpGems, 'WAKE UP', function()
            Popup.Buy({ verb = 'Wake up', thing = row.Name, price = row.WakeUpGems, currency = Goods.Gems }, function() avatar:ElementWakeUp(row.UID) end)
        end)
    else
        cell:Write('Note', ('Awake: %s doubles what it gives.'):format(row.SkillName))
    end
end

return ElementsPage
