-- ui/chat/composer: a line with its emoji and links.
local Markup, Player, Popup = require 'chat/Markup', require 'part/Player', require 'part/Popup'

local Composer = {}
Composer.__index = Composer

local MOST_LINKS = 3

-- send(text, links) is called with what was written. Options: without_links; idle, called for Enter in the empty field.
function Composer.New(part, send, options)
    local self = setmetatable({ part = part, send = send, options = options or {}, links = {} }, Composer)
    self.field = part:Find('Row/Field', CS.InputField)
    self.field.Submitted:Add(function() self:Send(self.options.idle) end)
    part:OnClick('Row/Send', function() self:Send() end)
    part:OnClick('Row/Emoji', function() self:OpenDrawer('Emojis') end)
    part:OnClick('Row/Link', function() self:OfferLinks() end)
    part:SetActive('Row/Link', not self.options.without_links)
    for number = 1, CS.EmojiText.EmojiIndex.Count do
        local button, token = part:Copy('Emojis/Emoji', 'Emoji' .. number), '[' .. number .. ']'
        button:Find('Face', CS.EmojiText).Content = token
        button:OnClick('', function() self:Append(token) end)
    end
    self.items = part:List('Links/Items', function(cell, link)
        cell:Item('', link.id, link.count)
        cell:OnClick('', function() self:AddLink(link) end)
    end, { empty = 'Your bag is empty.' })
    return self
end

-- Leads the keyboard here, behind what is written.
function Composer:Select()
    self:OpenDrawer(nil)
    Pointer:Select(nil)
    self.field:Select()
end

function Composer:Clear()
    self.field.Content, self.links = '', {}
    self:OpenDrawer(nil)
end

-- The one that is open closes.
function Composer:OpenDrawer(name)
    self.drawer = self.drawer ~= name and name or nil
    self.part:SetActive('Emojis', self.drawer == 'Emojis')
    self.part:SetActive('Links', self.drawer == 'Links')
end

function Composer:OfferLinks()
    local avatar, links = Player.Avatar(), {}
    local bag, team = avatar.SelfbagInfo, avatar.SelfTeamInfo
    for _, items in ipairs { bag:GetEquipList(), bag.ItemList } do
        for _, item in ipairs(items) do
            local link = { kind = 'item', owner = avatar.Guid, guid = item.ItemGuid, id = item.ItemId, count = item.ItemCount }
            if link.id ~= 0 then links[#links + 1] = link end
        end
    end
    self:OpenDrawer('Links')
    self.items:Show(links)
    self.part:Button('Links/Team', 'MY TEAM', team and function() self:AddLink { kind = 'team', guid = team.m_Guid } end)
end

function Composer:Append(text)
    local longer = self.field.Content .. text
    local fits = utf8.len(longer) <= self.field.Limit
    if fits then self.field.Content = longer else Popup.Tip('The line is full.') end
    self:Select()
    return fits
end

function Composer:AddLink(link)
    self.links = self:LinksInText()
    if #self.links == MOST_LINKS then return Popup.Tip('A line holds three links at most.') end
    if self:Append(Markup.Label(link)) then self.links[#self.links + 1] = link end
end

-- A link goes with its label when that is deleted.
function Composer:LinksInText()
    local text, left, at = self.field.Content, {}, 1
    for _, link in ipairs(self.links) do
        local _, to = text:find(Markup.Label(link), at, true)
        if to then left[#left + 1], at = link, to + 1 end
    end
    return left
end

function Composer:Send(idle)
    local text, records = self.field.Content, {}
    for index, link in ipairs(self:LinksInText()) do records[index] = Markup.Record(link, index) end
    self:Clear()
    self:Select()
    if text:find('%S') then self.send(text, records) elseif idle then idle() end
end

return Composer
