-- The page of the recipes.
local Config, Items, Player = require 'part/Config', require 'part/Items', require 'part/Player'
local Goods, Popup, Words = require 'part/Goods', require 'part/Popup', require 'part/Words'

local Workshop = {}
Workshop.__index = Workshop

local function needs_of(recipe)
    local needs = recipe.CurItemId > 0 and { { recipe.CurItemId, 1 } } or {}
    for _, part in ipairs(recipe.ComposeSrcList.ComposeSrcInfo) do needs[#needs + 1] = { part.ItemId, part.Count } end
    return needs
end

local function fill(cell, recipe)
    local made, shown, names, most = Goods.Of(recipe.NextItemId), {}, {}, math.maxinteger
    for number, need in ipairs(needs_of(recipe)) do
        local owned = Items.Owned(need[1])
        most = math.min(most, owned // need[2])
        shown[number] = { need[1], ('<color=%s>%s</color>/%d'):format(owned < need[2] and '#ff8080' or '#5ce08a', Words.Short(owned), need[2]) }
        names[number] = need[2] .. ' × ' .. Goods.Of(need[1]).name
    end
    local takes = 'Each takes ' .. table.concat(names, ', ') .. '.'
    cell:Item('Item', recipe.NextItemId)
    cell:Write('Name', made.title)
    cell:Write('About', made.about)
    cell:Items('Needs', shown)
    cell:Button('Make', 'MAKE', most > 0 and function()
        Popup.Amount({ title = 'Make', item = recipe.NextItemId, most = most, message = takes, button = 'MAKE' }, function(count)
            Player.Avatar():DoItemCompound(recipe.UID, count)
        end)
    end)
    cell:Button('All', 'MAKE ALL', most > 1 and function()
        Popup.Sure('Make', ('Make %d × %s? %s'):format(most, made.title, takes), 'MAKE', function() Player.Avatar():DoItemCompound(recipe.UID, true) end)
    end)
end

function Workshop.New(page)
    return setmetatable({ list = page:List('Recipes', fill, { empty = 'Recipes will be listed here.' }) }, Workshop)
end

function Workshop:Refresh()
    self.list:Show(Config.Rows(CS.Config_EquipmentCompose))
end

return Workshop
