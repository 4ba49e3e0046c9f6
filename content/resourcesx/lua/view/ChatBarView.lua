local Channels, Markup, Seats = require 'chat/Channels', require 'chat/Markup', require 'table/Seats'
local Views, Words = require 'Views', require 'part/Words'

local ChatBarView = {}

local BUBBLE_SECONDS, BUBBLE_LETTERS, GUN_LENGTH = 5, 100, 170

function ChatBarView:OnInit()
    self.bubbles = {}
    self.is_lobby = CS.NylGameCore.Instance.SceneMgr.SceneDeploy.SceneType == CS.ZqSceneType.LobbyScene
    self.button = self:At(self.is_lobby and 'Strip' or 'Round')
    self.button:SetActive('', true)
    self.button:OnClick('', function() Views.Open(Views.Chat, not self.is_lobby and 'Here' or nil, not self.is_lobby) end)
    self:Hear('ReceiveChatMessage', function()
        if Channels.last.tab == 'Here' and Channels.last.sender then self:ShowBubble(Channels.last) end
    end)
    self:HearTogether({ 'ReceiveChatMessage' }, self.ShowNews)
    Channels.Changed = function() if self.is_shown then self:ShowNews() end end
end

function ChatBarView:OnShow()
    self:ShowNews()
end

function ChatBarView:ShowNews()
    local line, news = Channels.last, Channels.has_news
    -- The world is never quiet: it earns no mark.
    self.button:Mark('Mark', news.Guild or news.Team or self.is_lobby and news.Here)
    if not self.is_lobby then return end
    local speaker = line and line.sender and ('<color=#8fdcff>%s:</color> '):format(Words.Plain(line.name, 20)) or ''
    self.button:Find('Window/Words', CS.EmojiText).Content = line and speaker .. Markup.Rich(Words.Line(line.text, 52)) or 'Press Enter to chat.'
end

-- One bubble for each seat, over a near gun and under a far one.
function ChatBarView:ShowBubble(line)
    local seat = Views.IsOpen(Views.Table) and Seats.Of(line.sender)
    if not seat then return end
    local bubble = self.bubbles[seat] or self:Copy('Bubble', 'Bubble' .. seat)
    local words, group, root, is_near = bubble:Find('Words', CS.EmojiText), bubble:Find('', CS.Group), bubble.root, seat <= 2
    self.bubbles[seat], words.Content = bubble, Markup.Rich(Words.Line(line.text, BUBBLE_LETTERS))
    local size = words.PreferredSize
    root:SetSize(math.max(78, size.X + 48), size.Y + 34)
    root:SetAnchPivot(0.5, is_near and 0 or 1)
    root.Position = CS.NylUiMgr.Instance:GetViewTransform(Views.Table):Find('Table/Seat' .. seat .. '/Battery').Position
    root.AnchoredPosition = root.AnchoredPosition + CS.Vector2(0, is_near and GUN_LENGTH or -GUN_LENGTH)
    bubble:SetActive('Down', is_near)
    bubble:SetActive('Up', not is_near)
    root:KillTweens()
    group:KillTweens()
    root.LocalScale, group.Alpha = CS.Vector3.One * 0.6, 1
    root:ScaleTo(1, 0.2):Ease(CS.Ease.OutBack)
    group:FadeTo(0, 0.25):Delay(BUBBLE_SECONDS)
end

return ChatBarView
