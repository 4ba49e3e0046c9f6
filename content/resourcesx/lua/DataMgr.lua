-- What the scripts keep for the game, by number.
local Game = require 'Game'

DataMgr = {}
DataMgr.__index = DataMgr

function DataMgr.New()
    return setmetatable({ values = {} }, DataMgr)
end

function DataMgr:OnInit() end

-- The player has left, and another one may come.
function DataMgr:ResetData()
    self.values = {}
    Game.BeginAnew()
end

function DataMgr:GetData(id)
    return self.values[id]
end

function DataMgr:SetData(id, value)
    self.values[id] = value
end
