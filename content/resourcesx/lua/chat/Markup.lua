-- Another player's line as text to show: emoji count, his tags do not, and only a link that came as one can be clicked.
-- A link is { kind = 'item', owner, guid, id }, { kind = 'team', guid } or { kind = 'group', inviter, guid, name }.
local Goods, Words = require 'part/Goods', require 'part/Words'

local Markup = {}

local MOST_LETTERS, MOST_LINKS = 120, 3

-- How a link stands in the text.
function Markup.Label(link)
    if link.kind == 'item' then return '[' .. Goods.Of(link.id).name .. ']' end
    return link.kind == 'team' and '[Join my team]' or '[' .. Words.Plain(link.name, 16) .. ']'
end

-- A channel carries only text: the server writes the links at its end, each behind a letter that no player can send.
function Markup.OfChannel(text, sender)
    local links, at = {}, text:find('\31', 1, true)
    if not at then return Words.Line(text, MOST_LETTERS), links end
    for kind, guid, id in text:gmatch('\31(%a+):(%d+):?(%d*)') do
        guid, id = math.tointeger(tonumber(guid)), math.tointeger(tonumber(id))
        if guid and #links < MOST_LINKS and (kind == 'team' or kind == 'item' and id and id < 1 << 31) then
            links[#links + 1] = { kind = kind, owner = sender, guid = guid, id = id }
        end
    end
    return Words.Line(text:sub(1, at - 1), MOST_LETTERS), links
end

-- The same from a message of a talk, which has the links beside its text.
function Markup.OfTalk(content)
    local links, kinds = {}, CS.ZqChatLinkType
    for _, link in ipairs(content.Links) do
        local kind = link.ChatLinkType
        if #links == MOST_LINKS then break end
        links[#links + 1] = kind == kinds.Item and link.ItemGuid ~= 0 and { kind = 'item', owner = link.OwnerGuid, guid = link.ItemGuid, id = link.ItemId }
            or kind == kinds.TeamInvite and { kind = 'team', guid = link.TeamGuid }
            or kind == kinds.GroupChatInvite and { kind = 'group', inviter = link.InviterGuid, guid = link.TalkGuid, name = link.Name }
            or nil
    end
    return Words.Line(content.Text, MOST_LETTERS), links
end

-- For an EmojiText; the name of each link is its number. One whose label is missing comes at the end.
function Markup.Rich(text, links)
    local rest, rich = Words.Plain(text, MOST_LETTERS), ''
    for number, link in ipairs(links or {}) do
        local label = Markup.Label(link)
        local from, to = rest:find(label, 1, true)
        rich = ('%s%s<a href=%d><color=#ffe27a>%s</color></a>'):format(rich, from and rest:sub(1, from - 1) or rest .. ' ', number, label)
        rest = from and rest:sub(to + 1) or ''
    end
    return rich .. rest
end

-- What is sent along with a line.
function Markup.Record(link, index)
    local record = link.kind == 'item' and CS.ItemChatLinkInfo() or CS.TeamInviteChatLinkInfo()
    if link.kind == 'item' then record.OwnerGuid, record.ItemGuid, record.ItemId = link.owner, link.guid, link.id else record.TeamGuid = link.guid end
    record.Name, record.Index = Markup.Label(link):sub(2, -2), index
    return record
end

return Markup
