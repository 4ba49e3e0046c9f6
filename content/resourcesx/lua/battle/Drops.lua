-- What monsters leave: it lies on the ground until the captain walks up to it, or the dice decide.
local Goods, Lists, Player, Sounds, Words = require 'part/Goods', require 'Lists', require 'part/Player', require 'part/Sounds', require 'part/Words'

local Drops = {}
Drops.__index = Drops

local REACH, JUMP_SECONDS, RESULT_SECONDS = 2, 0.45, 2.5

local function point(place)
    return CS.Vector3(place.X, 0.3, place.Z)
end

-- The servers need not say where it lies: then it does where it came from, or right at hand.
local function place_of(drop)
    local monster, captain = CS.Gate.Instance:FindEntity(drop.SrcGuid), Player.Unit()
    return drop.FinalPos or drop.BornPos or monster and monster.Position or captain and captain.NetPosition
end

local function name_of(guid)
    if Player.Is(guid) then return 'You' end
    if guid == 0 then return 'Nobody' end
    local avatar = CS.Gate.Instance:FindEntity(guid)
    return avatar and Words.Plain(avatar.Nickname, 14) or 'Somebody'
end

-- What names nobody is for all.
local function is_for_player(drop)
    return #drop.CanPickGuids == 0 or Lists.Holds(drop.CanPickGuids, CS.Gate.Instance.PlayerEntityID)
end

function Drops.New(view)
    local self = setmetatable({ view = view, dice = view:At('Dice'), lying = {}, diced = {}, read_at = 0 }, Drops)
    view:Hear('SyncDropItem', function(_, _, drop) self:Add(drop) end)
    view:Hear('SyncDropItemDisappear', function(_, _, guid, taker) self:Remove(guid, taker) end)
    return self
end

function Drops:Add(drop)
    local place = place_of(drop)
    if self.lying[drop.Guid] or not place then return end
    local part = self.view:Copy('Drops/Drop', 'Lying')
    local mark = part:Find('', CS.GroundMark)
    part:Picture('Icon', Goods.Of(drop.ItemId).icon)
    part:Write('Count', drop.ItemCount > 1 and Goods.Amount(drop.ItemId, drop.ItemCount) or '')
    mark.Point = point(drop.BornPos or place)
    mark:JumpTo(point(place), 1.6, JUMP_SECONDS)
    local lying = { guid = drop.Guid, id = drop.ItemId, count = drop.ItemCount, part = part, mark = mark, throws = {}, is_own = is_for_player(drop) }
    self.lying[drop.Guid] = lying
    if not lying.is_own then return end
    if drop.PickType == CS.ZqDropPickType.LuckyDicePick.Value then
        lying.can_roll = true
        table.insert(self.diced, lying)
        self:ShowDice()
    else
        lying.ask_at = Time.Now + JUMP_SECONDS + 0.3
    end
end

function Drops:Remove(guid, taker)
    local drop, captain = self.lying[guid], Player.Unit()
    if not drop then return end
    self.lying[guid] = nil
    if captain and taker == captain.NetId then
        Sounds.Play(Sounds.Coins)
        drop.mark:JumpTo(captain.NetPosition + CS.Vector3(0, 1, 0), 0.8, 0.25)
    end
    drop.can_roll, drop.result = false, drop.result or name_of(taker) .. ' got it.'
    self:ShowDice()
    drop.part.root:ScaleTo(0, 0.3):Ease(CS.Ease.InQuad):OnDone(function() drop.part.root.Object:Destroy() end)
end

-- Whether anything still lies there that the player may get.
function Drops:AreLeft()
    for _, drop in pairs(self.lying) do
        if drop.is_own then return true end
    end
    return false
end

function Drops:PickUp(captain)
    local at = captain.NetPosition
    for guid, drop in pairs(self.lying) do
        local place = drop.mark.Point
        if drop.ask_at and Time.Now > drop.ask_at and (place.X - at.X) ^ 2 + (place.Z - at.Z) ^ 2 < REACH ^ 2 then
            drop.ask_at = Time.Now + 1
            Player.Avatar():PickDropItem(guid)
        end
    end
end

-- The dice fall for one thing after the other. What has been decided meanwhile is told in its turn.
function Drops:ShowDice()
    local dice, drop = self.dice, self.diced[1]
    dice:SetActive('', drop)
    if not drop then return end
    dice:Item('Item', drop.id, drop.count)
    dice:Write('Name', Goods.Of(drop.id).title)
    dice:Write('Throws', drop.result or #drop.throws > 0 and table.concat(drop.throws, ', ') or 'The highest throw gets it.')
    dice:Button('Roll', 'ROLL', drop.can_roll and function()
        drop.can_roll = false
        dice:SetEnabled('Roll', false)
        Player.Avatar():DiceForDropItem(drop.guid)
    end)
    if not drop.result or drop.is_told then return end
    drop.is_told = true
    self.view:After(RESULT_SECONDS, function()
        table.remove(self.diced, 1)
        self:ShowDice()
    end)
end

function Drops:OnThrown(throw)
    local drop = self.lying[throw.ItemGuid]
    if not drop then return end
    if Player.Is(throw.RoleGuid) then drop.own_throw, drop.can_roll = throw.DiceNum, false end
    table.insert(drop.throws, ('%s: %d'):format(name_of(throw.RoleGuid), throw.DiceNum))
    self:ShowDice()
end

function Drops:OnDecided(result)
    local drop = self.lying[result.ItemGuid]
    if not drop then return end
    local own = drop.own_throw and not Player.Is(result.RoleGuid) and (' You threw %d.'):format(drop.own_throw) or ''
    drop.can_roll, drop.result = false, ('%s won with %d.'):format(name_of(result.RoleGuid), result.DiceNum) .. own
    self.read_at = math.max(self.read_at, Time.Now) + RESULT_SECONDS
    self:ShowDice()
end

-- For so long nothing should cover the last throws.
function Drops:SecondsToRead()
    return math.max(0.1, self.read_at - Time.Now)
end

return Drops
