-- ui/part/pager. Pages count from 1.
local Pager = {}
Pager.__index = Pager

-- For so long a click goes on from the page that the last one has asked for, which may still be on its way.
local QUICK_SECONDS = 1

-- turn(page) is called when the player asks for another page; Show says that it has come.
function Pager.New(part, turn)
    local pager = setmetatable({ part = part, asked_at = -QUICK_SECONDS }, Pager)
    local function go(step)
        local is_quick = Time.Now < pager.asked_at + QUICK_SECONDS
        local last = type(pager.pages) == 'number' and pager.pages or pager.page + 1
        pager.wanted = math.max(1, math.min((is_quick and pager.wanted or pager.page) + step, last))
        pager.asked_at = Time.Now
        part:SetEnabled(step > 0 and 'Back' or 'Next', true)
        turn(pager.wanted)
    end
    part:OnClick('Back', function() go(-1) end)
    part:OnClick('Next', function() go(1) end)
    pager:Show(1, 1)
    return pager
end

-- "pages" is their number or, where that is not known, whether one more follows.
function Pager:Show(page, pages)
    local is_known = type(pages) == 'number'
    self.page, self.pages = page, pages
    self.part:Write('Label', is_known and page .. ' / ' .. math.max(1, pages) or page)
    self.part:SetEnabled('Back', page > 1)
    self.part:SetEnabled('Next', pages == true or is_known and page < pages)
end

-- Where one page holds all, a list above it takes its place.
function Pager:SetNeeded(is_needed, list)
    self.list_bottom = self.list_bottom or list.OffsetMin.Y
    list.OffsetMin = CS.Vector2(list.OffsetMin.X, is_needed and self.list_bottom or self.part.root.OffsetMin.Y)
    self.part:SetActive('', is_needed)
end

return Pager
