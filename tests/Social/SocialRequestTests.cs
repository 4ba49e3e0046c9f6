/*
 * Drives the avatar's own request methods against a running server and checks the outcome in the
 * client's contact lists or in the events it raises. The requests return before the server has
 * answered, so the tests poll through Await, which hurries the world on and pumps the client until
 * the answer shows. The other side is an inhabitant of the server's world or a second raw
 * connection. Steps start from the state the last one left, so their order matters.
 */
using System.Runtime.CompilerServices;
using Oxnyl.Tests.Net;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Social;

/// <summary>Each request of the avatar does on the server what its name says; an inhabitant is the other side.</summary>
public sealed class SocialRequestTests() : ConnectedTests(new() { StoppedAt = DateTimeOffset.UtcNow })
{
    static Avatar Self => Gate.Instance.PlayerAvatar!;

    [Fact]
    public void Contacts_come_and_go()
    {
        var contacts = Self.FriendMgr!;
        long finn = World.Roles.Inhabitants[0].Guid;
        Self.ChatWithStanger(finn);
        Await(() => contacts.RecentContacts.Talks.Count == 1);
        Self.RemoveFromRecentContacts(finn);
        Await(() => contacts.RecentContacts.Talks.Count == 0);
        Self.AddBlack(finn);
        Await(() => contacts.Blacks.Talks.Count == 1);
        Self.RemoveBlack(finn);
        Self.AddFriend(finn);
        // Two requests went out without a wait between them, so both effects are awaited here.
        Await(() => contacts.Friends.Talks.Count == 1 && contacts.Blacks.Talks.Count == 0);
        Self.RemoveFriend(finn);
        Await(() => contacts.Friends.Talks.Count == 0);

        using var applicant = RawClient.Enter(Server, "other");
        applicant.Call(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        Await(() => contacts.FriendApplys.Talks.Count == 1);
        Self.ClearFriendApply();
        Await(() => contacts.FriendApplys.Talks.Count == 0);

        // The founder tries both ways out, each on a group of its own; the list is empty again
        // before the next pass builds one.
        foreach (var end in (Action<long>[])[Self.ExitGroupContactTalk, Self.DestoryGroupContactTalk])
        {
            Self.BuildGroupContactTalk("Crew");
            Await(() => contacts.GroupContacts.Talks.Count == 1);
            var group = contacts.GroupContacts.Talks.Single().Value;
            Self.GroupTalkAllowMemberInviteSet(group.TalkGuid, true);
            Self.GroupContactTalkInvite(group.TalkGuid, finn);
            // The group was taken before these requests, so the wait ends only if the client
            // updates that same object.
            Await(() => group is { TalkName: "Crew", AllowMemberInvite: true, Members.Count: 2 });
            end(group.TalkGuid);
            Await(() => contacts.GroupContacts.Talks.Count == 0);
        }
    }

    [Fact]
    public void A_guild_is_described_and_found()
    {
        using var heard = new HeardEvents(EntityEventType.FetchGuildRankTask, EntityEventType.SearchMemberGuildTask, EntityEventType.QueryRoleShowInfo);
        Self.OnCreateGuild("Corals", 1);
        Self.OnEditGuildDeclaration("All welcome");
        Self.OnSetGuildVipLimit(2);
        Self.OnFetchGuildRank(1, "oral");
        Await(() => heard.Events.Count == 1);
        var row = Assert.Single((IEnumerable<PbGuildRankData>)heard.Last[1]);
        // It ranks second though it is the only row found: the rank is not its place among the
        // matches for "oral".
        Assert.Equal((2, Oxnyl.Server.Guild.Of(World.Roles.Find(Self.Guid)!)!.Id, "All welcome", 2), (row.Rank, row.GuildId, row.Declaration, row.VipLevelLimit));
        Self.OnSearchGuildMember(Self.UserId);
        Await(() => heard.Events.Count == 2);
        Assert.Equal(Self.Guid, ((GuildMemberSimpleInfo)heard.Last[0]).RoleGuid);
        // Capitals show that the search takes no account of case.
        Self.QueryRoleInfo(Self.Nickname.ToUpperInvariant(), ZqQueryPlayerSource.ViewInfo);
        Await(() => heard.Events.Count == 3);
        Assert.Equal((ZqQueryPlayerSource.ViewInfo, "Corals"), ((ZqQueryPlayerSource)heard.Last[0], ((PbRoleShowInfo)heard.Last[1]).FamilyName));
    }

    void Await(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "") => Wait.Until(condition, () =>
    {
        World.Hurry(TimeSpan.FromSeconds(0.5));
        Client.Pump();
    }, what);
}
