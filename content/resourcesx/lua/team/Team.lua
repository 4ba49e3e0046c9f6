-- What the team's screens all ask of the game's model.
local Lists, Player, Press = require 'Lists', require 'part/Player', require 'Press'
local Room, Words = require 'table/Room', require 'part/Words'

local Team = {
    PLACES = 4,
    HIGHEST_LEVEL = 99,
    -- All that tells of a change in the player's team.
    EVENTS = {
        'CreateGroupTeam', 'QueryGroupInfo', 'TeamMemberChange', 'TeamAimChange', 'TeamMatchChange', 'MyMatchChange', 'TeamSoulmateChange', 'ChangeSlot',
        'SwitchGroupResult', 'TeamDepositChange', 'TeamBidChange', 'OnFollowingChange',
    },
}

-- The player's team, if he has one, and whether he is its captain.
function Team.Own()
    local avatar = Player.Avatar()
    local team = avatar and avatar.SelfTeamInfo
    return team, team ~= nil and Player.Is(team.m_CaptainGuid)
end

-- The team for which the player has begun a search for members. A whole record does not tell of it, and the servers may do so only once.
local searching

function Team.OnSearch()
    local team = Team.Own()
    if not team or not team.m_IsInMatch then searching = nil end
end

function Team.IsSearching(team)
    return team.m_IsInMatch or team.m_Guid == searching
end

-- Asks for what begins or ends it.
function Team.Search(team, begins, request)
    Press.Ask(request, function(is_refused)
        if not is_refused then searching = begins and team.m_Guid or nil end
        Press.Fetch(Press.answered)
    end)
end

-- Whether the player's captain is in another room.
function Team.IsApart(team)
    local captain, own = team:GetMember(team.m_CaptainGuid), team:GetMember(Player.Avatar().Guid)
    return captain and own and captain.CurRoomId > 0 and captain.CurRoomId ~= own.CurRoomId
end

function Team.GoToCaptain()
    local team = Team.Own()
    local function go() Player.Avatar():TeamMemberFollowCaption(true) end
    if team and Team.IsApart(team) then Room.Travel(go) else go() end
end

-- What waits for him: the number of applications, or loot.
function Team.News()
    local team, is_captain = Team.Own()
    if not team then return false end
    if is_captain and team.m_Applys.Count > 0 then return team.m_Applys.Count end
    for _, item in ipairs(team.BidItems) do
        if item.IsBiding then return true end
    end
    return false
end

-- One of the game's maps as a table.
function Team.Copy(map)
    local copy = {}
    for key, value in pairs(map) do copy[key] = value end
    return copy
end

-- In the order of their places.
function Team.Members(team)
    return Lists.Sorted(team.m_Members, 'Site')
end

function Team.NameOf(team, guid)
    local member = team:GetMember(guid)
    return member and Words.Plain(member.Nickname, 18) or 'A former member'
end

-- The rooms that teams can play in.
function Team.Rooms()
    return Lists.Map(Room.All(), function(room)
        if room.SceneID > 0 then return { id = room.UID, name = room.CopyTypeName, about = 'From level ' .. room.EnterLevel } end
    end)
end

function Team.FillRoom(cell, room)
    cell:Write('Name', room.name)
    cell:Write('About', room.about)
end

function Team.RoomName(id)
    local room = CS.Config_CopyType.GetData(id)
    return room and room.CopyTypeName or 'Unknown room'
end

function Team.Levels(lowest, highest)
    if highest < Team.HIGHEST_LEVEL then return ('Levels %d to %d'):format(lowest, highest) end
    return lowest > 1 and 'From level ' .. lowest or 'All levels'
end

-- ui/team/head
function Team.Head(part, path, guid, level, is_captain)
    part:HeadOf(path, guid, level)
    part:At(path):SetActive('Crown', is_captain)
end

-- A button that is only there when it has something to do.
function Team.Offer(part, path, label, call)
    part:SetActive(path, call)
    if call then part:Button(path, label, call) end
end

return Team
