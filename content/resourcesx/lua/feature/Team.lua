local Bids, Events, Goods, Notices = require 'team/Bids', require 'Events', require 'part/Goods', require 'part/Notices'
local Places, Popup, RollCall, Team = require 'Places', require 'part/Popup', require 'team/RollCall', require 'team/Team'
local PlayerCard, Views, Words = require 'friend/PlayerCard', require 'Views', require 'part/Words'
local Player, Room = require 'part/Player', require 'table/Room'

Views.Team, Views.TeamSetup, Views.TeamInvite = 320031, 321031, 322031
Views.TeamCall, Views.BidDesk, Views.TeamButton = 323031, 324031, 326031

local ICON = 'UI/Team/team'

Places.Add { name = 'Team', icon = ICON, side = 'Bottom', order = 60, view = Views.Team }

PlayerCard.AddButton {
    label = 'INVITE TO TEAM',
    when = function(info) return select(2, Team.Own()) and info.IsOnline and info.TeamGuid == 0 end,
    press = function(info)
        Player.Avatar():TeamInvitePlayer(info.Guid)
        Popup.Tip('Inviting ' .. Words.Plain(info.Nick) .. '…')
    end,
}

-- What the player has been told of: his team, its captain, and the lots by their guids.
local known = { lots = {} }

local function has_no_team() return not Team.Own() end

local function on_change()
    local team, is_captain = Team.Own()
    Places.SetNews('Team', Team.News())
    if known.team and not team then Popup.Tip('You are no longer in a team.') end
    if is_captain and known.team == team.m_Guid and not known.is_captain then Popup.Tip('You are the captain now.') end
    known.team, known.is_captain = team and team.m_Guid, is_captain
    -- Who has found a team looks for none, whether or not the servers say so.
    if team then Player.Avatar().TeamMatchTargetId = 0 end
end

for _, event in ipairs(Team.EVENTS) do Events.Hear(event, on_change) end

for event, call in pairs {
    TeamMatchChange = Team.OnSearch, TeamEnterBegin = RollCall.Begin, TeamEnterChange = RollCall.OnAnswers, TeamStillEnter = RollCall.AskCaptain,
    TeamEnterEnd = RollCall.Finish, TeamMemberChange = RollCall.OnMembers,
} do Events.Hear(event, call) end

for event, tip in pairs {
    MyHaveTeam = 'You are in a team now.', GoldGroupApplyResult = 'Your application is with the captain.',
    SwitchGroupResult = 'Your team is a gold group now.', MyDepositPayResult = 'Your deposit is paid.',
} do Events.Hear(event, function() Popup.Tip(tip) end) end

Events.Hear('MyJoinGroupResult', function(is_accepted)
    if not is_accepted then Popup.Tip('Your application was refused.') end
end)

Events.Hear('MyTeamInvitationResult', function(name, accepts)
    Popup.Tip(Words.Plain(name) .. (accepts and ' joins your team.' or ' does not join your team.'))
end)

Events.Hear('TeamMemberFollowCaption', function(follows)
    Popup.Tip(follows and 'You go wherever your captain goes.' or 'You no longer follow your captain.')
end)

Events.Hear('TeamInvitation', function(team, inviter, name)
    local function answer(accepts)
        return function() Player.Avatar():TeamInvitePlayerAnswer(team, inviter, accepts) end
    end
    -- By who asks: a team is quickly left and made anew.
    Notices.Add {
        icon = ICON, kind = 'team ' .. inviter, text = Words.Plain(name) .. ' invites you into a team.', yes = 'JOIN', no = 'REFUSE',
        accept = answer(true), decline = answer(false), is_stale = Team.Own,
    }
end)

Events.Hear('TeamCaptainSummonShow', function()
    Notices.Add {
        icon = ICON, kind = 'captain', text = 'Your captain calls you. Will you follow?', yes = 'FOLLOW', is_stale = has_no_team,
        accept = Team.GoToCaptain,
    }
end)

Events.Hear('OnTeamIntoEnter', function(name, scene, room)
    Notices.Add {
        icon = ICON, kind = 'captain', text = ('Your captain %s has gone to %s.'):format(Words.Plain(name), Words.Plain(scene)), yes = 'GO TOO',
        is_stale = has_no_team, accept = function() Room.Travel(function() CS.Gate.Instance:AnswerCaptainEnterScene(room) end) end,
    }
end)

Events.Hear('CustomBidChange', function(desk)
    local won, opened = {}, nil
    for _, item in ipairs(desk.BidItems) do
        local was_bidding = known.lots[item.ItemGuid]
        known.lots[item.ItemGuid] = item.IsBiding
        if was_bidding and item.IsSold then
            Popup.News(('<color=#5ce08a>Loot sold:</color> %s for %s gold. All who won it share that.'):format(
                Goods.Of(item.ItemId).title, Words.Gold(item.FinalPrice)))
            if Player.Is(item.FinalOwner) then won[#won + 1] = { item.ItemId, item.ItemCount } end
        end
        if item.IsBiding and not was_bidding then opened = item end
    end
    Popup.Rewards(won, 'Your bid has won')
    if not opened then return end
    Notices.Add {
        icon = ICON, kind = 'loot', text = Goods.Of(opened.ItemId).title .. ' is up for bids in your gold group.', yes = 'BID',
        accept = function() Views.Open(Views.BidDesk) end,
        is_stale = function() return Views.IsOpen(Views.BidDesk) or not Bids.Current(desk.BidItems) end,
    }
end)

return {
    -- His place may have been kept for him.
    OnLogin = function() Player.Avatar():GetSelfTeamInfo() end,
    OnEnterScene = function(scene)
        on_change()
        if scene.IsTable then Views.Open(Views.TeamButton) end
        RollCall.OnEnterScene(scene)
    end,
}
