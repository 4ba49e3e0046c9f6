local Channels, Markup = require 'chat/Channels', require 'chat/Markup'
local Part, Views, Words = require 'part/Part', require 'Views', require 'part/Words'

local ChatBarView = {}

local BUBBLE_SECONDS, BUBBLE_LETTERS = 5, 60

function ChatBarView:OnInit()
    self.bar, self.bubbles = Part.New(self.root), {}
    self.is_lobby = CS.NylGameCore.Instance.SceneMgr.SceneDeploy.SceneType == CS.ZqSceneType.LobbyScene
    self.button = self.bar:At(self.is_lobby and 'Strip' or 'Round')
    self.button:SetActive('', true)
    self.button:OnClick('', function() Views.Open(Views.Chat, not self.is_lobby and 'Here' or nil, not self.is_lobby) end)
    self:Hear('ReceiveChatMessage', function()
        if Channels.last.tab == 'Here' and Channels.last.sender then self:ShowBubble(Channels.last) end
        self.due = self.due or self:After(0, self.ShowNews)
    end)
    Channels.Changed = function() if self.is_shown then self:ShowNews() end end
end

function ChatBarView:OnShow()
    self:ShowNews()
end

function ChatBarView:ShowNews()
    local line, news = Channels.last, Channels.has_news
    self.due = nil
    -- The world is never quiet: it earns no mark.
    self.button:Mark('Mark', news.Guild or news.Team or self.is_lobby and news.Here)
    if not self.is_lobby then return end
    local speaker = line and line.sender and ('<color=#8fdcff>%s:</color> '):format(Words.Plain(line.name, 20)) or ''
    self.button:Find('Window/Words', CS.EmojiText).Content = line and speaker .. Markup.Rich(Words.Line(line.text, 52)) or 'Press Enter to chat.'
end

function ChatBarView:ShowBubble(line)
end

return ChatBarView
