local Channels, Composer, Transcript = require 'chat/Channels', require 'chat/Composer', require 'chat/Transcript'

local ChatView = {}

local SLIDE_SECONDS = 0.18
local EMPTY = {
    World = 'Everybody reads what is written here.',
    Here = 'Those around you read what is written here.',
    Guild = 'Your guild reads what is written here.',
    Team = 'Your team reads what is written here.',
}

function ChatView:OnInit()
    self.drawer = self:At('Drawer')
    self.place = self.drawer.root.AnchoredPosition
    self.transcript = Transcript.New(self.drawer:At('Body/Transcript'))
    self.composer = Composer.New(self.drawer:At('Body/Composer'), function(text, links) self:Send(text, links) end, { idle = function() self:Close() end })
    self.tabs = self.drawer:Tabs('Tabs', Channels.tabs, function()
        self:ShowLines()
        self.composer:Select()
    end)
    self:OnClick('Drawer/Close', self.Close)
    self:OnClick('Beside', self.Close)
    self:HearTogether({ 'ReceiveChatMessage' }, self.ShowLines)
end

function ChatView:Appear()
    self.drawer.root:KillTweens()
    self.drawer.root.AnchoredPosition = self.place - CS.Vector2(400, 0)
    self.drawer.root:SlideTo(self.place, SLIDE_SECONDS):Ease(CS.Ease.OutQuad)
end

-- Who is in the middle of a game wants it back when he has had his say.
function ChatView:OnShow(tab, is_brief)
    self.is_brief = is_brief
    self.tabs:Choose(tab or self.tabs.name)
end

function ChatView:ShowLines()
    local tab = self.tabs.name
    Channels.has_news[tab] = nil
    for _, name in ipairs(Channels.tabs) do self.tabs:Mark(name, Channels.has_news[name]) end
    self.transcript:Show(Channels.lines[tab], { talk = tab, empty = EMPTY[tab] })
    Channels.Changed()
end

function ChatView:Send(text, links)
    CS.Gate.Instance:SendChatWithHyperlink(Channels.sends_to[self.tabs.name].Value, text, links)
    self.transcript.talk = nil
    if self.is_brief and self.tabs.name == 'Here' then self:Close() end
end

return ChatView
