-- A custom scene while it is built, as a place of YardView.
local Home, Placing, Views, Words = require 'home/Home', require 'home/Placing', require 'Views', require 'part/Words'
local Config = require 'part/Config'

local Site = {}

local FLANK = 225

local gate = CS.Gate.Instance
local data = gate.CustomSceneData

function Site:Init()
    local view = self.view
    self.placing = Placing.New(view, self)
    self.yard.IsEditing = true
    view:HearAndRefresh('EditCustomSync', function(unit)
        local row = CS.Config_CustomUnit.GetData(unit.UnitId)
        if not row then return end
        self.placing:OnAdded(unit.ClientIndex, unit.Guid)
        self.placing:Stand(self:Piece(unit.Guid, row), unit.Postion, unit.Angle, 0)
    end)
    view:HearAndRefresh('EditCustomRegain', function(guid) self.yard:Remove(guid) end)
    view:HearAndRefresh('EditCustomFailure', function(index) self.placing:OnRefused(index) end)
    for _, event in ipairs { 'CuntomPartSpaceSync', 'GetSelfCustomInfo', 'BuyUnitItemSync' } do view:HearAndRefresh(event) end
end

function Site:Fetch()
    gate:GetCustomSceneUnits()
    gate:GetSelfCustomSceneViewData()
end

-- A new one shows its flank: head-on, a fish is a mere line.
function Site:Piece(key, row)
    local piece = self.yard:Show(key, row.Template, row.Radius)
    if key < 0 then piece:Stand(piece.Place, FLANK, 0) end
    return piece
end

function Site:Stock()
    local items, stock = data.SelfCustomData.CustomItems, {}
    for _, row in ipairs(Config.Rows(CS.Config_CustomUnit, function(row) return items[row.UID] end)) do
        stock[#stock + 1] = { row, Home.Stars(items[row.UID].Qlty) }
    end
    return stock
end

function Site:Add(index, row, piece) gate:AddCustomUnit(index, row.UID, piece.Place, piece.Angle) end

function Site:Move(piece) gate:EditCustomUnit(piece.Key, piece.Place, piece.Angle) end

function Site:Replace(piece, row) gate:ReplaceCustomUnit(piece.Key, row.UID) end

function Site:Store(piece) gate:DelCustomUnit(piece.Key) end

function Site:Title()
    local has_guardian = data.CustomUnitPartSpace[CS.CustomUnitType.Guardian.Value]
    return self.row.SceneName .. (has_guardian and '' or '  ·  no guardian'),
        ('Space %d / %d  ·  %s points'):format(data.TotalSpace, Config.Constant('CustomSceneSpace'), Words.Number(data.TotalScore))
end

function Site:Actions()
    return {
        { 'Scenes', 'UI/Home/plot', function() Views.Open(Views.Home, 'My Scenes') end },
        { 'Units', 'UI/Icon/bag', function() Views.Open(Views.Home, 'Units') end },
    }
end

function Site:Card(piece)
    local unit = data.CustomUnits[piece.Key]
    if not unit then return '', '', {} end
    local row = CS.Config_CustomUnit.GetData(unit.UnitId)
    return (Home.QUALITIES[unit.Qlty] or '') .. ' ' .. row.Name,
        ('%s  ·  %d points  ·  space %d'):format(tostring(row.Type), row.Score * unit.Qlty, row.Space), self.placing:Buttons(piece)
end

return Site
