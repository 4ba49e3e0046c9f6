-- The one who plays on this device.
local Player = {}

-- None until he has entered the world.
function Player.Avatar()
    return CS.Gate.Instance.PlayerAvatar
end

return Player
