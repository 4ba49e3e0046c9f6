-- The gold and gems that screens show. A prize that is still being drawn for is left out, so that they do not give it away.
local Goods, Player, Words = require 'part/Goods', require 'part/Player', require 'part/Words'

local Purse = {}

local unseen = {}

local function seen(id, amount)
    return id == unseen[1] and math.max(0, amount - unseen[2]) or amount
end

-- Writes both on a part that has Gold and Gems.
function Purse.Show(part)
    local avatar = Player.Avatar()
    if not avatar then return end
    part:Write('Gold/Amount', Words.Gold(seen(Goods.Gold, avatar.GambleGold)))
    part:Write('Gems/Amount', Words.Number(seen(Goods.Gems, avatar.GambleGem)))
end

-- Leaves a prize, { id, amount }, out until it is called without one.
function Purse.HoldBack(prize)
    unseen = prize or {}
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.MyMoneyChange)
end

return Purse
