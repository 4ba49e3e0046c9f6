/*
 * Checks that a player can team up with a captain who is one of the server's inhabitants and reach
 * his table. Each test starts its own fishing server, builds the team directly in the server's
 * world, and then reads what the member's connection is sent. Work on the world is done under
 * World.Sync, while the member's calls and Settle come after the lock is released.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Fishing;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Teams;

public sealed class InhabitantCaptainTests
{
    [Fact]
    public async Task A_member_can_go_to_the_table_where_one_of_the_servers_players_sits_as_his_captain()
    {
        await using var sea = new FishingFixture();
        var (room, member) = (sea.RoleOf(sea.Sit()).Room!, sea.Enter());
        lock (sea.World.Sync)
        {
            var (teams, captain) = (sea.World.Feature<Oxnyl.Server.Teams>(), sea.World.Roles.Inhabitants[0]);
            // The captain is seated first, so that following him has a room to lead to.
            sea.World.Feature<TableGuests>().Bring(captain, room);
            teams.Join(teams.Found(captain, teams.Target(room.CopyId)!), sea.RoleOf(member));
        }

        member.Call(MsgId.CbTeamMemberFollowCaption, new BC_TeamMemberFollowCaptainReq { IsSetPosition = true });
        Assert.Equal(room.Id, member.Settle().One<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult).RoomId);
    }

    [Fact]
    public async Task His_mates_are_shown_at_the_teams_table_before_its_fish()
    {
        await using var sea = new FishingFixture();
        var member = sea.Enter();
        var captain = sea.World.Roles.Inhabitants[0];
        lock (sea.World.Sync)
        {
            var teams = sea.World.Feature<Oxnyl.Server.Teams>();
            var target = sea.World.Tables.Rows<Oxnyl.Client.Config_CopyType>().First(row => teams.Target(row.UID) != null);
            var team = teams.Found(captain, target);
            teams.Join(team, sea.RoleOf(member));
            // The member is marked as prepared before the captain confirms the journey.
            Team.MemberOf(sea.RoleOf(member))!.IsPrepared = true;
            sea.World.Feature<TeamTravel>().Confirm(team.Captain, true);
        }
        // Takes in what the journey itself sent, so that the next Settle holds only what loading
        // the scene brings.
        member.Settle();

        member.ReportLoaded();
        var heard = member.Settle();
        Assert.Equal(captain.Guid, heard.One<PlayerEnter>(MsgId.CcPshOnPlayerEnterWorld).PlayerInfo.Guid);
        // Of the players and NPCs that enter, the first must be a player.
        Assert.Equal(MsgId.CcPshOnPlayerEnterWorld, heard.First(message => message.Id is MsgId.CcPshOnPlayerEnterWorld or MsgId.CcPshOnNpcEnterWorld).Id);
    }
}
