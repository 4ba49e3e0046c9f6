-- ui/part/pager. Pages count from 1.
local Pager = {}
Pager.__index = Pager

-- turn(page) is called when the player asks for another page; Show says that it has come. He may go on before that.
function Pager.New(part, turn)
    local pager = setmetatable({ part = part }, Pager)
    local function go(step)
        pager:Show(pager.page + step, pager.pages ~= true and pager.pages)
        turn(pager.page)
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
