local Window, Words = require 'part/Window', require 'part/Words'

local AskTextView = {}

local LETTERS, DIGITS = 40, 15

function AskTextView:OnInit()
    self.panel = Window.New(self)
    self.field = self.panel:Find('Field', CS.InputField)
    self.field.Changed:Add(function() self.panel:Write('Problem', '') end)
    self.field.Submitted:Add(function() self:Answer() end)
end

function AskTextView:OnShow(question, call)
    self.question, self.call = question, call
    self.panel:Write('Ribbon/Title', question.title or 'Please enter')
    self.panel:Write('Message', question.message or '')
    self.panel:Write('Field/Hint', question.hint or '')
    self.panel:Button('Confirm', question.button or 'OK', function() self:Answer() end)
    self.field.Content = ''
    self.field.Kind = CS.InputKind[question.is_secret and 'Password' or question.is_number and 'Number' or 'Text']
    self.field.Limit = question.limit or question.is_number and DIGITS or LETTERS
    self.field.Content = tostring(question.text or '')
    self.panel:Write('Problem', question.problem or '')
    self.field:Select()
end

-- A password does not stay behind.
function AskTextView:OnHide()
    self.field.Content, self.call = '', nil
end

-- The answer, and what is wrong with it.
function AskTextView:Read()
    local question, answer = self.question, self.field.Content
    if question.is_number then
        local least, most = question.least or 1, question.most or math.maxinteger
        answer = math.tointeger(tonumber(answer))
        if not answer then return nil, 'Please enter a number' end
        if answer < least then return nil, 'The least is ' .. Words.Number(least) end
        if answer > most then return nil, 'The most is ' .. Words.Number(most) end
    else
        if not question.is_secret then answer = Words.Trim(answer) end
        if answer == '' and not question.may_be_empty then return nil, 'Please enter something' end
    end
    return answer, question.check and question.check(answer)
end

function AskTextView:Answer()
    local call = self.call
    if not call then return end
    local answer, problem = self:Read()
    if problem then
        self.panel:Write('Problem', problem)
        return self.field:Select()
    end
    self:Close()
    call(answer)
end

return AskTextView
