-- ui/friend/talk
local Composer, Transcript = require 'chat/Composer', require 'chat/Transcript'

local TalkPane = {}
TalkPane.__index = TalkPane

local BUTTONS = { 'First', 'Second', 'Third' }

-- The arguments after the part are the composer's.
function TalkPane.New(part, send, options)
    local self = setmetatable({ part = part, transcript = Transcript.New(part:At('Open/Transcript')) }, TalkPane)
    self.composer = Composer.New(part:At('Open/Composer'), function(text, links)
        -- Who writes wants to see his line.
        self.transcript.talk = nil
        send(text, links)
    end, options)
    return self
end

function TalkPane:ShowNobody(text)
    self.talk = nil
    self.part:SetActive('Open', false)
    self.part:SetActive('Nobody', true)
    self.part:Write('Nobody/Label', text)
end

-- what: talk (its id), name, lines, older, empty, is_mute, and buttons as { { label, call }, ... } from the right.
function TalkPane:Show(what)
    self.part:SetActive('Nobody', false)
    self.part:SetActive('Open', true)
    self.part:SetActive('Open/Composer', not what.is_mute)
    self.part:WritePlain('Open/Name', what.name)
    for number, name in ipairs(BUTTONS) do
        local path, button = 'Open/Buttons/' .. name, what.buttons[number]
        self.part:SetActive(path, button)
        if button then self.part:Button(path, button[1], button[2]) end
    end
    -- What was begun for one must not go to another.
    if what.talk ~= self.talk then self.composer:Clear() end
    self.talk = what.talk
    self.transcript:Show(what.lines, what)
end

-- Leads the keyboard to the open talk.
function TalkPane:Select()
    if self.talk then self.composer:Select() end
end

return TalkPane
