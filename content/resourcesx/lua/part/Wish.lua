-- A value that the player sets and the servers decide, such as his bet. It is what he wishes until his newest wish has been answered, and then what the
-- servers have confirmed last, so that neither a late answer nor a refusal misleads.
local Wish = {}
Wish.__index = Wish

-- changed() shows the value; it is called when the wish does, and to be called when "wish.confirmed" is set.
function Wish.New(view, confirmed, changed)
    return setmetatable({ view = view, confirmed = confirmed, changed = changed, turn = 0 }, Wish)
end

function Wish:Value()
    if self.wanted ~= nil then return self.wanted end
    return self.confirmed
end

-- send() asks the servers for it; refused() is called if the newest wish has not been granted.
function Wish:Ask(value, send, refused)
    self.turn = self.turn + 1
    local turn = self.turn
    self.wanted = value
    local is_asked = self.view:Request(send, function()
        if turn ~= self.turn then return end
        self.wanted = nil
        self.changed()
        if refused and self.confirmed ~= value then refused() end
    end)
    if not is_asked then self.wanted = nil end
    self.changed()
end

-- The servers have named the value.
function Wish:Confirm(value)
    self.confirmed = value
    self.changed()
end

return Wish
