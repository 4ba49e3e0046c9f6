-- Another player's home, from outside.
local Goods, Home, Items = require 'part/Goods', require 'home/Home', require 'part/Items'
local Popup, Window, Words = require 'part/Popup', require 'part/Window', require 'part/Words'
local Config = require 'part/Config'

local DoorView = {}

local MOST_LABELS = 2

local gate = CS.Gate.Instance

local function given_by_me(home)
    local presents, sum = home.m_PresentData[gate.PlayerEntityID], 0
    for _, count in pairs(presents and presents.m_PresentDict or {}) do sum = sum + count end
    return sum
end

local function is_followed(guid)
    for _, role in ipairs(gate.m_SelfHome and gate.m_SelfHome.m_AttentList or {}) do
        if role.m_RoleGuid == guid then return true end
    end
    return false
end

local function book_of(home)
    local lines = {}
    for _, label in ipairs(home.m_HomeLabels) do
        if #lines < MOST_LABELS then lines[#lines + 1] = ('%s: “%s”'):format(Words.Plain(label.VisitorNick, 16), Words.Plain(label.Content)) end
    end
    lines[#lines + 1] = ('Recent visitors: %d  ·  flowers from you: %s'):format(home.m_VisitedList.Count, Words.Number(given_by_me(home)))
    return table.concat(lines, '\n')
end

function DoorView:OnInit()
    self.panel = Window.New(self, 'At the door')
    self:Hear('GetHomeBaseInfo', function(_, guid)
        -- After a refusal the home that was asked for before is still there.
        if guid ~= self.guid or self:Home() then return self:Refresh() end
        self:Close()
        Popup.Tip('Nobody answers at this door.')
    end)
    self:Hear('HomeAddAttent', self.Refresh)
end

function DoorView:OnShow(guid)
    self.guid = guid or self.guid
    self:Refresh()
end

function DoorView:Fetch()
    Home.AskForOwn()
    gate:GetHomeBaseInfo(self.guid)
end

function DoorView:Home()
    return gate.m_VisitHome and gate.m_VisitHome.m_OwnerGuid == self.guid and gate.m_VisitHome or nil
end

function DoorView:Give()
    local flower = Config.Rows(CS.Config_Props, function(row) return row.ItemSmall == CS.ZqMaterialSubType.Flower end)[1].UID
    if Items.Owned(flower) == 0 then return Popup.Tip(('Grow a %s in a planter at your home, and bring it here.'):format(Goods.Of(flower).name)) end
    Popup.Amount({ title = 'Present', item = flower, most = Items.Owned(flower), button = 'GIVE' }, function(count)
        gate:DoHomePresent(self.guid, flower, count)
    end)
end

function DoorView:Refresh()
    local panel, home, guid = self.panel, self:Home(), self.guid
    local is_there, follows = home and home.m_IsAvailable, is_followed(guid)
    panel:WritePlain('Name', home and home.m_OwnerName or '')
    panel:WritePlain('Address', is_there and (home.m_LocationAddress ~= '' and home.m_LocationAddress or Home.Where(home)) or '')
    panel:WritePlain('Description', is_there and home.m_Description or home and 'This player has no home yet.' or '')
    panel:SetActive('Figures', is_there)
    if is_there then Home.Figures(panel:At('Figures'), home) end
    panel:Write('Book/Words', is_there and book_of(home) or '')
    panel:Button('Follow', follows and 'UNFOLLOW' or 'FOLLOW', is_there and function() gate:DoHomeAddAttent(guid, not follows) end)
    panel:Button('Present', 'PRESENT', is_there and function() self:Give() end)
    panel:Button('Visit', 'VISIT', is_there and function()
        self:Close()
        Home.Visit(guid)
    end)
end

return DoorView
