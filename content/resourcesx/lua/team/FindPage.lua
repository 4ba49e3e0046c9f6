-- The teams that there are, for a player who has none.
local Lists, Player, Team, Views, Words = require 'Lists', require 'part/Player', require 'team/Team', require 'Views', require 'part/Words'

local FindPage = {}
FindPage.__index = FindPage

local ANY = { id = 0, name = 'All rooms', about = 'Every team' }

function FindPage.New(view, part)
    local page = setmetatable({ part = part }, FindPage)
    page.teams = part:List('Teams', FindPage.FillTeam, { empty = 'No team here yet. Be the first to create one!' })
    page.rooms = part:List('Rooms', Team.FillRoom, { choose = function() view:Renew() end })
    page.rooms:Show { ANY, table.unpack(Team.Rooms()) }
    part:Button('Buttons/Refresh', 'REFRESH', function() view:Renew() end)
    part:Button('Buttons/Create', 'CREATE TEAM', function() Views.Open(Views.TeamSetup, page:Room()) end)
    view:Hear('FetchGoldGroupList', function(_, teams) page:Take(teams) end)
    view:Hear('MyJoinGroupResult', view.Renew)
    return page
end

function FindPage:Open()
    self.rooms:Choose(self.rooms.number or 1)
end

function FindPage:Fetch()
    Player.Avatar():GetTeamList(self.rooms.chosen and self.rooms.chosen.id or ANY.id, false, true)
end

-- The chosen room, or else the first.
function FindPage:Room()
    return self.rooms.rows[math.max(2, self.rooms.number or 1)].id
end

function FindPage:Take(teams)
    self.teams:Show(Lists.Map(teams, function(team) return team:Clone() end))
end

function FindPage:Fill()
    local avatar = Player.Avatar()
    local target = avatar.TeamMatchTargetId
    self.part:Write('State', target ~= 0 and 'Looking for a team for ' .. Team.RoomName(target) .. '…' or '')
    if target ~= 0 then
        self.part:Button('Buttons/Match', 'STOP LOOKING', function() avatar:TeamRoleCancelMatch() end)
    else
        self.part:Button('Buttons/Match', 'MATCH ME', function() avatar:TeamRoleJoinMatch(self:Room()) end)
    end
end

function FindPage.FillTeam(cell, team)
    local avatar, count = Player.Avatar(), team.Members.Count
    for number = 1, Team.PLACES do
        local member, path = number <= count and team.Members[number - 1], 'Heads/Head' .. number
        cell:SetActive(path, member)
        if member then Team.Head(cell, path, member.MemberGuid, member.Level, member.MemberGuid == team.CaptainGuid) end
        if member and member.MemberGuid == team.CaptainGuid then
            cell:Write('Name', (team.IsGroup and 'Gold group of ' or 'Team of ') .. Words.Plain(member.Nickname, 18))
        end
    end
    cell:Picture('Icon', team.IsGroup and 'UI/Team/hammer' or 'UI/Team/team')
    cell:WritePlain('Description', team.Desc)
    cell:Write('About', ('%s · %s · %d of %d'):format(Team.RoomName(team.TargetId), Team.Levels(team.LvMin, team.LvMax), count, Team.PLACES))
    local why_not = Lists.Holds(team.ApplyGuids, avatar.Guid) and 'APPLIED' or count >= Team.PLACES and 'FULL'
    cell:Button('Apply', why_not or 'APPLY', not why_not and function() avatar:ApplyJoinTeam(team.TeamGuid) end)
end

return FindPage
