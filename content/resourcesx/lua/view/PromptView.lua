-- A message that must be answered. It comes with a title, the message, the text of the button, and what to do then. Between those two may stand
-- the text of a second button, which only closes, or does what comes last.
local Popup = require 'part/Popup'

local PromptView = {}

function PromptView:OnInit()
    self:OnClick('Panel/Buttons/Confirm', function() self:Answer(self.confirm) end)
    self:OnClick('Panel/Buttons/Cancel', function() self:Answer(self.cancel) end)
end

function PromptView:OnShow(...)
    local question = Popup.insisted or table.pack(...)
    self:Ask(table.unpack(question, 1, question.n))
end

function PromptView:Ask(title, message, confirm_text, cancel_text, confirm, cancel)
    self.confirm, self.cancel = confirm, cancel
    -- The game's own messages are headed "prompt", which tells a player nothing.
    local says_nothing = not title or title:lower() == 'prompt'
    self:Write('Panel/Ribbon/Title', says_nothing and 'Please note' or title)
    self:Write('Panel/Message', message or '')
    self:Write('Panel/Buttons/Confirm/Label', confirm_text or 'OK')
    self:SetActive('Panel/Buttons/Cancel', cancel_text ~= nil)
    if cancel_text then self:Write('Panel/Buttons/Cancel/Label', cancel_text) end
    -- Enter answers, too. Escape stands for the button that leaves all as it is, or for the only one.
    local confirm_button = self:Find('Panel/Buttons/Confirm', CS.Button)
    confirm_button:Select()
    confirm_button.Object:GetComponent(CS.BackKey).Enabled = cancel_text == nil
end

function PromptView:Answer(call)
    Popup.insisted = nil
    self:Close()
    if call then call() end
end

return PromptView
