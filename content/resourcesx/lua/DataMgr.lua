-- What the scripts keep for themselves and for the game, by number.
local Features = require 'Features'
local Places = require 'Places'
local Popup = require 'part/Popup'

DataMgr = {}
DataMgr.__index = DataMgr

function DataMgr.New()
    return setmetatable({ values = {} }, DataMgr)
end

function DataMgr:OnInit() end

-- The player has left, and another one may come.
function DataMgr:ResetData()
    self.values, Popup.insisted = {}, nil
    Places.ForgetNews()
    Features.OnLogout()
end

function DataMgr:GetData(id)
    return self.values[id]
end

function DataMgr:SetData(id, value)
    self.values[id] = value
end
