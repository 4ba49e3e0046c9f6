-- Whom the player follows, who has come to him, and what they have brought.
local Views = require 'Views'

local NeighboursPage = {}
NeighboursPage.__index = NeighboursPage

local KINDS = { 'Followed', 'Visitors', 'Presents' }
local EMPTY = { 'Knock at a door in the town to follow that home.', 'Nobody has come by yet.', 'Flowers that visitors bring you will be listed here.' }

local function fill(cell, row)
    cell:HeadOf('Head', row.role.m_RoleGuid, row.role.m_Level)
    cell:WritePlain('Name', row.role.m_RoleName)
    cell:Items('Things', row.things or {})
    cell:Button('Look', 'KNOCK', function() Views.Open(Views.HomeDoor, row.role.m_RoleGuid) end)
end

function NeighboursPage.New(_, page)
    local self = setmetatable({ list = page:List('List', fill) }, NeighboursPage)
    self.kinds = page:Tabs('Kinds', KINDS, function() self:Show() end)
    return self
end

function NeighboursPage:Show()
    local home, kind, rows = CS.Gate.Instance.m_SelfHome, self.kinds.name, {}
    if home and kind == 'Presents' then
        for _, presents in pairs(home.m_PresentData) do
            local things = {}
            for item, count in pairs(presents.m_PresentDict) do things[#things + 1] = { item, count } end
            rows[#rows + 1] = { role = presents.m_RoleData, things = things }
        end
    elseif home then
        for _, role in ipairs(kind == 'Followed' and home.m_AttentList or home.m_VisitedList) do rows[#rows + 1] = { role = role } end
    end
    self.list:Show(rows, EMPTY[self.kinds.number])
end

return NeighboursPage
