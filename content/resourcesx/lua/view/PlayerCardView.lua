local Contacts, Player, PlayerCard, Popup = require 'friend/Contacts', require 'part/Player', require 'friend/PlayerCard', require 'part/Popup'
local Views, Window, Words = require 'Views', require 'part/Window', require 'part/Words'

local PlayerCardView = {}

local HEIGHT, ROW = 410, 92

local function own_buttons(info, is_shunned)
    local avatar, name = Player.Avatar(), Words.Plain(info.Nick, 20)
    if is_shunned then return { { label = 'UNBLOCK', press = function() avatar:RemoveBlack(info.Guid) end } } end
    local has_asked = Contacts.With('FriendApplys', info.Guid)
    local friendship = { label = has_asked and 'ACCEPT FRIEND' or 'ADD FRIEND', press = function() avatar:AddFriend(info.Guid) end }
    if info.IsFriend then
        friendship = { label = 'UNFRIEND', press = function()
            Popup.Sure('Friend', 'Do you want to end your friendship with ' .. name .. '?', 'UNFRIEND', function() avatar:RemoveFriend(info.Guid) end)
        end }
    end
    local parting = info.IsFriend and ' Your friendship ends.' or ''
    return { friendship, { label = 'BLOCK', press = function()
        Popup.Sure('Black list', 'You will hear nothing from ' .. name .. ' any more.' .. parting, 'BLOCK', function() avatar:AddBlack(info.Guid) end)
    end } }
end

local function whereabouts(info)
    local scene = CS.Config_Scene.GetData(info.CurSceneId)
    if not info.IsOnline then return '<color=#a9d8f2>Away</color>' end
    return '<color=#5ce08a>Online</color>' .. (scene and ' · ' .. scene.SceneName or '')
end

function PlayerCardView:OnInit()
    self.panel = Window.New(self, 'Player')
end

function PlayerCardView:OnShow(info)
    local panel, facts = self.panel, { 'Level ' .. info.Level }
    if info.VipLv > 0 then facts[#facts + 1] = 'VIP ' .. info.VipLv end
    if info.FightScore > 0 then facts[#facts + 1] = 'Strength ' .. Words.Number(info.FightScore) end
    panel:HeadOf('Head', info.Guid)
    panel:WritePlain('Name', info.Nick)
    panel:Write('Level', table.concat(facts, ' · '))
    local title = CS.Config_Title.GetData(info.TitleId)
    panel:Write('Ribbon/Title', title and title.Name or 'Player')
    panel:Write('Place', whereabouts(info))
    panel:WritePlain('Guild', info.FamilyId ~= 0 and 'Guild: ' .. info.FamilyName or 'In no guild')
    panel:Write('Team', info.TeamGuid ~= 0 and ('In a team: %d of %d'):format(info.TeamMemberCount, info.TeamMemberMax) or '')
    self:ShowButtons(info)
end

function PlayerCardView:ShowButtons(info)
    local is_other, is_shunned = not Player.Is(info.Guid), Contacts.With('Blacks', info.Guid)
    local offered, can_talk = is_other and own_buttons(info, is_shunned) or {}, is_other and not is_shunned
    for _, button in ipairs(can_talk and PlayerCard.buttons or {}) do
        if not button.when or button.when(info) then offered[#offered + 1] = button end
    end
    self.panel:SetActive('Buttons/Talk', can_talk)
    self.panel:Button('Buttons/Talk', 'TALK', function()
        self:Close()
        CS.NylUiMgr.Instance:Hide(Views.Group)
        Views.Open(Views.Friends, info.Guid)
    end)
    self.panel:Cells('Buttons/Button', offered, function(part, button)
        part:Button('', button.label, function()
            self:Close()
            button.press(info)
        end)
    end)
    local rows = (#offered + (can_talk and 1 or 0) + 2) // 3
    self.panel.root:SetSize(self.panel.root.Size.X, HEIGHT + rows * ROW)
end

return PlayerCardView
