-- The gold and gems that screens show. A prize that is still being drawn for is left out, so that they do not give it away.
local Goods, Player, Words = require 'part/Goods', require 'part/Player', require 'part/Words'

local Purse = {}

-- The prize, and the avatar who has won it: another may play on before the draw has ended.
local unseen = {}

local function seen(avatar, id, amount)
    return avatar == unseen.winner and id == unseen.id and math.max(0, amount - unseen.amount) or amount
end

-- Writes both on a part that has Gold and Gems.
function Purse.Show(part)
    local avatar = Player.Avatar()
    if not avatar then return end
    part:Write('Gold/Amount', Words.Gold(seen(avatar, Goods.Gold, avatar.GambleGold)))
    part:Write('Gems/Amount', Words.Number(seen(avatar, Goods.Gems, avatar.GambleGem)))
end

-- Leaves a prize, { id, amount }, out until it is called without one.
function Purse.HoldBack(prize)
    unseen = prize and { winner = Player.Avatar(), id = prize[1], amount = prize[2] } or {}
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.MyMoneyChange)
end

return Purse
