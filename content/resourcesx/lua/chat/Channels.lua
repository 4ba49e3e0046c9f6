-- The last lines of the chat channels, by the tab on which they stand.
local Markup, Player, Words = require 'chat/Markup', require 'part/Player', require 'part/Words'

local Types = CS.ZqChatChannelType

local Channels = {
    tabs = { 'World', 'Here', 'Guild', 'Team' },
    -- Where a line goes that is written on a tab.
    sends_to = { World = Types.World, Here = Types.Current, Guild = Types.Family, Team = Types.Team },
    lines = {}, has_news = {},
}

local MOST_KEPT, MOST_CACHED = 100, 200
local TAB_OF = { [Types.Current] = 'Here', [Types.RoomSystem] = 'Here', [Types.Family] = 'Guild', [Types.Team] = 'Team' }

local count = 0

function Channels.Forget(tab)
    Channels.lines[tab], Channels.has_news[tab] = {}, nil
end

-- Replaced by the bar, to hear when lines have been read.
function Channels.Changed() end

local function keep(tab, line)
    local lines = Channels.lines[tab]
    lines[#lines + 1] = line
    if #lines > MOST_KEPT then table.remove(lines, 1) end
end

-- The cache is the only way back into the pool, and the line has been copied.
local function give_back(cache, message)
    if not cache.AddMsgToCache then return end
    if cache.AllChatCache.Count >= MOST_CACHED then cache:ClearChatMsgChche() end
    cache.AllChatCache:Add(message)
    if cache.ChatCache:ContainsKey(message.ChannelType) then cache.ChatCache[message.ChannelType]:Add(message) end
end

-- What the game itself says stands on every tab.
function Channels.Add(avatar, message)
    local channel, sender = message.ChannelType, message.Sender
    count = count + 1
    local line = { key = count, sender = sender ~= 0 and sender or nil, name = Words.Line(message.SenderName, 40), tab = TAB_OF[channel] or 'World' }
    line.text, line.links = Markup.OfChannel(message.Content.Text, sender)
    if channel == Types.System then
        for _, tab in ipairs(Channels.tabs) do keep(tab, line) end
    else
        keep(line.tab, line)
        if not Player.Is(sender) then Channels.has_news[line.tab] = true end
    end
    Channels.last = line
    give_back(avatar.ChatData, message)
end

for _, tab in ipairs(Channels.tabs) do Channels.Forget(tab) end

return Channels
