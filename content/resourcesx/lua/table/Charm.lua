-- The button of a charm: how many the player has or what one costs, how long it lasts, and when it can be used again.
local Goods, Items, Lists = require 'part/Goods', require 'part/Items', require 'Lists'
local Player, Popup = require 'part/Player', require 'part/Popup'

local Charm = {}
Charm.__index = Charm

local Event = CS.EventTriggerType
local SECONDS_MODE = 0
local BEHIND_SECONDS = CS.Color(1, 1, 1, 0.4)

-- The hint is shown when it first works at this table.
function Charm.New(view, path, slot, kind, hint)
    local self = setmetatable({ view = view, button = view:At(path), slot = slot, kind = kind, hint = hint, ready_at = 0 }, Charm)
    self.button:SetActive('', false)
    self.button:OnClick('', function() self:Cast() end)
    view:Listen(Event.BindingNetSkill, function(_, _, skills, id, _, _, bound_slot)
        if bound_slot == slot then self:Bind(skills, id) end
    end)
    view:Listen(Event.BuffAdd, function(_, unit, buff)
        if self:IsOwn(unit, buff) then self:Run(buff.BuffDeploy.Duration / 1000) end
    end)
    view:Listen(Event.BuffRmv, function(_, unit, buff)
        if self:IsOwn(unit, buff) then self:Cool() end
    end)
    return self
end

function Charm:Bind(skills, id)
    self.skills, self.row = skills, CS.Config_UnitsSkillBasis.GetData(id)
    self.button:SetActive('', true)
    self:ShowPrice()
end

function Charm:IsOwn(unit, buff)
    return self.row and unit == Player.Unit() and Lists.Holds(self.row.Buff, buff.Id)
end

function Charm:Owned()
    return Items.Owned(self.row.ItemConsume.ItemId)
end

function Charm:ShowPrice()
    if not self.row then return end
    local owned, is_quick = self:Owned(), self.row.ItemConsume.ItemId == Player.Avatar().QuickUseItem
    self.button:Find('', CS.LetterKey).Enabled = is_quick
    self.button:SetActive('Key', is_quick)
    self.button:SetActive('Count', owned > 0)
    self.button:SetActive('Price', owned == 0)
    self.button:Write('Count/Amount', owned)
    self.button:Write('Price/Amount', self.row.ItemConsume.GemConsume)
end

function Charm:Cast()
    local price = self.row.ItemConsume
    if self.skills:IsCooling(self.slot) then return end
    -- It would be used up for nothing.
    if Player.Unit().IsForbidAttack then return CS.NylEventTrigger.Diepatch(Event.ForbidAttack) end
    if self:Owned() < price.ItemCount and Popup.Lacks(Goods.Gems, price.GemConsume) then return end
    if not self.skills:CastSkill(self.slot) then return end
    CS.NylEventTrigger.Diepatch(Event.FishingSkill, self.kind, self.skills:GetSkillEmpty(self.slot))
    self.ready_at = Time.Now + self.row.SkillCd / 1000
    self:Cool()
end

-- A golden dial runs down while it works.
function Charm:Run(seconds)
    self:Count('Dial', 'Shade', seconds)
    if self.hint then Popup.Tip(self.hint) end
    self.hint = nil
end

-- Then a shade, until it can be used again.
function Charm:Cool()
    self:Count('Shade', 'Dial', math.max(0, self.ready_at - Time.Now))
end

function Charm:Count(shown, hidden, seconds)
    local button, dial = self.button, self.button:Find(shown, CS.Image)
    button:SetActive(hidden, false)
    button:SetActive(shown, true)
    dial:KillTweens()
    dial.FillAmount = 1
    dial:FillTo(0, seconds):Ease(CS.Ease.Linear)
    local icon = button:Find('Icon', CS.Image)
    icon.Color = BEHIND_SECONDS
    button:Find('Seconds', CS.NylCountdown):OnStartCountdown(SECONDS_MODE, math.ceil(seconds), function()
        button:Write('Seconds', '')
        icon.Color = CS.Color.White
    end)
end

return Charm
