-- The prices of loot. An item is one of the desk or one of the gold group: they have these fields in common.
local Config, Lists, Player = require 'part/Config', require 'Lists', require 'part/Player'

local Bids = { LOOT = 320001 }

local REST_SECONDS = 1

-- The item that was up when the buttons were last shown, and since when.
local known, known_since

function Bids.Step(item)
    return math.max(1, item.FloorPrice * Config.Constant('GroupBidStep') // 100)
end

-- The first step is the floor price.
function Bids.PriceAfter(item, steps)
    if item.FinalOwner == 0 then return item.FloorPrice + (steps - 1) * Bids.Step(item) end
    return item.FinalPrice + steps * Bids.Step(item)
end

function Bids.HasPassed(item)
    return Lists.Holds(item.GiveUpList, Player.Avatar().Guid)
end

function Bids.IsOpenToSelf(item)
    return item.IsBiding and not Player.Is(item.FinalOwner) and not Bids.HasPassed(item)
end

-- Whether BID and PASS rest, as the item's turn has only just come: a press may still be meant for what stood there before. "show" shows them anew.
function Bids.Rest(item, view, show)
    if known ~= item.ItemGuid then known, known_since = item.ItemGuid, Time.Now end
    local left = known_since + REST_SECONDS - Time.Now
    if left > 0 then view:After(left, show) end
    return left > 0
end

-- The item whose turn it is, and its number.
function Bids.Current(items)
    local number = 0
    for _, item in ipairs(items) do
        number = number + 1
        if item.IsBiding then return item, number end
    end
end

return Bids
