local Fight, Lists, Views = require 'battle/Fight', require 'Lists', require 'Views'

local MiniGameView = {}

function MiniGameView:OnInit()
    self.players = {}
    self.seats = self:List('Seats', function(cell, player)
        cell:Head('Head', player.photo)
        cell:WritePlain('Name', player.name)
    end, { empty = 'The players take their seats.' })
    self:OnClick('Settings', function() Views.Open(Views.Settings) end)
    self:OnLeave(Fight.Leave)
    self:Listen(CS.EventTriggerType.NetFishingJoin, function(_, guid, _, photo, name, _, seat)
        self:Seat(guid, { photo = photo, name = name, seat = seat })
    end)
    self:Listen(CS.EventTriggerType.PlayerGameExit, function(_, guid) self:Seat(guid, nil) end)
end

function MiniGameView:OnShow()
    self:Write('Title/Name', Fight.Scene().SceneDeploy.SceneName)
end

function MiniGameView:Seat(guid, player)
    self.players[guid] = player
    self.seats:Show(Lists.Sorted(self.players, 'seat'))
end

return MiniGameView
