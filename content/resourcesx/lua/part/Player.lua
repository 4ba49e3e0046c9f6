-- The one who plays on this device.
local Player = {}

-- None until he has entered the world.
function Player.Avatar()
    return CS.Gate.Instance.PlayerAvatar
end

-- Whether a player with this guid is he.
function Player.Is(guid)
    return guid == CS.Gate.Instance.PlayerEntityID
end

-- His body in the scene, once it is there.
function Player.Unit()
    local scene = CS.NylGameCore.Instance.SceneMgr.currentScene
    return scene and exists(scene.Master) and scene.Master or nil
end

return Player
