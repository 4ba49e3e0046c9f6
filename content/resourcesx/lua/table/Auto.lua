-- Automatic fire. It rests while a window covers the table. Some VIP levels bring it for good; everybody else has time for it each day, which runs only
-- while it fires.
local Config, Player, Popup = require 'part/Config', require 'part/Player', require 'part/Popup'
local Words = require 'part/Words'

local Auto = {}
Auto.__index = Auto

-- started() is called when the player switches it on.
function Auto.New(view, started)
    local self = setmetatable({ button = view:At('Actions/Auto'), started = started, is_on = false, fires = false }, Auto)
    self.button:OnClick('', function() self:Set(not self.is_on) end)
    view:Hear('FreeAutoAttackTask', function(_, _, left) self.left = left end)
    return self
end

-- Fetches the time that is left.
function Auto:Fetch()
    local avatar = Player.Avatar()
    local level = Config.Rows(CS.Config_Vip, function(row) return row.VipLv == avatar.VipLv end)[1]
    self.is_limited = not (level and level.AutoAttack)
    if self.is_limited then avatar:OnFreeAutoAttack() end
end

function Auto:IsUsedUp()
    return self.is_limited and self.left and self.left <= 0
end

function Auto:Set(is_on)
    if is_on and self:IsUsedUp() then
        -- Unless a new day has begun.
        self:Fetch()
        return self:TellEnd()
    end
    self.is_on = is_on
    if is_on then self.started() end
    self:Update()
end

function Auto:TellEnd()
    Popup.Tip("Today's automatic fire is used up. Hold the button to go on firing.")
end

-- To be called a few times a second.
function Auto:Update()
    if self.fires and self.left then self.left = math.max(0, self.left - (Time.Now - self.updated_at)) end
    self.updated_at = Time.Now
    if self.is_on and self:IsUsedUp() then
        self.is_on = false
        self:TellEnd()
    end
    self:Fire(self.is_on and not CS.NylUiMgr.Instance.HasDialog)
    local label = (self.is_on and 'Stop' or 'Auto') .. (self.is_limited and self.left and ' ' .. Words.TimeLeft(self.left) or '')
    if label == self.label then return end
    self.label = label
    self.button:SetActive('Dial', self.is_on)
    self.button:Write('Label', label)
end

function Auto:Fire(is_on)
    if is_on == self.fires then return end
    self.fires = is_on
    CS.NylLuaUtils.OnAutoAttack(is_on)
    local avatar = Player.Avatar()
    if self.is_limited and avatar then avatar:OnUseFreeAutoAttack(is_on and 1 or 0) end
end

return Auto
