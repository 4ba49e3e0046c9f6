local Channels, News = require 'chat/Channels', require 'guild/News'
local Events, Places, Popup, Views, Words = require 'Events', require 'Places', require 'part/Popup', require 'Views', require 'part/Words'

Views.Guild = 346031

Places.Add { name = 'Guild', icon = 'UI/Icon/guild', side = 'Bottom', order = 50, view = Views.Guild }

local known_guild

local function avatar() return CS.Gate.Instance.PlayerAvatar end

-- Nothing of one guild stays for the next.
local function follow_membership()
    if avatar().Guild ~= known_guild then
        News.Forget()
        if known_guild then Channels.Forget('Guild') end
    end
    known_guild = avatar().Guild
    if avatar().GuildPresident == avatar().Guid then avatar():OnGetDynamicMsg(0, 50) end
end

-- The replies bring their refusals to the scripts.
for _, event in ipairs {
    'CreateGuildTask', 'LeaveGuildTask', 'EditNoticeGuildTask', 'DeclarationGuildTask', 'SetVipLimitGuildTask', 'KickOutGuildTask', 'PresentGuildTask',
    'ApplyGuildTask', 'ApplyAnswerGuildTask', 'GuildChatTask', 'GuildChatPull',
} do
    Events.Hear(event, function(ret)
        if ret > 0 then Popup.Tip(Words.Refusal(ret)) end
    end)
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
    if guid == avatar().Guid then Popup.Tip('You have been removed from your guild.') end
    follow_membership()
end)

Events.Hear('LeaveGuildTask', follow_membership)

return {
    OnLogin = follow_membership,
    OnLogout = function()
        known_guild = nil
        News.Forget()
    end,
}
