/*
 * Checks the records behind the guides on both sides of the connection. A raw client asks the
 * server to store records and sees which requests it answers, and a full client shows how the
 * avatar takes over what the server sends.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.GameWorld;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Guide;

public sealed class GuideRecordTests
{
    const int Welcome = 270001, Guilds = 272001, LockCharm = 201001, Coral = 301001;

    /// <summary>
    /// A refusal is silence. Unknown ids, a record that is already kept, Guilds below the third
    /// level and an unsuitable quick item all bring no answer.
    /// </summary>
    [Fact]
    public async Task The_server_keeps_only_what_can_be()
    {
        await using var server = LocalServer.Start();
        using var client = RawClient.Enter(server, "new");

        Assert.Empty(Guide(404));
        Assert.Equal([Welcome], Assert.Single(Guide(Welcome)).Records);
        Assert.Empty(Guide(Welcome));
        Assert.Empty(Part(Guilds));
        // Set directly on the server's role, which is where the level is checked.
        server.World.Roles.Find(client.RoleGuid)!.Level = 3;
        Assert.Empty(Part(404));
        Assert.Equal([Guilds], Assert.Single(Part(Guilds)).Records);
        Assert.Empty(Ask<CC_QuickUseItemSync>(MsgId.CcQuickUseItemSync, new CC_QuickUseItemSetReq { QuickUseItemId = Coral }, MsgId.CcQuickUseItemSync));

        List<BC_NewbieGuideRecordsSync> Guide(int id) =>
            Ask<BC_NewbieGuideRecordsSync>(MsgId.CbAddNewbieGuideRecord, new CB_AddNewbieGuideRecordReq { RecordId = id }, MsgId.BcNewbieGuideRecordsSync);

        List<BC_ActivePartRecordsSync> Part(int id) =>
            Ask<BC_ActivePartRecordsSync>(MsgId.CbAddActivePartRecord, new CB_AddActivePartRecordReq { RecordId = id }, MsgId.BcActivePartRecordsSync);

        // Sends the request and collects the answers that have come once the server is quiet.
        // Welcome is asked for twice, so an answer to the first request must not turn up again in
        // the second list.
        List<T> Ask<T>(MsgId id, IMessage request, MsgId answer) where T : IMessage<T>, new()
        {
            client.Call(id, request);
            return client.Settle().All<T>(answer);
        }
    }

    [Fact]
    public void The_avatar_takes_whole_lists_and_the_item_that_the_server_confirms()
    {
        using var stage = new Stage();
        var me = ZqNetWork.Gate.Instance.PlayerAvatar!;
        var guides = me.NewbieGuideRecords!;
        Assert.Contains(Welcome, guides);
        // The list was fetched before the message, so it must be refilled in place, with order and
        // duplicates kept.
        stage.Tell(me.ID, MsgId.BcNewbieGuideRecordsSync, new BC_NewbieGuideRecordsSync { Records = { 3, 3, 7 } });
        Assert.Equal([3, 3, 7], guides);

        me.QuickUseItemSet(LockCharm);
        // Asking alone changes nothing; the value follows the server's answer.
        Assert.Equal(0, me.QuickUseItem);
        stage.Client.RunUntil(() => me.QuickUseItem == LockCharm);
        // Wiped on the client alone, so the value seen after the journey must come from the
        // server.
        me.QuickUseItem = 0;
        stage.Travel(Stage.Lobby);
        Assert.Equal(LockCharm, ZqNetWork.Gate.Instance.PlayerAvatar!.QuickUseItem);
        Stage.AssertNone(stage.Errors);
    }
}
