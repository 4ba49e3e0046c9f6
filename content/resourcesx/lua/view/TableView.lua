local Activities, Auto, Banners, Charm = require 'task/Activities', require 'table/Auto', require 'table/Banners', require 'table/Charm'
local LuckyBag, Player, Popup, Room = require 'table/LuckyBag', require 'part/Player', require 'part/Popup', require 'table/Room'
local Seats, Sounds, Stake, Tour = require 'table/Seats', require 'part/Sounds', require 'table/Stake', require 'Tour'
local Views, Words = require 'Views', require 'part/Words'

local TableView = {}

local Event = CS.EventTriggerType
local HINT_SECONDS, AUTO_SECONDS = 10, 0.2

-- By how many times the shot's cost a catch pays. Other news is ranked among them.
local CHEERS = {
    { weight = 150, title = 'LEGENDARY!', rains = true, lasts = 4 }, { weight = 70, title = 'HUGE WIN!', rains = true, lasts = 4 },
    { weight = 35, title = 'BIG WIN!', lasts = 4 }, { weight = 15, title = 'Nice catch!', size = 0.7 },
}
local BOSS, LEVEL = 60, 20

-- The fish that take others along.
local CHAINS = { [CS.DeadKind.Lightning] = 'Lightning!', [CS.DeadKind.BlackHole] = 'Whirlpool!' }

-- It outlasts the view: who has fired once needs no lesson at his next table.
local has_fired = false

function TableView:OnInit()
    self.stake = Stake.New(self)
    self.auto = Auto.New(self, function() self:OnFiring() end)
    self.banners = Banners.New(self)
    self.bag = LuckyBag.New(self)
    self.charms = {
        Charm.New(self, 'Actions/Lock', CS.ZqSkillSlotType.JJCSkillone, CS.ZqSkillBtnType.LockTarget,
            'Locked on: your shots follow the marked fish. Click another to change.'),
        Charm.New(self, 'Actions/Frenzy', CS.ZqSkillSlotType.JJCSkillTWO, CS.ZqSkillBtnType.Violent, 'Frenzy: your gun fires faster.'),
    }
    Seats.Watch(self, function(seat) self:OnSeated(seat) end)

    self:OnLeave(function()
        if Activities.is_in_trial then self:AskToLeave() else self:Leave() end
    end, self.AskToLeave)
    self:OnClick('Settings', function() Views.Open(Views.Settings) end)
    self:OnClick('Actions/Guns', function() Views.Open(Views.Guns) end)
    self:Listen(Event.BossIncoming, self.Warn)
    self:Listen(Event.FishingSuccessful, self.OnCatch)
    self:Listen(Event.DivideBonusPool, self.OnJackpot)
    self:Listen(Event.ForbidAttack, self.OnForbidden)
    self:Listen(Event.ExitToInternet, function() self.auto:Set(false) end)
    self:Listen(Event.MyMoneyChange, self.ShowLevel)
    self:Listen(Event.RoleUpLevel, self.ShowLevel)
    self:Hear('SwitchGun', self.ShowGun)
    self:Hear('BhvChangeBagItem', self.ShowCharms)
    self:Hear('BhvResetBagItem', self.ShowCharms)
    self:Hear('QuickUseItemSet', self.ShowCharms)
end

function TableView:OnShow()
    self:Every(AUTO_SECONDS, function() self.auto:Update() end)
end

function TableView:AskToLeave()
    Popup.Sure('Leave', Activities.is_in_trial and 'This ends your trial. The next one begins at level 1.' or 'Do you want to leave this table?', 'LEAVE',
        function() self:Leave() end)
end

function TableView:Leave()
    self.auto:Set(false)
    Room.Leave()
end

function TableView:Fetch()
    self.auto:Fetch()
    self.bag:Fetch()
end

function TableView:OnSeated(seat)
    local own = self:Find('Own')
    own:SetAnchPos(seat.root.Parent.AnchoredPosition.X, 0)
    local level = self:Find('Own/Level')
    level:SetAnchPos(seat:Find('Plate').AnchoredPosition.X, level.AnchoredPosition.Y)
    self:ShowLevel()
    own.Object.IsActive = true
    self:ShowHint()
    self.stake:Begin(seat)
    self:ShowGun(Player.Avatar().GunId)
    self:ShowCharms()
end

-- It always tells which gun is the player's own, and how to fire unless he knows or the tour is about to say it.
function TableView:ShowHint()
    if has_fired or not Tour.IsOver(Tour.Shot) then
        self:SetActive('Own/Here/Bob/Hint', false)
        self:SetActive('Own/Here/Bob/Stake', false)
        self:Find('Own/Here/Bob/Title').AnchoredPosition = self:Find('Own/Here/Bob/Stake').AnchoredPosition
    end
    self:After(HINT_SECONDS, self.HideHint)
    CS.NylEventListener.Get(self:Find('Table')).onDown = function() self:OnFiring() end
end

function TableView:OnFiring()
    has_fired = true
    self:HideHint()
end

function TableView:HideHint()
    if self.has_seen_hint then return end
    self.has_seen_hint = true
    self:Find('Own/Here', CS.Group):FadeTo(0, 0.3):OnDone(function() self:SetActive('Own/Here', false) end)
end

function TableView:ShowGun(id)
    local gun = CS.Config_FishGun.GetData(id)
    if gun then self:Picture('Actions/Guns/Icon', CS.Config_Props.GetData(gun.ItemId).ImagePath) end
end

function TableView:ShowLevel()
    local avatar = Player.Avatar()
    if not avatar or avatar.Exp == self.exp and avatar.Level == self.level then return end
    if self.level and avatar.Level > self.level then self:OnLevelUp(self.level, avatar.Level) end
    self.exp, self.level = avatar.Exp, avatar.Level
    local row = CS.Config_Exp.GetData(self.level)
    self:Write('Own/Level/Label', 'Lv ' .. self.level)
    self:Find('Own/Level/Bar/Fill'):SetAnchorMax(row and math.max(0.06, math.min(1, self.exp / row.RoleLevelUpNeedExp)) or 1, 1)
end

function TableView:OnLevelUp(before, level)
    local news = ''
    for _, room in ipairs(Room.All()) do
        if room.EnterLevel > before and room.EnterLevel <= level then news = room.CopyTypeName .. ' is open to you now' end
    end
    -- The catch that has brought it is told a moment later, and comes first.
    self:After(0.3, function()
        self.banners:Add { look = 'Cheer', weight = LEVEL, title = ('Level %d!'):format(level), detail = news, size = 0.8, sound = Sounds.Level, lasts = 30 }
    end)
end

function TableView:ShowCharms()
    for _, charm in ipairs(self.charms) do charm:ShowPrice() end
end

-- It comes with every shot that is tried.
function TableView:OnForbidden()
    self.auto:Set(false)
    if Time.Now < (self.quiet_until or 0) then return end
    self.quiet_until = Time.Now + 10
    Popup.Tip('You have reached your limit: your gun rests for now.')
end

function TableView:Warn(boss)
    self.banners:Add {
        look = 'Warning', weight = BOSS, title = ('The %s is coming!'):format(boss.MonsterName), detail = 'Catch it for a fortune',
        sound = Sounds.Warning, seconds = 3.2, lasts = 5,
    }
end

function TableView:OnCatch(killer, fish, item, amount)
    if not killer.IsMaster or item.ItemSmall ~= CS.ZqMaterialSubType.GambleGold then return end
    local times = amount // self.stake:Cost()
    local row = fish.MonsterBasisData
    if fish.IsInterim and self.chain then return self:AddToChain(amount) end
    if CHAINS[row.DeadKind] then self.chain = { look = 'Cheer', title = CHAINS[row.DeadKind], size = 0.85, lasts = 4, fish = 1, gold = amount } end
    for _, cheer in ipairs(CHEERS) do
        if times >= cheer.weight then
            return self.banners:Add(setmetatable({ look = 'Cheer', detail = ('%s: %d × your bet'):format(row.MonsterName, times) }, { __index = cheer }))
        end
    end
end

-- The fish of a chain pay one by one, and on top of each other: here they are summed up.
function TableView:AddToChain(amount)
    local chain = self.chain
    chain.fish, chain.gold = chain.fish + 1, chain.gold + amount
    chain.weight, chain.detail = chain.gold // self.stake:Cost(), ('%d fish: +%s'):format(chain.fish, Words.Gold(chain.gold))
    self.banners:Add(chain)
end

function TableView:OnJackpot(guid, _, _, share, more)
    if not Player.Is(guid) then return end
    self.banners:Add {
        look = 'Cheer', weight = math.maxinteger, title = 'JACKPOT!', detail = ('+%s from the pool'):format(Words.Gold(share + more)),
        sound = Sounds.Win, rains = true,
    }
end

return TableView
