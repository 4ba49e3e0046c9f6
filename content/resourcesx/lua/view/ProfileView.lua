local ProfileView = {}

function ProfileView:OnInit()
    self:CanBeClosed()
end

function ProfileView:OnShow()
    local avatar = CS.Gate.Instance.PlayerAvatar
    if not avatar then return end
    self:Write('Panel/Name', avatar.Nickname)
    CS.NylLuaUtils.CreateSprite(avatar.Photo, self:Find('Panel/Head', CS.Image), nil)
    self:Write('Panel/Level', 'Level ' .. avatar.Level)
    self:Write('Panel/Number', 'Player ' .. avatar.UserId)
    self:Write('Panel/Owns/Gold/Amount', CS.NylLuaUtils.GetIntToLevel(avatar.GambleGold))
    self:Write('Panel/Owns/Gems/Amount', CS.NylLuaUtils.GetIntToLevel(avatar.GambleGem))
end

return ProfileView
