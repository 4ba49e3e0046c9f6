local Drops, Fight, Goods = require 'battle/Drops', require 'battle/Fight', require 'part/Goods'
local Match, Player, Popup = require 'battle/Match', require 'part/Player', require 'part/Popup'
local Sounds, Views, Words = require 'part/Sounds', require 'Views', require 'part/Words'

local BattleView = {}

local Event, SceneType = CS.EventTriggerType, CS.ZqSceneType
local REFRESH_SECONDS, BANNER_SECONDS = 0.1, 1.6
local ENDINGS = {
    [CS.ZqBattleResult.Win.Value] = { 'Victory!', ' is won.' },
    [CS.ZqBattleResult.Lost.Value] = { 'Defeat', ' is lost.' },
}
local DRAW = { 'A draw', ' is neither won nor lost.' }

function BattleView:OnInit()
    self.drops, self.match = Drops.New(self), Match.New(self)
    self:OnClick('Settings', function() Views.Open(Views.Settings) end)
    self:OnLeave(function()
        local question = self:QuestionAtLeaving()
        if question then Popup.Sure('Leave', question, 'LEAVE', Fight.Leave) else Fight.Leave() end
    end)
    self:Hear('TeamSettleSync', self.ShowOutcome)
    self:Listen(Event.BossIncoming, function(_, boss)
        Sounds.Play(Sounds.Warning)
        self.awaited = self.cleared
        self:Announce('The ' .. boss.MonsterName .. ' wakes!')
    end)
    -- A trigger that does nothing else marks the end. With servers, they tell.
    self:Listen(Event.TriggerComplete, function(_, action)
        if not action.isEmpty or not Fight.IsPractice() then return end
        self:After(2, function()
            Views.Open(Views.Outcome, { title = 'Victory!', summary = 'Well fought.', empty = 'Practice brings no treasure. Log in to win some.', rows = {} })
        end)
    end)
end

function BattleView:OnShow()
    self.row = Fight.Scene().SceneDeploy
    self.is_match = Match.IsFought(self.row)
    self.has_waves = self.row.SceneType == SceneType.BattleScene or self.row.SceneType == SceneType.EnvelopeBattleScene
    local avatar = not Fight.IsPractice() and Player.Avatar() or nil
    self:WritePlain('Own/Name', avatar and avatar.Nickname or 'Practice')
    self:Head('Own/Head', avatar and avatar.Photo or '', avatar and avatar.Level)
    self:Every(REFRESH_SECONDS, self.Refresh)
end

-- None when he loses nothing by it.
function BattleView:QuestionAtLeaving()
    local scene = Fight.Scene()
    local is_won = self.has_waves and scene.Waves > 0 and scene.Cleared >= scene.Waves
    if not is_won and not (self.is_match and Match.IsOver()) then return 'Do you want to give up this fight?' end
    return self.drops:AreLeft() and 'There is still treasure to share out. Do you want to go without it?'
end

function BattleView:Refresh()
    local captain = Player.Unit()
    if not captain then return end
    if captain.Hp ~= self.life or captain.MaxHp ~= self.most then
        self.life, self.most = captain.Hp, captain.MaxHp
        self:Progress('Own/Life', self.life, self.most)
        self:ShowFallen(self.life < 1 and not self.is_match)
    end
    if captain.IsAlive then self.drops:PickUp(captain) end
    self:Write('Goal/Label', self.is_match and self.match:Goal() or self.has_waves and self:Goal() or self.row.SceneName)
end

function BattleView:Goal()
    local scene = Fight.Scene()
    local cleared, waves, monsters, boss = scene.Cleared, scene.Waves, scene.Monsters, scene.Boss
    self:SetActive('Boss', boss)
    if boss then
        self:Find('Boss/Fill'):SetAnchorMax(math.max(0.03, boss.Hp / boss.MaxHp), 1)
        self:Write('Boss/Label', boss.MonsterBasisData.MonsterName)
    end
    if self.cleared and cleared > self.cleared then
        self:Announce(cleared == waves and 'The treasure is yours!' or 'Wave cleared!')
        Sounds.Play(Sounds.Win)
        if cleared == waves then Fight.Rest() end
    end
    self.cleared = scene.IsCounted and cleared or nil
    self:SetActive('Onward', cleared < waves and scene.IsWayClear and (monsters > 0 or self.awaited ~= cleared))
    if cleared >= waves then return self.row.SceneName end
    return ('Wave %d of %d'):format(cleared + 1, waves) .. (monsters > 0 and ('  ·  %d left'):format(monsters) or '')
end

function BattleView:Announce(text)
    local banner, group = self:Find('Banner'), self:Find('Banner', CS.Group)
    self:Write('Banner', text)
    banner:KillTweens()
    group:KillTweens()
    banner.LocalScale, group.Alpha = CS.Vector3.One * 0.6, 1
    banner:ScaleTo(1, 0.25):Ease(CS.Ease.OutBack)
    group:FadeTo(0, 0.3):Delay(BANNER_SECONDS)
end

function BattleView:ShowFallen(has_fallen)
    self:SetActive('Fallen', has_fallen)
    if not has_fallen then return end
    local ways, avatar = {}, not Fight.IsPractice() and Player.Avatar()
    self:Write('Fallen/Owned', avatar and ('You have %s gems.'):format(Words.Number(avatar.GambleGem)) or '')
    for _, id in ipairs(self.row.ReliveIdList) do
        local way = CS.Config_Relive.GetData(id)
        if not Fight.IsPractice() or way.CostItemPrice == 0 then ways[#ways + 1] = way end
    end
    for number = 1, 2 do
        local way, part = ways[number], self:At('Fallen/Way' .. number)
        part:SetActive('', way)
        if way then self:ShowWay(part, way, #ways == 1 and 0 or number * 400 - 600) end
    end
end

function BattleView:ShowWay(part, way, x)
    part.root.AnchoredPosition = CS.Vector2(x, part.root.AnchoredPosition.Y)
    part:Write('Name', way.Desc)
    part:Write('About', ('with %d%% of your life'):format(Fight.IsPractice() and 100 or way.HpPercent))
    part:Button('Go', way.CostItemPrice > 0 and ('%d %s'):format(way.CostItemPrice, Goods.Of(way.CostItemId).name:upper()) or 'FREE', function()
        if Fight.IsPractice() then Fight.Scene():Revive() else Player.Avatar():DoRelive(way.UID) end
    end)
end

function BattleView:ShowOutcome(mates)
    local rows, ending = {}, ENDINGS[Player.Avatar().BattleResult.Value] or DRAW
    for _, mate in ipairs(mates) do
        local things = mate.GoldIncome > 0 and { { Goods.Gold, mate.GoldIncome } } or {}
        for _, item in ipairs(mate.ItemIncome) do things[#things + 1] = { item.ItemId, item.ItemCount } end
        rows[#rows + 1] = { name = Words.Line(mate.Nick), things = things }
    end
    self:After(self.drops:SecondsToRead(), function()
        Views.Open(Views.Outcome, { title = ending[1], summary = self.row.SceneName .. ending[2], rows = rows })
    end)
end

function BattleView:OnDiceThrown(throw) self.drops:OnThrown(throw) end

function BattleView:OnDiceDecided(result) self.drops:OnDecided(result) end

function BattleView:OnAvatarExit() Popup.Tip('A captain has left.') end

return BattleView
