-- ui/part/amount: amount.value is always a whole number within the range, whatever is typed.
local Amount = {}
Amount.__index = Amount

-- changed(value) is called whenever it is set.
function Amount.New(part, changed)
    local amount = setmetatable({ part = part, field = part:Find('Field', CS.InputField), value = 1, least = 1, most = 1, step = 1 }, Amount)
    part:OnClick('Less', function() amount:Set(amount.value - amount.step) end)
    part:OnClick('More', function() amount:Set(amount.value + amount.step) end)
    part:OnClick('Most', function() amount:Set(amount.most) end)
    amount.field.Changed:Add(function(text) amount:Read(text) end)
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

function Amount:Set(value)
    self:Keep(value)
    self.field.Content = ('%d'):format(self.value)
end

-- A number that is too small may still be on its way, so it stays in the field.
function Amount:Read(text)
    local typed = math.tointeger(tonumber(text)) or 0
    if typed > self.most then self:Set(typed) elseif typed ~= self.value then self:Keep(typed) end
end

function Amount:Keep(value)
    self.value = math.max(self.least, math.min(self.most, math.floor(value)))
    self.part:SetEnabled('Less', self.value > self.least)
    self.part:SetEnabled('More', self.value < self.most)
    if self.changed then self.changed(self.value) end
end

return Amount
