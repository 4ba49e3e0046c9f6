local Goods, Window = require 'part/Goods', require 'part/Window'

local AskAmountView = {}

function AskAmountView:OnInit()
    self.panel = Window.New(self)
    self.amount = self.panel:Amount('Amount', function(value) self:ShowTotal(value) end)
    self.amount.field.Submitted:Add(function() self:Answer() end)
end

function AskAmountView:OnShow(question, call)
    local thing = Goods.Of(question.item)
    self.question, self.call = question, call
    self.panel:Write('Ribbon/Title', question.title or 'How many?')
    self.panel:Item('Item', question.item)
    self.panel:Write('Name', thing.title)
    self.panel:Write('Message', question.message or thing.about)
    self.panel:SetActive('Total', question.price)
    self.panel:Button('Confirm', question.button or 'OK', function() self:Answer() end)
    self.amount:SetRange(question.least or 1, question.most, question.value)
    -- Or the button that has asked would keep Enter for itself.
    Pointer:Select(nil)
end

function AskAmountView:OnHide()
    self.call = nil
end

function AskAmountView:ShowTotal(value)
    local question = self.question
    if question.price then self.panel:Price('Total', question.currency or Goods.Gold, question.price * value) end
end

function AskAmountView:Answer()
    local call = self.call
    self:Close()
    if call then call(self.amount.value) end
end

return AskAmountView
