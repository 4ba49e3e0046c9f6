-- All guilds: to compare with, to apply to, and to add one to.
local News, Popup, Words = require 'guild/News', require 'part/Popup', require 'part/Words'
local Player = require 'part/Player'

local RanksPage = {}
RanksPage.__index = RanksPage

local BY_WEALTH, TYPING_SECONDS = 0, 0.25

function RanksPage.New(view, part)
    local self = setmetatable({ view = view, part = part, search = part:Find('Search', CS.InputField) }, RanksPage)
    self.list = part:List('List', function(cell, guild) self:Fill(cell, guild) end, { empty = 'No guild has such a name.' })
    self.order = part:Tabs('Order', { 'By wealth', 'By members' }, function() view:Renew() end)
    self.search.Submitted:Add(function() view:Renew() end)
    self.search.Changed:Add(function()
        view:StopTimer(self.typing)
        self.typing = view:After(TYPING_SECONDS, function() view:Renew() end)
    end)
    part:Button('Found', 'FOUND A GUILD', function()
        local question = { title = 'New guild', message = 'What shall it be called?', limit = 16, button = 'FOUND IT' }
        Popup.Text(question, function(name) Player.Avatar():OnCreateGuild(name, 0) end)
    end)
    view:HearOn(self, { FetchGuildRankTask = self.OnGuilds, ApplyGuildTask = function() self.list:Refresh() end })
    return self
end

function RanksPage:Show()
    self.part:SetActive('Found', self.view.guild == 0)
end

function RanksPage:Fetch()
    Player.Avatar():OnFetchGuildRank(self.order.number - 1, self.search.Content)
end

function RanksPage:OnGuilds(order, records)
    local guilds = {}
    for _, record in ipairs(records) do
        local size = ('%d of %d members'):format(record.MemberCnt, record.MemberMaxCnt)
        guilds[#guilds + 1] = {
            id = record.GuildId, place = record.Rank, name = record.Name, motto = record.Declaration,
            value = order == BY_WEALTH and 'Wealth ' .. Words.Gold(record.Value) or 'Members ' .. Words.Number(record.Value),
            size = record.VipLevelLimit > 0 and size .. ' · VIP ' .. record.VipLevelLimit or size,
        }
    end
    self.list:Show(guilds)
end

function RanksPage:Fill(cell, guild)
    local own = self.view.guild
    cell:Write('Place', guild.place)
    cell:WritePlain('Name', guild.name)
    cell:WritePlain('Motto', guild.motto)
    cell:Write('Value', guild.value)
    cell:Write('Size', guild.size)
    cell:SetActive('Apply', own == 0 or own == guild.id)
    if own ~= 0 then return cell:Button('Apply', 'YOURS') end
    -- No message says that an application was turned down, so it can always be made again; the server refuses one that still waits.
    cell:Button('Apply', News.applied[guild.id] and 'APPLIED' or 'APPLY', function()
        table.insert(News.asked, guild.id)
        Player.Avatar():OnApplyGuild(guild.id)
    end)
end

return RanksPage
