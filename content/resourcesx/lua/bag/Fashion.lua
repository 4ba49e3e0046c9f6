-- The page of the dresses. Each has the id of the item that activates it; that item's event names the part and the days.
local Items, Player, Views = require 'part/Items', require 'part/Player', require 'Views'
local Goods, Popup, Words = require 'part/Goods', require 'part/Popup', require 'part/Words'

local Fashion = {}
Fashion.__index = Fashion

local PARTS = { 'Head', 'Body', 'Wings', 'Mount', 'Weapon' }

local function all_dresses()
    local dresses = {}
    for _, row in pairs(CS.Config_Props.Datas) do
        local part, days = Items.Dress(row)
        if part then dresses[#dresses + 1] = { id = row.UID, part = part, days = days } end
    end
    return dresses
end

local function activate(dress, title, question)
    Popup.Sure(title, question:format(Goods.Of(dress.id).title, dress.days), title:upper(), function() Player.Avatar():DoFashionDressActive(dress.id) end)
end

local function fill(cell, dress)
    local avatar, in_bag = Player.Avatar(), Items.Owned(dress.id)
    local owned = avatar.FashionDressData:GetDress(dress.part, dress.id)
    local state = owned and Words.TimeLeft(owned.SecondsLeft) .. ' left'
        or (in_bag > 0 and 'In your bag, for ' or 'In the store, for ') .. dress.days .. ' days'
    cell:Item('Item', dress.id, in_bag)
    cell:Write('Name', Goods.Of(dress.id).title)
    cell:Write('About', PARTS[dress.part] .. ' · ' .. (dress.is_worn and '<color=#5ce08a>Worn</color> · ' or '') .. state)
    cell:SetActive('Renew', owned and in_bag > 0)
    cell:Button('Renew', 'RENEW', function() activate(dress, 'Renew', 'Use up another %s for %d more days?') end)
    if dress.is_worn then
        cell:Button('Go', 'TAKE OFF', function() avatar:DoFashionDressOff(dress.id) end)
    elseif owned then
        cell:Button('Go', 'WEAR', function() avatar:DoFashionDressOn(dress.id) end)
    elseif in_bag > 0 then
        cell:Button('Go', 'ACTIVATE', function() activate(dress, 'Activate', 'Activate %s? Its %d days begin now.') end)
    else
        cell:Button('Go', 'STORE', function() Views.Open(Views.Shop, 'Store', 'Fashion') end)
    end
end

function Fashion.New(view, page)
    local fashion = setmetatable({ page = page, dresses = all_dresses(), figure = page:Showcase('Stage/Figure') }, Fashion)
    fashion.list = page:List('Dresses', fill, { empty = 'Clothes will be listed here.', choose = function() fashion:Dress() end })
    -- What he has just put on or taken off is to be seen as it is.
    view:Hear('FashionDressRoleInfo', function() fashion.list:Choose() end)
    return fashion
end

function Fashion:Show(dress_id)
    self.outfit = nil
    self.list:Show(self.dresses)
    self.list:Choose()
    for number, dress in ipairs(self.dresses) do
        if dress.id == dress_id then self.list:Choose(number) end
    end
    self:Refresh()
end

function Fashion:Refresh()
    local worn = {}
    for _, id in pairs(Player.Avatar().FashionDressData.CurOnDressDict) do worn[id] = true end
    for _, dress in ipairs(self.dresses) do dress.is_worn = worn[dress.id] end
    self.list:Show(self.dresses)
    self:Dress()
end

-- The figure wears what the player does, and the chosen dress on top.
function Fashion:Dress()
    local outfit, tried = { 0, 0, 0, 0, 0 }, self.list.chosen
    for part, id in pairs(Player.Avatar().FashionDressData.CurOnDressDict) do outfit[part] = id end
    local is_trying = tried and outfit[tried.part] ~= tried.id
    if is_trying then outfit[tried.part] = tried.id end
    self.page:Write('Stage/Note', is_trying and 'Trying on: ' .. Goods.Of(tried.id).title or 'Choose something to try it on.')
    if self.outfit == table.concat(outfit, ' ') then return end
    self.outfit = table.concat(outfit, ' ')
    self.figure:Captain(outfit)
end

return Fashion
