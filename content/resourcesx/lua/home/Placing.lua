-- Arranging a plot, for furniture and custom units alike: the tray of what can be placed, and what the pointer does with the pieces.
-- The place that it serves has
--   Stock()                              { { row, note }, ... } for the tray
--   Piece(key, row)                      shows a piece of the yard and returns it
--   Add(index, row, piece), Move(piece), Replace(piece, row), Store(piece)   the requests
local Home = require 'home/Home'

local Placing = {}
Placing.__index = Placing

local IN_A_PAGE = 7

-- A new piece goes by the negative of its index until the servers have given it a guid.
local last_index = 0

function Placing.New(view, place)
    local placing = setmetatable({ view = view, yard = view.yard, place = place, page = 1, new_rows = {}, under_way = {} }, Placing)
    view.yard.onPut = function(piece) placing:Put(piece) end
    return placing
end

function Placing:SetOn(is_on)
    self:LetGo()
    self.yard.IsEditing, self.yard.Chosen = is_on, nil
    self.view:Refresh()
end

-- Gives up what was begun: a new piece that is carried, or a swap.
function Placing:LetGo()
    local carried = self.yard.Carried
    if carried and carried.Key < 0 then self.yard:Remove(carried.Key) end
    self.swapping = nil
end

function Placing:Take(row)
    local old = self.swapping and self.yard:Find(self.swapping)
    self:LetGo()
    if old then
        self.place:Replace(old, row)
    else
        last_index = last_index + 1
        self.new_rows[last_index] = row
        self.yard:Carry(self.place:Piece(-last_index, row))
    end
    self.view:Refresh()
end

-- The piece stands there already. A refusal tells little, so afterwards all that is there is asked for.
function Placing:Put(piece)
    local key, row, request = piece.Key, self.new_rows[-piece.Key], {}
    self.new_rows[-key] = nil
    if key > 0 then self.yard.Chosen = piece elseif not row then return end
    self.under_way[key] = request
    self.view:Request(function()
        if row then self.place:Add(-key, row, piece) else self.place:Move(piece) end
    end, function()
        if self.under_way[key] == request then self.under_way[key] = nil end
        self.view:Request(function() self.place:Fetch() end, function()
            if key < 0 and exists(self.yard:Find(key)) then self:OnRefused(-key) end
        end)
    end)
    self.view:Refresh()
end

-- Puts a piece where the servers have it, unless the player has just moved it on.
function Placing:Stand(piece, ...)
    if not self.under_way[piece.Key] then piece:Stand(...) end
end

function Placing:OnAdded(index, guid)
    local piece = self.yard:Find(-index)
    self.yard:Rename(-index, guid)
    if piece and piece.Key == guid then self.yard.Chosen = piece end
end

function Placing:OnRefused(index)
    self.yard:Remove(-index)
    self.view:Refresh()
end

function Placing:Buttons(piece)
    if piece.Key < 0 then return {} end
    return {
        { 'TURN', function() self.yard:Turn(piece) end, repeats = true },
        { 'SWAP', function()
            self.swapping = piece.Key
            self.view:Refresh()
        end },
        { 'STORE', function() self.place:Store(piece) end },
    }
end

function Placing:Advice()
    local chosen = self.yard.Chosen
    if not chosen or chosen.Key ~= self.swapping then self.swapping = nil end
    if self.swapping then return 'Choose below what should take its place.' end
    if self.yard.Carried then return 'Click where it should stand. A red ring means that there is no room.' end
    return #self.place:Stock() > 0 and 'Choose a piece below to place it. Drag a piece to move it.' or 'Your store is empty. Drag a piece to move it.'
end

function Placing:ShowTray(tray)
    local stock = self.place:Stock()
    local pages = math.max(1, (#stock + IN_A_PAGE - 1) // IN_A_PAGE)
    self.page = math.min(self.page, pages)
    local first = (self.page - 1) * IN_A_PAGE + 1
    tray:Cells('Cards/Card', table.move(stock, first, math.min(#stock, first + IN_A_PAGE - 1), 1, {}), function(card, entry)
        if not card.row then CS.NylEventListener.Get(card.root).onBeginDrag = function() self:Take(card.row) end end
        card.row = entry[1]
        Home.Card(card, entry[1], entry[2], false, function() self:Take(entry[1]) end)
    end)
    for path, step in pairs { Back = -1, Next = 1 } do
        tray:SetActive(path, pages > 1)
        tray:OnClick(path, function()
            self.page = (self.page + step - 1) % pages + 1
            self.view:Refresh()
        end)
    end
end

return Placing
