-- A custom scene while it is played, as a place of YardView. Its triggers are the units: the first parameter is the kind.
local Player, Popup, Room = require 'part/Player', require 'part/Popup', require 'table/Room'
local Sounds, Views, Words = require 'part/Sounds', require 'Views', require 'part/Words'

local Hunt = {}

local gate = CS.Gate.Instance

function Hunt:Init()
    local view = self.view
    self.score, self.most, self.kinds, self.is_running = 0, 0, {}, true
    view:HearAndRefresh('EditCustomTrigger', function(triggers)
        for _, trigger in ipairs(triggers) do
            local row = CS.Config_CustomUnit.GetData(trigger.Param1)
            if row then self.yard:Show(trigger.TriggerId, row.Template, row.Radius):Stand(trigger.Postion, trigger.Angle, 0) end
            self.kinds[trigger.TriggerId] = row and row.Type
        end
    end)
    view:HearAndRefresh('HandleRoomInteract', function(target) self.yard:Remove(target) end)
    view:HearAndRefresh('CopyRemainTimeSync', function(seconds) self.ends_at = self.is_running and Time.Real + seconds or nil end)
    view:HearAndRefresh('GetSelfCustomInfo', function() self.chips = self.chips or gate.CustomSceneData.SelfCustomData.CommonChipCount end)
    view:HearAndRefresh('CustomScoreSync', function(total, added, most) self:OnScore(total, added, most) end)
end

function Hunt:Fetch()
    gate:GetSelfCustomSceneViewData()
    gate:GetCustomSceneTriggers()
end

function Hunt:OnScore(total, added, most)
    self.score, self.most = total, most
    if added == 0 then return end
    Sounds.Play(total < most and Sounds.Coins or Sounds.Win)
    if total < most then return Popup.Tip(('+%s points'):format(Words.Number(added))) end
    local won = gate.CustomSceneData.SelfCustomData.CommonChipCount - (self.chips or 0)
    self:End('All caught!', ('You have made %s points%s.'):format(Words.Number(total), won > 0 and (' and won %d common chips'):format(won) or ''))
end

function Hunt:End(title, words)
    self.is_running, self.ends_at = false, nil
    Popup.Sure(title, words, 'LEAVE', Room.Leave, 'STAY')
end

function Hunt:OnClick(piece)
    local target = piece.Key
    if not self.is_running or self.kinds[target] == CS.CustomUnitType.Scenery then return self.view:Approach(piece) end
    self.view:Approach(piece, function() Player.Avatar():DoActRoomInteract(target, true) end)
end

function Hunt:Update()
    if self.ends_at and Time.Real > self.ends_at then
        self:End('The time is up', ('You have made %s of %s points.'):format(Words.Number(self.score), Words.Number(self.most)))
    end
end

function Hunt:Title()
    local left = self.ends_at and '  ·  ' .. Words.TimeLeft(self.ends_at - Time.Real) .. ' left' or ''
    return self.row.SceneName, ('%s / %s points%s'):format(Words.Number(self.score), Words.Number(self.most), left)
end

function Hunt:Advice() return self.is_running and 'Click a fish or a treasure to catch it. The guardian comes last.' or '' end

function Hunt:Actions() return { { 'Hunts', 'UI/Home/plot', function() Views.Open(Views.Home, 'Hunts') end } } end

return Hunt
