local Views = require 'Views'
local Numbers = require 'Numbers'

local LobbyView = {}

-- Where the buttons lead. A place without a view of its own opens later.
local PLACES = {
    { name = 'Bag', view = 6031 },
    { name = 'Tasks', view = 7031 },
    { name = 'Friends', view = 8031 },
    { name = 'Guild', view = 9031 },
    { name = 'Mail', view = 11031 },
    { name = 'Home', view = 12031 },
}

function LobbyView:OnInit()
    self:OnClick('Settings', function() Views.Open(Views.Settings) end)
    for _, place in ipairs(PLACES) do
        self:OnClick('Places/' .. place.name, function() Views.Open(Views.Tip, place.name .. ' opens soon') end)
    end
    self:Listen(CS.EventTriggerType.MyMoneyChange, self.ShowMoney)
    self:Listen(CS.EventTriggerType.RoleUpLevel, self.ShowPlayer)
end

function LobbyView:OnShow()
    self:ShowPlayer()
    self:ShowMoney()
end

function LobbyView:ShowPlayer()
    local avatar = CS.Gate.Instance.PlayerAvatar
    if not avatar then return end
    self:Write('Player/Name', avatar.Nickname)
    self:Write('Player/Level', 'Lv ' .. avatar.Level)
    local needed = CS.Config_Exp.GetData(avatar.Level)
    local share = needed and math.min(1, avatar.Exp / needed.RoleLevelUpNeedExp) or 1
    self:Find('Player/Progress/Fill').AnchorMax = CS.Vector2(math.max(0.08, share), 1)
end

function LobbyView:ShowMoney()
    local avatar = CS.Gate.Instance.PlayerAvatar
    if not avatar then return end
    self:Write('Gold/Amount', Numbers.Group(avatar.GambleGold))
    self:Write('Gems/Amount', Numbers.Group(avatar.GambleGem))
end

return LobbyView
