local Player, Popup, Room, Views, Words = require 'part/Player', require 'part/Popup', require 'table/Room', require 'Views', require 'part/Words'

local JackpotView = {}

local Event = CS.EventTriggerType

function JackpotView:OnInit()
    self:SetActive('Envelope/Dial', true)
    self:OnClick('Pool', function() Views.Open(Views.Payouts) end)
    self:OnClick('Envelope', function()
        self:Beckon(false)
        Views.Open(Views.Shop, 'Envelopes')
    end)
    self:OnClick('Mission', function() Popup.Tip('Do what this mission asks, and your next catch brings envelopes.') end)
    self:Listen(Event.UpdateBonusPool, self.ShowPool)
    self:Listen(Event.NetAttackConsume, self.ShowProgress)
    CS.NylEventTrigger.Diepatch(Event.InitEnvelopeView,
        self:Find('Envelope/Dial', CS.Image), self:Find('Envelope/Label', CS.Text), self:Find('Mission/Words', CS.Text))
end

function JackpotView:OnShow()
    local room = Room.Row()
    self.room_id, self.pool_id = room and room.UID, room and room.BossBonusPoolId or 0
    self:SetActive('Pool', self.pool_id > 0)
end

function JackpotView:Fetch()
    if self.pool_id > 0 then Player.Avatar():OnQueryGoldPoolInfo(self.pool_id) end
end

function JackpotView:ShowPool(_, amount, _, _, room)
    if room ~= self.room_id or amount == self.amount then return end
    self.amount = amount
    self:Write('Pool/Amount', Words.Gold(amount))
end

-- An envelope has just become full, or was so when the player sat down.
function JackpotView:Beckon(is_on)
    self:Mark('Envelope/Mark', is_on)
    self:Find('Envelope/Icon', CS.Animator):Play(is_on and 'Ready' or 'Still')
end

function JackpotView:ShowProgress(_, full, progress, goal)
    if full > (self.full or 0) then self:Beckon(true) end
    self.full = full
    self:SetActive('Mission', goal > 0)
    if goal == 0 then return end
    self:Find('Mission/Bar/Fill'):SetAnchorMax(math.max(0.05, math.min(1, progress / goal)), 1)
    local is_done = progress >= goal
    if is_done then self:Write('Mission/Words', 'Catch a fish to collect!') end
    if is_done == self.is_done then return end
    self.is_done = is_done
    self:Find('Mission/Prize', CS.Animator):Play(is_done and 'Ready' or 'Still')
end

return JackpotView
