-- The player's own team: its places, and what he can do as its captain or as a member.
local Popup, Team, Views, Words = require 'part/Popup', require 'team/Team', require 'Views', require 'part/Words'
local Player = require 'part/Player'

local MembersPage = {}

local OFFLINE_ALPHA = 0.5

local function state_of(member)
    if not member.IsOnline then return 'Offline' end
    local scene = CS.Config_Scene.GetData(member.CurSceneId)
    local words = { scene and scene.SceneName or 'Online' }
    if member.IsFollowing then words[#words + 1] = 'Follows' end
    if member.IsPrepared then words[#words + 1] = '<color=#5ce08a>Ready</color>' end
    return table.concat(words, ' · ')
end

local function fill_member(card, team, member, partner)
    Team.Head(card, 'Head', member.Guid, member.Level, member.Guid == team.m_CaptainGuid)
    card:Find('', CS.Group).Alpha = member.IsOnline and 1 or OFFLINE_ALPHA
    card:WritePlain('Name', member.Nickname)
    card:Write('About', 'Strength ' .. Words.Number(member.FightScore))
    card:Write('State', state_of(member))
    card:SetActive('Partner', partner)
    if partner then card:Write('Partner/Name', Team.NameOf(team, partner)) end
end

local function fill_place(card, site, team, is_captain, member, own)
    local avatar, partners = Player.Avatar(), Team.Copy(team.SoulPartners)
    local is_other = member and member.Guid ~= own.Guid
    local name = member and Team.NameOf(team, member.Guid)
    card:SetActive('Own', member and not is_other)
    card:SetActive('Member', member)
    card:SetActive('Free', not member)
    card:Write('Free/Label', Team.IsSearching(team) and 'Looking for a player…' or 'Free place')
    if member then fill_member(card:At('Member'), team, member, partners[member.Guid]) end
    Team.Offer(card, 'Upper/Partner', 'SOUL MATE', is_other and partners[own.Guid] ~= member.Guid and function()
        Popup.Sure('Soul mate', 'A heart at your place will show your team that ' .. name .. ' is your soul mate.', 'CHOOSE',
            function() avatar:TeamSetSoulPartner(member.Guid) end)
    end)
    Team.Offer(card, 'Upper/Move', member and 'SWAP' or 'SIT HERE', (not member or is_other and is_captain) and function()
        avatar:TeamMemberChangeSite(own.Site, site)
    end)
    Team.Offer(card, 'Lower/Invite', 'INVITE', is_captain and not member and function() Views.Open(Views.TeamInvite) end)
    Team.Offer(card, 'Lower/Captain', 'CAPTAIN', is_captain and is_other and member.IsOnline and function()
        Popup.Sure('New captain', name .. ' will lead the team in your place.', 'HAND OVER', function() avatar:TransorTeamCaptain(member.Guid) end)
    end)
    Team.Offer(card, 'Lower/Kick', 'KICK', is_captain and is_other and function()
        Popup.Sure('Kick', 'Send ' .. name .. ' out of the team?', 'KICK', function() avatar:TeamKickMember(member.Guid) end)
    end)
end

local function fill_buttons(bar, team, is_captain, own)
    local avatar, has_place, is_searching = Player.Avatar(), team.m_Members.Count < Team.PLACES, Team.IsSearching(team)
    Team.Offer(bar, 'Advertise', 'ASK IN CHAT', is_captain and has_place and function()
        avatar:TeamFastInvite()
        Popup.Tip('Asking for members in the chat…')
    end)
    Team.Offer(bar, 'Match', is_searching and 'STOP LOOKING' or 'FIND MEMBERS', is_captain and has_place and function()
        Team.Search(team, not is_searching, function() if is_searching then avatar:TeamCancelMatch() else avatar:TeamJoinMatch() end end)
    end)
    Team.Offer(bar, 'Summon', 'SUMMON', is_captain and team.m_Members.Count > 1 and function()
        avatar:TeamCaptianSummon()
        Popup.Tip('You have called your team to you.')
    end)
    Team.Offer(bar, 'Join', 'GO TO CAPTAIN', Team.IsApart(team) and Team.GoToCaptain)
    Team.Offer(bar, 'Follow', own.IsFollowing and 'STOP FOLLOWING' or 'FOLLOW CAPTAIN', not is_captain and function()
        if own.IsFollowing then avatar:TeamMemberFollowCancel() else avatar:TeamMemberFollowCaption(false) end
    end)
    if is_captain then
        bar:Button('Go', 'SET OFF', function() avatar:TeamEnterRoomConfirm(true) end)
    else
        bar:Button('Go', own.IsPrepared and 'NOT READY' or 'READY', function() avatar:TeamMemberPrepare() end)
    end
end

function MembersPage.Fill(page, team, is_captain)
    local avatar, seated = Player.Avatar(), {}
    local own = team:GetMember(avatar.Guid)
    if not own then return end
    page:Write('Room', (team.m_IsGroup and 'Gold group for ' or 'Team for ') .. Team.RoomName(team.m_TargetId))
    page:WritePlain('About', Team.Levels(team.m_LvMin, team.m_LvMax) .. (team.m_Desc ~= '' and ' · ' .. team.m_Desc or ''))
    Team.Offer(page, 'Settings', 'SETTINGS', is_captain and function() Views.Open(Views.TeamSetup, team.m_TargetId) end)
    page:Button('Leave', 'LEAVE', function()
        Popup.Sure('Leave team', 'Do you really want to leave your team?', 'LEAVE', function() avatar:LeaveTeam() end)
    end)
    for _, member in pairs(team.m_Members) do seated[member.Site] = member end
    for site = 1, Team.PLACES do fill_place(page:At('Places/Place' .. site), site, team, is_captain, seated[site], own) end
    fill_buttons(page:At('Buttons'), team, is_captain, own)
end

return MembersPage
