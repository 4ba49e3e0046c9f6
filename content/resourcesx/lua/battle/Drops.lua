-- What monsters leave: it lies on the ground until the captain walks up to it, or the dice decide.
local Goods, Player, Sounds, Words = require 'part/Goods', require 'part/Player', require 'part/Sounds', require 'part/Words'

local Drops = {}
Drops.__index = Drops

local REACH, JUMP_SECONDS, RESULT_SECONDS = 2, 0.45, 2.5

local function point(place)
    return CS.Vector3(place.X, 0.3, place.Z)
end

-- The servers need not say where it lies: then it does where its monster was, or right at hand.
local function place_of(drop)
    local monster, captain = CS.Gate.Instance:FindEntity(drop.SrcGuid), Player.Unit()
    return drop.FinalPos or monster and monster.Position or captain and captain.NetPosition
end

local function name_of(guid)
    if guid == CS.Gate.Instance.PlayerEntityID then return 'You' end
    local avatar = CS.Gate.Instance:FindEntity(guid)
    return avatar and Words.Plain(avatar.Nickname, 14) or 'Somebody'
end

function Drops.New(view)
    local self = setmetatable({ view = view, parts = view.parts, dice = view.parts:At('Dice'), lying = {}, read_at = 0 }, Drops)
    view:Hear('SyncDropItem', function(_, _, drop) self:Add(drop) end)
    view:Hear('SyncDropItemDisappear', function(_, _, guid, taker) self:Remove(guid, taker) end)
    return self
end

function Drops:Add(drop)
    local place = place_of(drop)
    if self.lying[drop.Guid] or not place then return end
    local part = self.parts:Copy('Drops/Drop', 'Lying')
    local mark, is_diced = part:Find('', CS.GroundMark), drop.PickType == CS.ZqDropPickType.LuckyDicePick.Value
    part:Picture('Icon', Goods.Of(drop.ItemId).icon)
    part:Write('Count', drop.ItemCount > 1 and Goods.Amount(drop.ItemId, drop.ItemCount) or '')
    mark.Point = point(drop.BornPos or place)
    mark:JumpTo(point(place), 1.6, JUMP_SECONDS)
    self.lying[drop.Guid] = { part = part, mark = mark, id = drop.ItemId, ask_at = is_diced and math.huge or Time.Now + JUMP_SECONDS + 0.3 }
    for _, guid in ipairs(drop.CanPickGuids) do
        if is_diced and guid == CS.Gate.Instance.PlayerEntityID then self:Offer(drop) end
    end
end

function Drops:Remove(guid, taker)
    local drop, captain = self.lying[guid], Player.Unit()
    if not drop then return end
    self.lying[guid] = nil
    if captain and taker == captain.NetId then
        Sounds.Play(Sounds.Coins)
        CS.NylEventTrigger.Diepatch(CS.EventTriggerType.RecycleProps, drop.id)
        drop.mark:JumpTo(captain.NetPosition + CS.Vector3(0, 1, 0), 0.8, 0.25)
    end
    drop.part.root:ScaleTo(0, 0.3):Ease(CS.Ease.InQuad):OnDone(function() drop.part.root.Object:Destroy() end)
end

function Drops:PickUp(captain)
    local at = captain.NetPosition
    for guid, drop in pairs(self.lying) do
        local place = drop.mark.Point
        if Time.Now > drop.ask_at and (place.X - at.X) ^ 2 + (place.Z - at.Z) ^ 2 < REACH ^ 2 then
            drop.ask_at = Time.Now + 1
            Player.Avatar():PickDropItem(guid)
        end
    end
end

function Drops:Offer(drop)
    local dice, guid = self.dice, drop.Guid
    self.diced, self.throws, self.own_throw = guid, {}, nil
    dice:SetActive('', true)
    dice:Item('Item', drop.ItemId, drop.ItemCount)
    dice:Write('Name', Goods.Of(drop.ItemId).title)
    dice:Write('Throws', 'The highest throw gets it.')
    dice:Button('Roll', 'ROLL', function()
        dice:SetEnabled('Roll', false)
        Player.Avatar():DiceForDropItem(guid)
    end)
end

function Drops:OnThrown(throw)
    if throw.ItemGuid ~= self.diced then return end
    if throw.RoleGuid == CS.Gate.Instance.PlayerEntityID then self.own_throw = throw.DiceNum end
    table.insert(self.throws, ('%s: %d'):format(name_of(throw.RoleGuid), throw.DiceNum))
    self.dice:Write('Throws', table.concat(self.throws, ', '))
end

function Drops:OnDecided(result)
    if result.ItemGuid ~= self.diced then return end
    self.dice:SetEnabled('Roll', false)
    local own = self.own_throw and result.RoleGuid ~= CS.Gate.Instance.PlayerEntityID and (' You threw %d.'):format(self.own_throw) or ''
    self.dice:Write('Throws', ('%s won with %d.'):format(name_of(result.RoleGuid), result.DiceNum) .. own)
    self.read_at = Time.Now + RESULT_SECONDS
    self.view:After(RESULT_SECONDS, function() self.dice:SetActive('', false) end)
end

-- For so long nothing should cover the last throws.
function Drops:SecondsToRead()
    return math.max(0.1, self.read_at - Time.Now)
end

return Drops
