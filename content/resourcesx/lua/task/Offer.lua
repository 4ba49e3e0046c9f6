-- ui/task/offer, and what all goals and rewards share.
local Goods, Lists, Words = require 'part/Goods', require 'Lists', require 'part/Words'

local Offer = {}

local BRIGHT, DIM = CS.Color(1, 1, 1, 1), CS.Color(0.45, 0.58, 0.75, 0.7)

function Offer.Reward(id)
    return Goods.Things(CS.Config_WelfareReward.GetData(id).Rewards.Unit)
end

function Offer.Dim(part, path, is_dim)
    part:Find(path, CS.Image).Color = is_dim and DIM or BRIGHT
end

-- How many of them can be claimed.
function Offer.Waiting(offers)
    return Lists.Count(offers, function(offer) return offer.claim end)
end

-- What can be claimed first, what is done last, and otherwise as they are.
function Offer.Sorted(offers)
    local sorted = {}
    for turn = 1, 3 do
        for _, offer in ipairs(offers) do
            if turn == (offer.claim and 1 or offer.is_done and 3 or 2) then sorted[#sorted + 1] = offer end
        end
    end
    return sorted
end

-- offer: title and, as it has them, icon or else fish (its id), is_dim, note, done and total (with text, or is_gold), things, is_done, and what its buttons do:
--   claim, the golden one; press, the calm one, with its label (dark without press); other, a second one, with other_label
function Offer.Fill(cell, offer)
    cell:Picture('Icon', offer.icon or Goods.Of(offer.things[1][1]).icon)
    Offer.Dim(cell, 'Icon', offer.is_dim)
    cell:SetActive('Icon', not offer.fish)
    cell:Fish('Fish', offer.fish)
    cell:Write('Words/Title', offer.title)
    cell:SetActive('Words/Note', offer.note)
    cell:Write('Words/Note', offer.note or '')
    cell:SetActive('Words/Progress', offer.total and not offer.is_done)
    if offer.total then
        local text = offer.is_gold and Words.Gold(math.min(offer.done, offer.total)) .. ' / ' .. Words.Gold(offer.total) or offer.text
        cell:Progress('Words/Progress', offer.done, offer.total, text)
    end
    cell:Items('Things', offer.things or {})
    cell:SetActive('Done', offer.is_done)
    cell:SetActive('Claim', offer.claim)
    cell:Button('Claim', 'CLAIM', offer.claim)
    cell:SetActive('Do', offer.label and not offer.claim and not offer.is_done)
    cell:Button('Do', offer.label or '', offer.press)
    cell:SetActive('Other', offer.other)
    cell:Button('Other', offer.other_label or '', offer.other)
end

return Offer
