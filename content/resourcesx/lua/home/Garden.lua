-- The land of a home, as a place of YardView.
local Company, Config, Home, Items = require 'home/Company', require 'part/Config', require 'home/Home', require 'part/Items'
local Lists, Notices, Placing = require 'Lists', require 'part/Notices', require 'home/Placing'
local Player, Popup = require 'part/Player', require 'part/Popup'
local Views, Words = require 'Views', require 'part/Words'

local Garden = {}

local LAND, Kind = Home.GARDEN, CS.FurnitureKind

-- The spring is the room's target 1. Guids are far larger, so that serves as its key too, and 2 as that of the halidom.
local SPRING, HALIDOM = 1, 2
local SPRING_PLACE, HALIDOM_PLACE = CS.PbVector3(5, 0, 5.2), CS.PbVector3(-3, 0, 5)
local DANCE_DISTANCE, SEEDLING, NEWS_SECONDS = 1.7, 0.3, 3

local gate = CS.Gate.Instance

local function bathers() return Player.Avatar().InteractData.RoomInteractData[SPRING] end

function Garden:Init()
    local view = self.view
    self.owner = CS.NylGameCore.Instance.NetMgr.OwnGuid
    self.is_own, self.things, self.asked_at = Player.Is(self.owner), {}, Time.Real
    self.placing = Placing.New(view, self)
    self:Fixture(SPRING, 'Home/Spring', 1.3, SPRING_PLACE).Top = 0.9
    view:HearAndRefresh('CreateHomeItems', function(land)
        for guid in pairs(self.things) do
            if not land.m_Furnitures:ContainsKey(guid) then self:Drop(guid) end
        end
        for _, info in pairs(land.m_Furnitures) do self:Take(info) end
    end)
    for _, event in ipairs { 'ChangeHomeItems', 'EditorHomeItems' } do view:HearAndRefresh(event, function(info) self:Take(info) end) end
    view:HearAndRefresh('DeleteHomeItems', function(guid) self:Drop(guid) end)
    view:HearAndRefresh('EditorHomeItemFailure', function(index) self.placing:OnRefused(index) end)
    view:HearAndRefresh('BhvUpdateInteractState', function(avatar)
        if not Company.Asks(avatar.Guid) then return end
        Notices.Add {
            icon = 'UI/Home/dance', kind = 'dance ' .. avatar.Guid, text = Words.Plain(avatar.AvatarData.PlayerName) .. ' asks you for a dance.',
            yes = 'DANCE', accept = function() Player.Avatar():DoAnswerInteract() end, decline = function() Player.Avatar():DoEndInteract() end,
            is_stale = function() return not Company.Asks(avatar.Guid) end,
        }
    end)
    for _, event in ipairs { 'GetHomeBaseInfo', 'WarehouseChange', 'HalidomInfoChangeSync', 'HandleRoomInteract', 'HandleRoomAllInteract' } do
        view:HearAndRefresh(event)
    end
end

function Garden:Fetch()
    gate:GetHomeLandInfo(self.owner, LAND)
    self:AskForHome()
end

function Garden:AskForHome()
    self.asked_at = Time.Real
    -- The answer would take the place of the home that an open door shows.
    if self.is_own or not Views.IsOpen(Views.HomeDoor) then gate:GetHomeBaseInfo(self.owner) end
end

-- Looking at a third home does not make this one unknown.
function Garden:Home()
    local home = self.is_own and gate.m_SelfHome or gate.m_VisitHome
    if home and home.m_OwnerGuid == self.owner then self.home = home end
    return self.home
end

function Garden:Fixture(key, template, radius, place)
    local piece = self.yard:Show(key, template, radius)
    piece.IsFixed = true
    piece:Stand(place, 180, 0)
    return piece
end

function Garden:Piece(key, row)
    local piece = self.yard:Show(key, row.Template, row.Radius)
    piece.Top, piece.IsSmall, piece.IsTable = row.Top, row.Kind == Kind.Small, row.Kind == Kind.Table
    return piece
end

function Garden:Take(info)
    local row = CS.Config_Furniture.GetData(info.m_FurnitureId)
    if not row then return end
    if self.is_own then self.placing:OnAdded(info.m_ClientIndex, info.m_Guid) end
    local piece = self:Piece(info.m_Guid, row)
    self.placing:Stand(piece, info.m_Postion, info.m_Angle, info.m_FatherGuid)
    self.things[info.m_Guid] = { info = info, row = row, piece = piece, plant = CS.Config_Plant.GetData(info.m_PlantUid), ripe_at = Time.Real + info.m_Time }
end

function Garden:Drop(guid)
    self.things[guid] = nil
    self.yard:Remove(guid)
end

function Garden:Stock()
    local stock = {}
    for id, stack in pairs(Home.Own() and Home.Own().m_Warehouse.m_WarehouseData or {}) do
        local row = CS.Config_Furniture.GetData(id)
        if row then stock[#stock + 1] = { row, '×' .. stack.m_FurnitureCount } end
    end
    return stock
end

function Garden:Add(index, row, piece) gate:HomeLandAddFurniture(LAND, index, row.UID, piece.Place, piece.Angle, piece.Father) end

function Garden:Move(piece) gate:HomeLandEditFurniture(LAND, piece.Key, piece.Place, piece.Angle, piece.Father) end

function Garden:Replace(piece, row) gate:HomeLandReplaceFurniture(LAND, piece.Key, row.UID) end

function Garden:Store(piece) gate:HomeLandDelFurniture(LAND, piece.Key) end

function Garden:Title()
    local home, placed = self:Home(), Lists.Count(self.things)
    if not home then return '', '' end
    return self.is_own and 'Your home' or home.m_OwnerName, self.yard.IsEditing
        and ('%d / %d pieces  ·  charm %s'):format(placed, home.m_HomeUid * Config.Constant('HomePiecesALevel'), Words.Number(home.m_Charm))
        or ('Home of level %d  ·  charm %s'):format(home.m_HomeUid, Words.Number(home.m_Charm))
end

function Garden:Advice()
    local pair = Company.pairs[gate.PlayerEntityID]
    if pair and not pair.is_answered then return 'You have asked for a dance…' end
    return self.is_own and not next(self.things) and 'Your garden is still bare. Press Arrange to furnish it.'
        or 'Walk with a click or the arrow keys. Click a thing to use it.'
end

function Garden:AskForDance()
    local me, nearest, least = CS.Bearing.Find(gate.PlayerEntityID), nil, math.huge
    if not me then return end
    for _, other in ipairs(CS.Bearing.All) do
        local distance = (other.Transform.Position - me.Transform.Position):Length()
        if other ~= me and distance < least then nearest, least = other, distance end
    end
    if not nearest then return Popup.Tip('It takes two to dance. Visit somebody, or wait for a visitor.') end
    local guid = nearest.Guid
    me:WalkTo(nearest.Transform.Position, DANCE_DISTANCE, function() Player.Avatar():DoAskInteract(guid, Company.DANCE) end)
end

function Garden:Actions()
    local more = { 'Furniture', 'UI/Icon/bag', function() Views.Open(Views.Home, 'Furniture') end }
    if self.yard.IsEditing then return { { 'Done', 'UI/Icon/check', function() self.placing:SetOn(false) end }, more } end
    local dance = Company.pairs[gate.PlayerEntityID] and { 'Stop', 'UI/Home/dance', function() Player.Avatar():DoEndInteract() end }
        or { 'Dance', 'UI/Home/dance', function() self:AskForDance() end }
    local home = { 'Home', 'UI/Icon/home', function() Views.Open(Views.Home, 'My Home') end }
    if self.is_own then return { { 'Arrange', 'UI/Home/arrange', function() self.placing:SetOn(true) end }, dance, home } end
    return { { 'Door', 'UI/Home/lily', function() Views.Open(Views.HomeDoor, self.owner) end }, dance, home }
end

function Garden:UseButton(piece, users, begin, finish, request)
    if Lists.Holds(users, gate.PlayerEntityID) then return { finish, function() self.view:Done(request, false) end } end
    return { begin, function() self.view:Approach(piece, function() request(true) end) end }
end

function Garden:PlanterCard(thing)
    local guid, left, food = thing.info.m_Guid, thing.ripe_at - Time.Real, Config.Constant('HomeFertiliser')
    local name, note, button = thing.row.Name, 'Nothing grows here yet.', { 'PLANT', function() Views.Open(Views.Plant, guid) end }
    if thing.plant and left > 0 then
        name, note = thing.plant.Name, ('Ripe in %s  ·  %d plankton in your bag'):format(Words.TimeLeft(left), Items.Owned(food))
        button = { 'FEED', Items.Owned(food) > 0 and function() gate:DoHomelandPlantShorten(LAND, guid, food) end }
    elseif thing.plant then
        name, note, button = thing.plant.Name, 'It is ripe.', { 'PICK', function() gate:DoHomelandPickPlant(LAND, guid) end }
    end
    return name, note, self.is_own and { button } or {}
end

function Garden:Card(piece)
    local thing = self.things[piece.Key]
    if piece.Key == SPRING then
        return 'Bubble Spring', 'There is room for everybody.', {
            self:UseButton(piece, bathers(), 'FLOAT', 'GET OUT', function(is_on) Player.Avatar():DoActRoomInteract(SPRING, is_on) end),
        }
    end
    if not thing then return piece.Key == HALIDOM and self.halidom.Name or '', piece.Key == HALIDOM and 'The relic of this home.' or '', {} end
    local row, users = thing.row, thing.info.m_UsingGuids
    if self.yard.IsEditing then return row.Name, 'Drag it to move it.', self.placing:Buttons(piece) end
    if row.Kind == Kind.Planter then return self:PlanterCard(thing) end
    if row.Seats == 0 then return row.Name, ('Charm +%d'):format(row.Prosperity), {} end
    return row.Name, ('Free seats: %d of %d'):format(row.Seats - users.Count, row.Seats), {
        self:UseButton(piece, users, 'SIT', 'GET UP', function(is_on) gate:HomeLandUseFurniture(thing.info.m_Guid, is_on) end),
    }
end

function Garden:ShowHalidom()
    self.halidom = nil
    for _, halidom in pairs(self:Home() and self.home.m_Warehouse.m_HalidomData or {}) do
        if halidom.m_OnEquip then self.halidom = CS.Config_Furniture.GetData(halidom.m_FurnitureId) end
    end
    if self.halidom then self:Fixture(HALIDOM, self.halidom.Template, 0.6, HALIDOM_PLACE) else self.yard:Remove(HALIDOM) end
end

-- Lets plants grow, and puts everybody where he sits, floats or dances.
function Garden:Update()
    local function place(users, piece, places, pose)
        local number = 0
        for _, guid in ipairs(users or {}) do
            local person = CS.Bearing.Find(guid)
            if person then person[pose](person, piece, number, places or users.Count) end
            number = number + 1
        end
    end
    for _, person in ipairs(CS.Bearing.All) do
        local pair = Company.pairs[person.Guid]
        local partner = pair and pair.is_answered and CS.Bearing.Find(pair.other)
        if partner then person:Dance(partner) else person:Stand() end
    end
    for _, thing in pairs(self.things) do
        local plant = thing.plant
        thing.piece:Adorn(plant and plant.Template, plant and 1 - (1 - SEEDLING) * math.max(0, thing.ripe_at - Time.Real) / plant.Seconds or 1)
        place(thing.info.m_UsingGuids, thing.piece, thing.row.Seats, 'Sit')
    end
    place(bathers(), self.yard:Find(SPRING), nil, 'Float')
    self:ShowHalidom()
    -- Only the owner is told of a new charm, level or halidom.
    if not self.is_own and Time.Real > self.asked_at + NEWS_SECONDS then self:AskForHome() end
end

return Garden
