local Auto, Charm, LuckyBag, Part = require 'table/Auto', require 'table/Charm', require 'table/LuckyBag', require 'part/Part'
local Player, Popup, Room, Seats = require 'part/Player', require 'part/Popup', require 'table/Room', require 'table/Seats'
local Sounds, Stake, Tour = require 'part/Sounds', require 'table/Stake', require 'Tour'
local Views, Words = require 'Views', require 'part/Words'

local TableView = {}

local Event = CS.EventTriggerType
local HINT_SECONDS, WARNING_SECONDS, CHEER_SECONDS = 10, 3.2, 2.2

-- By how many times the shot's cost a catch pays. Other news is ranked among them.
local CHEERS = { { 150, 'LEGENDARY!', rains = true }, { 70, 'HUGE WIN!', rains = true }, { 35, 'BIG WIN!' }, { 15, 'Nice catch!', size = 0.7 } }

-- The fish that take others along.
local CHAINS = { [CS.DeadKind.Lightning] = 'Lightning!', [CS.DeadKind.BlackHole] = 'Whirlpool!' }

-- It outlasts the view: who has fired once needs no lesson at his next table.
local has_fired = false

function TableView:OnInit()
    self.parts = Part.New(self.root)
    self.stake = Stake.New(self)
    self.auto = Auto.New(self, function() self:OnFiring() end)
    LuckyBag.New(self)
    self.charms = {
        Charm.New(self, 'Actions/Lock', CS.ZqSkillSlotType.JJCSkillone, CS.ZqSkillBtnType.LockTarget,
            'Locked on: your shots follow the marked fish. Click another to change.'),
        Charm.New(self, 'Actions/Frenzy', CS.ZqSkillSlotType.JJCSkillTWO, CS.ZqSkillBtnType.Violent, 'Frenzy: your gun fires faster.'),
    }
    Seats.Watch(self, function(seat) self:OnSeated(seat) end)

    self:OnClick('Leave', function()
        self.auto:Set(false)
        Room.Leave()
    end)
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
end

function TableView:OnShow()
    self.auto:Watch()
end

function TableView:Fetch()
    self.auto:Fetch()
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
    LuckyBag.Ask()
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
    if gun then self.parts:Picture('Actions/Guns/Icon', CS.Config_Props.GetData(gun.ItemId).ImagePath) end
end

function TableView:ShowLevel()
    local avatar = Player.Avatar()
    if not avatar or avatar.Exp == self.exp and avatar.Level == self.level then return end
    if self.level and avatar.Level > self.level then self:OnLevelUp(self.level, avatar.Level) end
    self.exp, self.level = avatar.Exp, avatar.Level
    local row = CS.Config_Exp.GetData(self.level)
    self.parts:Write('Own/Level/Label', 'Lv ' .. self.level)
    self.parts:Find('Own/Level/Bar/Fill'):SetAnchorMax(row and math.max(0.06, math.min(1, self.exp / row.RoleLevelUpNeedExp)) or 1, 1)
end

function TableView:OnLevelUp(before, level)
    local news = ''
    for _, room in ipairs(Room.All()) do
        if room.EnterLevel > before and room.EnterLevel <= level then news = room.CopyTypeName .. ' is open to you now' end
    end
    -- The catch that has brought it is told a moment later, and comes first.
    local function tell()
        if self.cheer and Time.Now < self.cheer_until then return self:After(0.3, tell) end
        Sounds.Play(Sounds.Level)
        self:Cheer({ news == '' and 20 or 100, ('Level %d!'):format(level), size = 0.8 }, news)
    end
    self:After(0.3, tell)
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
    self:Write('Warning/Title', ('The %s is coming!'):format(boss.MonsterName))
    self:Write('Warning/Worth', 'Catch it for a fortune')
    Sounds.Play(Sounds.Warning)
    self:Flash('Warning', 'Warning', WARNING_SECONDS)
    local band = self:Find('Warning')
    band:SetScale(1, 0, 1)
    band:ScaleTo(1, 0.25):Ease(CS.Ease.OutBack)
end

function TableView:OnCatch(killer, fish, item, amount)
    if not killer.IsMaster or item.ItemSmall ~= CS.ZqMaterialSubType.GambleGold then return end
    local times = amount // self.stake:Cost()
    local row = fish.MonsterBasisData
    if fish.IsInterim and self.chain then return self:AddToChain(amount) end
    if CHAINS[row.DeadKind] then self.chain = { 0, CHAINS[row.DeadKind], size = 0.85, fish = 1, gold = amount } end
    for _, cheer in ipairs(CHEERS) do
        if times >= cheer[1] then return self:Cheer(cheer, ('%s: %d × your bet'):format(row.MonsterName, times)) end
    end
end

-- The fish of a chain pay one by one, and on top of each other: here they are summed up.
function TableView:AddToChain(amount)
    local chain = self.chain
    chain.fish, chain.gold = chain.fish + 1, chain.gold + amount
    chain[1] = chain.gold // self.stake:Cost()
    local detail = ('%d fish: +%s'):format(chain.fish, Words.Gold(chain.gold))
    if self.cheer == chain and Time.Now < self.cheer_until then return self:Write('Cheer/Words/Detail', detail) end
    self:Cheer(chain, detail)
end

function TableView:OnJackpot(guid, _, _, share, more)
    if guid ~= Player.Avatar().ID then return end
    Sounds.Play(Sounds.Win)
    self:Cheer({ math.maxinteger, 'JACKPOT!', rains = true }, ('+%s from the pool'):format(Words.Gold(share + more)))
end

-- A lesser catch does not cut a greater one short.
function TableView:Cheer(cheer, detail)
    if self.cheer and self.cheer[1] > cheer[1] and Time.Now < self.cheer_until then return end
    self.cheer, self.cheer_until = cheer, Time.Now + CHEER_SECONDS
    self:Write('Cheer/Words/Title', cheer[2])
    self:Write('Cheer/Words/Detail', detail)
    self:Flash('Cheer', 'Cheer/Words', cheer.rains and 2 * CHEER_SECONDS or CHEER_SECONDS)
    local words = self:Find('Cheer/Words')
    words:KillTweens()
    words:SetScale(0.2, 0.2, 1)
    words:ScaleTo(cheer.size or 1, 0.3):Ease(CS.Ease.OutBack)
    if cheer.rains then self:Find('Cheer/Rain', CS.Particles):Play() end
end

-- Shows an object for some seconds; at their end a group in it fades.
function TableView:Flash(path, fading, seconds)
    local group = self:Find(fading, CS.Group)
    self:SetActive(path, true)
    group:KillTweens()
    group.Alpha = 1
    group:FadeTo(0, 0.3):Delay(seconds):OnDone(function() self:SetActive(path, false) end)
end

return TableView
