local Places, Player, Popup, Purse = require 'Places', require 'part/Player', require 'part/Popup', require 'part/Purse'
local Room, View, Views, Words = require 'table/Room', require 'View', require 'Views', require 'part/Words'

local LobbyView = {}

-- What keeps the player out of a room: in short for its card, and in full. Nothing when he may enter.
local function lack(room)
    local avatar, gold = Player.Avatar(), Words.Gold
    if avatar.Level < room.EnterLevel then
        return 'Level ' .. room.EnterLevel,
            ('%s opens at level %d. You are level %d: catch fish to rise.'):format(room.CopyTypeName, room.EnterLevel, avatar.Level)
    elseif avatar.GambleGold < room.EnterGold then
        return gold(room.EnterGold) .. ' gold',
            ('%s opens at %s gold. You need %s more.'):format(room.CopyTypeName, gold(room.EnterGold), gold(room.EnterGold - avatar.GambleGold))
    end
end

function LobbyView:OnInit()
    self:OnClick('Settings', function() Views.Open(Views.Settings) end)
    self:OnClick('Player', function() Views.Open(Views.Profile) end)
    self:OnClick('Gold', function() Views.Open(Views.Shop, 'Top up') end)
    for _, place in ipairs(Places.all) do self:SetUpPlace(place) end
    for _, row in pairs(CS.Config_Function.Datas) do self:SetUpClosedPlace(row) end
    Places.on_news = function() if self.is_shown then self:ShowNews() end end
    self.rooms = Room.All()
    for number, room in ipairs(self.rooms) do self:SetUpRoom('Rooms/Room' .. number, room) end
    self:Listen(CS.EventTriggerType.MyMoneyChange, self.ShowMoney)
    self:Listen(CS.EventTriggerType.RoleUpLevel, self.ShowPlayer)
    self:Hear('RoleChangeInfoTask', self.ShowPlayer)
end

function LobbyView:SetUpPlace(place)
    local copy = self:Find('Place').Object:Copy(self:Find(place.side))
    copy.Name, copy.IsActive = place.name, true
    local button = self:At(place.side .. '/' .. place.name)
    button:Button('', place.name, place.open or function() Views.Open(place.view) end)
    button:Picture('Icon', place.icon)
end

-- The guide hides a place until its level. Meanwhile a padlock stands there and tells when it opens.
function LobbyView:SetUpClosedPlace(row)
    local place = self:Find(row.EnterPath)
    local copy = self:Find('ClosedPlace').Object:Copy(place.Parent)
    copy.Name, copy.Transform.SiblingIndex = place.Name .. 'Closed', place.SiblingIndex
    local button, title = self:At(row.EnterPath .. 'Closed'), row.FunctionDes:match('[^\n]*')
    button:Button('', 'Level ' .. row.NeedLevel, function()
        Popup.Tip(('%s: from level %d on. You are level %d: catch fish to rise.'):format(title, row.NeedLevel, Player.Avatar().Level))
    end)
    button:Picture('Icon', row.IconPath)
end

function LobbyView:ShowClosedPlaces(level)
    local locks = CS.NylGameCore.Instance.GuideMgr.UnlockViewNodeMap
    for _, row in pairs(CS.Config_Function.Datas) do
        self:SetActive(row.EnterPath .. 'Closed', level < row.NeedLevel and locks:ContainsKey(row.UID))
    end
end

function LobbyView:ShowNews()
    for _, place in ipairs(Places.all) do self:Mark(place.side .. '/' .. place.name .. '/News', Places.NewsOf(place.name)) end
end

function LobbyView:SetUpRoom(card, room)
    self:Write(card .. '/Name', room.CopyTypeName)
    self:Write(card .. '/About', 'Bets from ' .. Words.Gold(room.Multiple))
    self:OnClick(card, function()
        local _, why = lack(room)
        if why then return Popup.Tip(why) end
        CS.NylGameCore.Instance.SceneMgr:LoadSceneWithEnterCopy(room.SceneID, room.UID)
    end)
end

function LobbyView:ShowRooms()
    for number, room in ipairs(self.rooms) do
        local card, needed = 'Rooms/Room' .. number, lack(room)
        self:SetActive(card .. '/Play', not needed)
        self:SetActive(card .. '/Closed', needed ~= nil)
        self:Write(card .. '/Closed/Label', needed or '')
    end
end

-- The cards come one after another.
function LobbyView:Appear()
    View.Appear(self)
    for number = 1, 3 do
        local card = self:Find('Rooms/Room' .. number)
        card:KillTweens()
        card.LocalScale = CS.Vector3.One * 0.8
        card:ScaleTo(1, 0.22):Ease(CS.Ease.OutBack):Delay(0.05 * number)
    end
end

function LobbyView:OnShow()
    self:ShowPlayer()
    self:ShowMoney()
    self:ShowNews()
end

function LobbyView:ShowPlayer()
    local avatar = Player.Avatar()
    if not avatar then return end
    self:WritePlain('Player/Name', avatar.Nickname)
    CS.NylLuaUtils.CreateSprite(avatar.Photo, self:Find('Player/Head', CS.Image), nil)
    self:Write('Player/Level', 'Lv ' .. avatar.Level)
    local needed = CS.Config_Exp.GetData(avatar.Level)
    local share = needed and math.min(1, avatar.Exp / needed.RoleLevelUpNeedExp) or 1
    self:Find('Player/Progress/Fill').AnchorMax = CS.Vector2(math.max(0.08, share), 1)
    self:ShowClosedPlaces(avatar.Level)
    self:ShowRooms()
end

function LobbyView:ShowMoney()
    Purse.Show(self)
    if Player.Avatar() then self:ShowRooms() end
end

return LobbyView
