local Part, Popup, Room, Views = require 'part/Part', require 'part/Popup', require 'table/Room', require 'Views'

local JackpotView = {}

local Event = CS.EventTriggerType

function JackpotView:OnInit()
    self.parts = Part.New(self.root)
    self.parts:SetActive('Envelope/Dial', true)
    self:OnClick('Pool', function() Views.Open(Views.Payouts) end)
    self:OnClick('Envelope', function()
        self:Beckon(false)
        if Views.Envelopes then return Views.Open(Views.Envelopes) end
        Popup.Tip('Envelopes fill with the gold that you fire.')
    end)
    self:Listen(Event.UpdateBonusPool, self.ShowPool)
    self:Listen(Event.NetAttackConsume, self.ShowProgress)
    CS.NylEventTrigger.Diepatch(Event.InitEnvelopeView,
        self:Find('Envelope/Dial', CS.Image), self:Find('Envelope/Label', CS.Text), self:Find('Mission/Words', CS.Text))
end

function JackpotView:OnShow()
    self.room = Room.Row()
    self.room_id = self.room and self.room.UID
    local has_pool = self.room ~= nil and self.room.BossBonusPoolId > 0
    self:SetActive('Pool', has_pool)
    if has_pool then CS.Gate.Instance.PlayerAvatar:OnQueryGoldPoolInfo(self.room.BossBonusPoolId) end
end

function JackpotView:ShowPool(_, amount, _, _, room)
    if room ~= self.room_id or amount == self.amount then return end
    self.amount = amount
    self.parts:Write('Pool/Amount', CS.NylLuaUtils.GetMoneyText(amount))
end

-- An envelope has just become full.
function JackpotView:Beckon(is_on)
    self.parts:Mark('Envelope/Mark', is_on)
    self.parts:Find('Envelope/Icon', CS.Animator):Play(is_on and 'Ready' or 'Still')
end

function JackpotView:ShowProgress(_, full, progress, goal)
    if self.full and full > self.full then self:Beckon(true) end
    self.full = full
    self.parts:SetActive('Mission', goal > 0)
    if goal > 0 then self.parts:Find('Mission/Bar/Fill'):SetAnchorMax(math.max(0.05, math.min(1, progress / goal)), 1) end
end

return JackpotView
