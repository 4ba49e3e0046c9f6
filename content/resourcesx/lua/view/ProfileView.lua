local Numbers = require 'Numbers'

local ProfileView = {}

function ProfileView:OnInit()
    self:CanBeClosed()
end

function ProfileView:OnShow()
    local avatar = CS.Gate.Instance.PlayerAvatar
    if not avatar then return end
    self:Write('Panel/Name', avatar.Nickname)
    self:Write('Panel/Level', 'Level ' .. avatar.Level)
    self:Write('Panel/Number', 'Player ' .. avatar.UserId)
    self:Write('Panel/Owns/Gold/Amount', Numbers.Group(avatar.GambleGold))
    self:Write('Panel/Owns/Gems/Amount', Numbers.Group(avatar.GambleGem))
end

return ProfileView
