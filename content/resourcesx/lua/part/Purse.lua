-- The gold and gems that screens show. A prize that is still being drawn for is left out, so that they do not give it away.
local Goods, Player, Words = require 'part/Goods', require 'part/Player', require 'part/Words'

local Purse = {}

local unseen = {}

local function seen(id, amount)
    return id == unseen[1] and math.max(0, amount - unseen[2]) or amount
end

function Purse.Gold()
    return seen(Goods.Gold, Player.Avatar().GambleGold)
end

function Purse.Gems()
    return seen(Goods.Gems, Player.Avatar().GambleGem)
end

-- Writes both on a part that has Gold and Gems.
function Purse.Show(part)
    if not Player.Avatar() then return end
    part:Write('Gold/Amount', Words.Gold(Purse.Gold()))
    part:Write('Gems/Amount', Words.Number(Purse.Gems()))
end

-- Leaves a prize, { id, amount }, out until it is called without one.
function Purse.HoldBack(prize)
    unseen = prize or {}
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.MyMoneyChange)
end

return Purse
