-- It comes with { title, message, fields (their hints), button, send(...), answer (the event that brings the result) }, and may have is_number,
-- is_secret and needed: so many fields must be filled in, else all.
local Forms, Window, Words = require 'welfare/Forms', require 'part/Window', require 'part/Words'

local FormView = {}

local HEIGHT, LINE = 400, 108

function FormView:OnInit()
    self.panel, self.fields = Window.New(self), {}
    for _, event in ipairs(Forms.ANSWERS) do
        self:Hear(event, function(_, ret)
            if self.is_sent and event == self.form.answer then self:OnAnswer(ret) end
        end)
    end
end

function FormView:OnShow(form)
    local panel = self.panel
    self.form, self.is_sent = form, false
    panel.root:SetSize(panel.root.Size.X, HEIGHT + LINE * #form.fields)
    panel:Write('Ribbon/Title', form.title)
    panel:Write('Message', form.message)
    panel:Write('Problem', '')
    panel:Button('Send', form.button, function() self:Send() end)
    for number = 1, math.max(#form.fields, #self.fields) do
        local part = self.fields[number] or self:NewField(number)
        part:SetActive('', form.fields[number])
        part:Write('Hint', form.fields[number] or '')
        part:Find('', CS.InputField).Kind = form.is_number and CS.InputKind.Number or form.is_secret and CS.InputKind.Password or CS.InputKind.Text
    end
    self.fields[1]:Find('', CS.InputField):Select()
end

function FormView:OnHide()
    self.is_sent = false
    for _, part in ipairs(self.fields) do part:Find('', CS.InputField).Content = '' end
end

function FormView:NewField(number)
    local part = self.panel:Copy('Fields/Field', 'Field' .. number)
    part:Find('', CS.InputField).Submitted:Add(function()
        if number < #self.form.fields then self.fields[number + 1]:Find('', CS.InputField):Select() else self.panel:Find('Send', CS.Button):Click() end
    end)
    self.fields[number] = part
    return part
end

function FormView:Send()
    local lines = {}
    for number, hint in ipairs(self.form.fields) do
        local field = self.fields[number]:Find('', CS.InputField)
        lines[number] = Words.Trim(field.Content)
        if lines[number] == '' and number <= (self.form.needed or number) then
            self.panel:Write('Problem', 'Please fill in: ' .. hint)
            return field:Select()
        end
    end
    self.is_sent = true
    self.form.send(table.unpack(lines))
end

function FormView:OnAnswer(ret)
    self.is_sent = false
    if ret > 0 then self.panel:Write('Problem', Words.Refusal(ret)) else self:Close() end
end

return FormView
