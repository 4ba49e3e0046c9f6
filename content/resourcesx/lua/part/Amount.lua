-- ui/part/amount: amount.value is always a whole number within the range, whatever is typed.
local Amount = {}
Amount.__index = Amount

-- changed(value) is called whenever it is set. Gold stands in the field in the player's unit.
function Amount.New(part, changed, is_gold)
    local amount = setmetatable({ part = part, field = part:Find('Field', CS.InputField), value = 1, least = 1, most = 1, step = 1 }, Amount)
    amount.unit = is_gold and CS.NylLuaUtils.GetCurrencyRatio() or 1
    part:OnClick('Less', function() amount:Set(amount.value - amount.step) end)
    part:OnClick('More', function() amount:Set(amount.value + amount.step) end)
    part:OnClick('Most', function() amount:Set(amount.most) end)
    amount.field.Changed:Add(function(text) amount:Read(text) end)
    -- Otherwise Enter would press the next button, which is "+".
    amount.field.Submitted:Add(function() Pointer:Select(nil) end)
    amount.field.Left:Add(function() amount:Set(amount.value) end)
    amount:Set(1)
    amount.changed = changed
    return amount
end

-- It begins at "value", or at the least.
function Amount:SetRange(least, most, value, step)
    self.least, self.most, self.step = least, math.max(least, most), step or 1
    self:Set(value or least)
end

-- There are more or fewer now. What has been chosen stays as far as it can, and so does what the player is typing.
function Amount:SetMost(most)
    self.most = math.max(self.least, most)
    if self.value > self.most then self:Set(self.most) else self:Keep(self.value) end
end

function Amount:Set(value)
    self:Keep(value)
    self.field.Content = ('%d'):format(self:Shown())
end

function Amount:Shown()
    return math.floor(self.value / self.unit)
end

-- A number that is too small may still be on its way, so it stays in the field.
function Amount:Read(text)
    local typed = math.tointeger(tonumber(text)) or 0
    if typed == self:Shown() then return end
    local value = math.floor(typed * self.unit)
    if value > self.most then self:Set(value) else self:Keep(value) end
end

function Amount:Keep(value)
    self.value = math.max(self.least, math.min(self.most, math.floor(value)))
    self.part:SetEnabled('Less', self.value > self.least)
    self.part:SetEnabled('More', self.value < self.most)
    if self.changed then self.changed(self.value) end
end

return Amount
