local News, Window = require 'guild/News', require 'part/Window'
local Player = require 'part/Player'

local GuildView = {}

function GuildView:OnInit()
    self.panel = Window.New(self, 'Guild')
    self.tabs = Window.Pages(self, {
        { 'Hall', 'guild/HallPage' }, { 'Members', 'guild/MembersPage' }, { 'Bag', 'guild/BagPage' }, { 'News', 'guild/NewsPage' },
        { 'Ranks', 'guild/RanksPage' },
    })
    for _, event in ipairs { 'ApplyAnswerPushTask', 'GuildKickOutPushTask', 'LeaveGuildTask', 'QueryRoleShowInfo' } do
        self:Hear(event, self.FollowMembership)
    end
    -- What others do changes every page.
    for _, event in ipairs { 'GuildKickOutPushTask', 'PushGuildDynamicMsgTask' } do self:Hear(event, self.Renew) end
    for _, event in ipairs { 'DynamicMsgGuildTask', 'PushGuildDynamicMsgTask', 'GuildChatPush', 'FetchMemberListTask' } do self:Hear(event, self.ShowMarks) end
end

function GuildView:OnShow()
    self.guild = nil
    self:FollowMembership()
end

function GuildView:IsPresident()
    return Player.Is(Player.Avatar().GuildPresident)
end

-- Who is in no guild sees only the list of them.
function GuildView:FollowMembership()
    local guild, president = Player.Avatar().Guild, Player.Avatar().GuildPresident
    if guild == self.guild and president == self.president then return end
    local tab = guild == 0 and 'Ranks' or guild ~= self.guild and 'Hall' or self.tabs.name
    self.guild, self.president = guild, president
    self.panel:SetActive('Tabs', guild ~= 0)
    self.panel:SetActive('Invitation', guild == 0)
    self.tabs:Choose(tab)
    self:ShowMarks()
end

function GuildView:ShowMarks()
    self.tabs:Mark('Members', News.Lines())
    self.tabs:Mark('News', News.Applications())
end

return GuildView
