-- In a fight for envelopes: how many the player has.
local Player, Words = require 'part/Player', require 'part/Words'

local EnvelopeView = {}

function EnvelopeView:OnInit()
    self:Listen(CS.EventTriggerType.MyMoneyChange, self.OnShow)
end

function EnvelopeView:OnShow()
    local avatar = Player.Avatar()
    self:Write('Envelopes/Amount', Words.Number(avatar and avatar.GambleEnvelope or 0))
end

return EnvelopeView
