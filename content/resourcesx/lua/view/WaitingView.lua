-- Takes the touches at once, and shows that the game works when that takes longer than a moment. Nobody waits for ever.
local Popup = require 'part/Popup'

local WaitingView = {}

local MOMENT, TURN_SECONDS = 0.3, 1.4

function WaitingView:OnShow()
    self:After(CS.Requests.Limit.TotalSeconds, function()
        self:Close()
        Popup.Tip('No answer has come. Please try again.')
    end)
end

function WaitingView:Appear()
    local shade = self:Find('Shade', CS.Group)
    shade:KillTweens()
    shade.Alpha = 0
    shade:FadeTo(1, 0.15):Delay(MOMENT)
    local ring = self:Find('Shade/Ring')
    ring:KillTweens()
    ring:RotateBy(CS.Vector3(0, 0, -360), TURN_SECONDS):Ease(CS.Ease.Linear):Loops(-1, CS.LoopKind.Incremental)
end

function WaitingView:OnHide()
    self:Find('Shade/Ring'):KillTweens()
end

return WaitingView
