local Channels, News = require 'chat/Channels', require 'guild/News'
local Events, Places, Popup, Views = require 'Events', require 'Places', require 'part/Popup', require 'Views'
local Player = require 'part/Player'

Views.Guild = 346031

Places.Add { name = 'Guild', icon = 'UI/Icon/guild', side = 'Bottom', order = 50, view = Views.Guild }

local known_guild

-- Nothing of one guild stays for the next. What was written to the player while he was away has come before his first scene.
local function follow_membership()
    if known_guild and Player.Avatar().Guild ~= known_guild then
        News.Forget()
        Channels.Forget('Guild')
    end
    known_guild = Player.Avatar().Guild
    if Player.Is(Player.Avatar().GuildPresident) then Player.Avatar():OnGetDynamicMsg(0, 50) end
end

-- The replies bring their refusals to the scripts.
for _, event in ipairs {
    'CreateGuildTask', 'LeaveGuildTask', 'EditNoticeGuildTask', 'DeclarationGuildTask', 'SetVipLimitGuildTask', 'KickOutGuildTask', 'PresentGuildTask',
    'ApplyGuildTask', 'ApplyAnswerGuildTask', 'GuildChatTask', 'GuildChatPull',
} do
    Events.Hear(event, Popup.Refused)
end

for _, event in ipairs { 'DynamicMsgGuildTask', 'PushGuildDynamicMsgTask' } do
    Events.Hear(event, function(entries)
        for _, entry in ipairs(entries) do
            News.applications[entry.MsgId] = entry.Type == CS.GuildDynamicMsgType.Apply.Value and not entry.Operated or nil
        end
        News.Show()
    end)
end

Events.Hear('ApplyGuildTask', News.OnApplied)

-- The reply does not say which guild the new one is, but the founder's card does.
local has_founded = false

Events.Hear('CreateGuildTask', function(ret)
    if ret ~= 0 then return end
    has_founded = true
    Player.Avatar():QueryRoleInfo(tostring(Player.Avatar().Guid), CS.ZqQueryPlayerSource.ViewInfo)
end)

Events.Hear('QueryRoleShowInfo', function(_, card)
    local avatar = Player.Avatar()
    if not has_founded or not card or not Player.Is(card.Guid) then return end
    has_founded, avatar.Guild, avatar.GuildPresident = false, card.FamilyId, avatar.Guid
    follow_membership()
end)

Events.Hear('GuildChatPush', function(guid, _, _, lines)
    News.unread[guid] = (News.unread[guid] or 0) + lines.Count
    News.Show()
end)

-- Who has left cannot be read any more.
Events.Hear('FetchMemberListTask', function(members)
    local unread = {}
    for _, member in ipairs(members) do unread[member.RoleGuid] = News.unread[member.RoleGuid] end
    News.unread = unread
    News.Show()
end)

Events.Hear('ApplyAnswerPushTask', function(guild)
    if guild ~= 0 and guild ~= known_guild then Popup.Tip('Welcome to your guild!') end
    follow_membership()
end)

Events.Hear('GuildKickOutPushTask', function(guid)
    if Player.Is(guid) then Popup.Tip('You have been removed from your guild.') end
    follow_membership()
end)

Events.Hear('LeaveGuildTask', follow_membership)

return { OnLogin = follow_membership }
