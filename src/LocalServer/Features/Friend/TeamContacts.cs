using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What teams mean for chat and contacts: a call for members, mates to remember, and a line on the card.</summary>
public sealed class TeamContacts : Feature
{
    public TeamContacts(GameWorld world)
        : base(world)
    {
        var teams = world.Feature<Teams>();
        teams.Advertised += Advertise;
        teams.Left += Remember;
        world.Feature<RoleCards>().Describing += (role, info) =>
        {
            info.FightScore = FightValues.Of(role);
            if (Team.Of(role) is { } team)
                (info.TeamGuid, info.TeamMemberCount, info.TeamMemberMax) = (team.Guid, team.Members.Count, Team.Places);
        };
    }

    void Advertise(Role captain, Team team) => World.Feature<ChatChannels>().Say(captain, ZqChatChannelType.TeamBuild, new()
    {
        Text = $"Who comes along to {team.Target.CopyTypeName}?",
        Links = { ChatLinks.Link(ZqChatLinkType.TeamInvite, new PbTeamInviteChatLinkInfo { TeamGuid = team.Guid }) },
    });

    /// <summary>Those who stay remember him too: they will not meet him in the team when they leave it.</summary>
    void Remember(TeamMember left)
    {
        var (contacts, team) = (World.Feature<Contacts>(), left.Team);
        contacts.RememberTeam(left.Role, team.Target.UID, team.Roles);
        foreach (var mate in team.Roles)
            contacts.RememberTeam(mate, team.Target.UID, [left.Role]);
    }
}
