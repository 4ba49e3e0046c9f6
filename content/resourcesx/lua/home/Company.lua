-- Who dances with whom, or has asked to. The servers tell before the view of a home is there, so it is kept here.
local Player = require 'part/Player'

local Company = {
    DANCE = 1,
    -- By a player's guid: { other, is_answered }.
    pairs = {},
}

-- Whether this player waits for the own one's answer.
function Company.Asks(guid)
    local pair = Company.pairs[guid]
    return pair ~= nil and not pair.is_answered and Player.Is(pair.other)
end

-- What was going on in the last room ends unheard.
function Company.Forget()
    Company.pairs = {}
end

function Company.OnChange(avatar, state, info)
    local begins = state == CS.PlayerInteractState.InteractStateStart
    Company.pairs[avatar.Guid] = begins and { other = info.Targetguid, is_answered = info.Extraparam1 > 0 } or nil
end

return Company
