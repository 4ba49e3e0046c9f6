-- Stick and skill buttons are led by the game; here are the two ways to let the captain fight by himself.
local Fight, Player, Popup = require 'battle/Fight', require 'part/Player', require 'part/Popup'

local ControlsView = {}

local LOCK_MARK = 291014
local REMINDER_SECONDS = 20

local function about_healing()
    return Fight.IsPractice() and ' He heals himself.' or ' He heals himself, with balm or else for gems.'
end

function ControlsView:OnInit()
    self:OnClick('Auto', function()
        self.is_auto = not self.is_auto
        self:SetActive('Auto/Dial', self.is_auto)
        CS.NylLuaUtils.OnAutoAttack(self.is_auto)
        if self.is_auto then Popup.Tip('Your captain fights whoever is near.' .. about_healing()) end
    end)
    self:OnClick('Lock', function()
        self.is_locked = not self.is_locked
        self:SetActive('Lock/Dial', self.is_locked)
        CS.NylLuaUtils.OnLockTarget(Player.Unit(), self.is_locked, LOCK_MARK)
        if self.is_locked then Popup.Tip('Your captain fights one enemy: click another to change.' .. about_healing()) end
    end)
    self.told_at = -REMINDER_SECONDS
    self:Listen(CS.EventTriggerType.GuideRecharge, function(_, shop)
        -- A captain who fights by himself tries again and again.
        local knows = (self.is_auto or self.is_locked) and Time.Now - self.told_at < REMINDER_SECONDS
        if not self.is_shown or knows or shop ~= CS.NylShoppingType.GemShop then return end
        self.told_at = Time.Now
        Popup.Tip('You have no balm left, and too few gems to heal without it.')
    end)
end

function ControlsView:OnRest()
    self.is_auto, self.is_locked = false, false
    self:SetActive('Auto/Dial', false)
    self:SetActive('Lock/Dial', false)
end

return ControlsView
