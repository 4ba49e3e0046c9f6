-- Fills ui/market/entry from a table: title, note; item (an id, with amount and more), picture or fish (its id); price (with currency and owned); first
-- and second, the buttons from the right, as { label, call }. Names of other players have to pass through Words.Plain.
local Goods = require 'part/Goods'

local Entry = {}

local EDGE, BUTTON, PRICE = 16, 198, 160

function Entry.Fill(cell, entry)
    cell:SetActive('Item', not entry.picture and not entry.fish)
    cell:Item('Item', entry.item, entry.amount, entry.more)
    cell:SetActive('Picture', entry.picture)
    cell:Picture('Picture', entry.picture)
    cell:Fish('Fish', entry.fish)
    cell:Write('Words/Title', entry.title)
    cell:Write('Words/Note', entry.note or '')
    local taken = EDGE
    local function place(path, content, width)
        cell:SetActive(path, content)
        if not content then return end
        cell:Find(path):SetAnchPos(-taken, 0)
        taken = taken + width
        return true
    end
    if place('First', entry.first, BUTTON) then cell:Button('First', entry.first[1], entry.first[2]) end
    if place('Second', entry.second, BUTTON) then cell:Button('Second', entry.second[1], entry.second[2]) end
    taken = taken + 6
    if place('Price', entry.price, PRICE) then cell:Price('Price', entry.currency or Goods.Gold, entry.price, entry.owned) end
    -- The words take what is left.
    local words = cell:Find('Words')
    words.OffsetMax = CS.Vector2(-taken, words.OffsetMax.Y)
end

return Entry
