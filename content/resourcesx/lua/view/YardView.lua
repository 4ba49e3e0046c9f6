-- A plot on the sea floor. What happens there is up to its place, by the scene's type; that is a table with
--   Init(), Fetch()         to hear the servers, and to ask them what is there
--   Title(), Advice()       the two lines at the top, and the one at the bottom
--   Actions()               { { label, icon, call }, ... } for the side
--   Card(piece)             name, note and { { label, call, repeats = true if each quick click counts }, ... } of the chosen piece; or OnClick(piece),
--                           where none is chosen
--   Update(), placing       if it needs them, and is_running while leaving it has a price
local Player, PlayerCard, Popup = require 'part/Player', require 'friend/PlayerCard', require 'part/Popup'
local Purse, Room, Words = require 'part/Purse', require 'table/Room', require 'part/Words'

local YardView = {}

local PLACES = { LandScene = 'home/Garden', CustomSceneEdit = 'home/Site', CustomSceneFight = 'home/Hunt' }

-- Clocks, plants and those who come and go are looked after this often.
local REFRESH_SECONDS = 0.25

local ARMS_LENGTH, ADVICE_HEIGHT, ADVICE_OVER_TRAY = 0.6, 50, 196
local CARD_HEIGHT, BUTTONS_HEIGHT = 104, 76

local function me() return CS.Bearing.Find(CS.Gate.Instance.PlayerEntityID) end

function YardView:OnInit()
    self:OnLeave(self.Back)
end

-- One step at a time: the piece in the hand, then the arranging of a home, then the plot.
function YardView:Back()
    if self.yard.Carried then return self.place.placing:SetOn(true) end
    if self.yard.IsEditing and self.place.is_own then return self.place.placing:SetOn(false) end
    if self.place.is_running then
        Popup.Sure('Leave', 'This hunt ends then, and its points are lost.', 'LEAVE', Room.Leave)
    else
        Room.Leave()
    end
end

function YardView:OnShow()
    if not self.place then
        local row = CS.NylGameCore.Instance.SceneMgr.SceneDeploy
        self.yard = self:Find('Ground', CS.Yard)
        self.yard.onClick = function(piece, point) self:OnGround(piece, point) end
        self.place = setmetatable({ view = self, yard = self.yard, row = row }, { __index = require(PLACES[tostring(row.SceneType)]) })
        self.place:Init()
    end
    self:Every(REFRESH_SECONDS, self.Refresh)
    self:Refresh()
end

function YardView:Fetch()
    self.place:Fetch()
end

function YardView:HearAndRefresh(event, call)
    self:Hear(event, function(_, ...)
        if call then call(...) end
        self:Refresh()
    end)
end

function YardView:OnGround(piece, point)
    if piece and self.place.OnClick then return self.place:OnClick(piece) end
    self.yard.Chosen = piece
    if not piece and not self.yard.IsEditing and me() then me():WalkTo(point, 0.1, nil) end
    self:Refresh()
end

-- Walks up to a piece, and calls back there.
function YardView:Approach(piece, call)
    self.yard.Chosen = nil
    if me() then me():WalkTo(piece.Transform.Position, piece.Radius + ARMS_LENGTH, call) end
end

-- Does what a card has offered, and closes that.
function YardView:Done(call, ...)
    self.yard.Chosen = nil
    call(...)
end

function YardView:ShowCard(piece)
    local card, name, note, buttons = self:At('Card'), self.place:Card(piece)
    card:Write('Name', name)
    card:Write('Note', note)
    card.root:SetSize(card.root.Size.X, CARD_HEIGHT + (#buttons > 0 and BUTTONS_HEIGHT or 0))
    card:Cells('Buttons/Button', buttons, function(button, entry)
        button:Button('', entry[1], entry[2])
        button:Find('', CS.Button).Repeats = entry.repeats or false
    end)
end

function YardView:NameNewcomers()
    for _, person in ipairs(CS.Bearing.All) do
        local guid = person.Guid
        if not person.Tag and not Player.Is(guid) then
            local tag = self:Copy('Tags/Tag', 'Tag' .. guid)
            tag:WritePlain('Name', person.PlayerName)
            tag:OnClick('', function() PlayerCard.Open(guid) end)
            person.Tag = tag.root
        end
    end
end

function YardView:Refresh()
    local place, is_editing = self.place, self.yard.IsEditing
    if not Player.Avatar() then return end
    if place.Update then place:Update() end
    local name, facts = place:Title()
    self:WritePlain('Title/Name', name)
    self:Write('Title/Facts', facts)
    self:Write('Gold/Amount', Words.Gold(Purse.Gold()))
    self:Write('Advice', (is_editing and place.placing or place):Advice())
    self:Find('Advice'):SetAnchPos(0, is_editing and ADVICE_OVER_TRAY or ADVICE_HEIGHT)
    self:Cells('Actions/Action', place:Actions(), function(button, action)
        button:Button('', action[1], action[3])
        button:Picture('Icon', action[2])
    end)
    self:SetActive('Tray', is_editing)
    if is_editing then place.placing:ShowTray(self:At('Tray')) end
    if self.yard.Chosen then self:ShowCard(self.yard.Chosen) end
    self:NameNewcomers()
end

return YardView
