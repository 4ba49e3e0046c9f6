using Oxnyl.Server;
using Oxnyl.Tests.Server;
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
            sea.World.Feature<TableGuests>().Bring(captain, room);
            teams.Join(teams.Found(captain, teams.Target(room.CopyId)!), sea.RoleOf(member));
        }

        member.Call(MsgId.CbTeamMemberFollowCaption, new BC_TeamMemberFollowCaptainReq { IsSetPosition = true });
        Assert.Equal(room.Id, member.Settle().One<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult).RoomId);
    }
}
