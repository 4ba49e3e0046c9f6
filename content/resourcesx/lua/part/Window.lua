-- The "Panel" of a view that begins as ui/part/window or ui/part/dialog.
local Part, Words = require 'part/Part', require 'part/Words'

local Window = {}

local function show_money(panel)
    local avatar = CS.Gate.Instance.PlayerAvatar
    if not avatar then return end
    panel:Write('Money/Gold/Amount', Words.Number(avatar.GambleGold))
    panel:Write('Money/Gems/Amount', Words.Number(avatar.GambleGem))
end

-- Lets it be closed, and returns it as a part. With { money = true } it shows what the player owns.
function Window.New(view, title, options)
    local panel = Part.New(view:Find('Panel'))
    view:CanBeClosed()
    if title then panel:Write('Ribbon/Title', title) end
    if options and options.money then
        panel:SetActive('Money', true)
        view:Listen(CS.EventTriggerType.MyMoneyChange, function() show_money(panel) end)
        show_money(panel)
    end
    return panel
end

return Window
