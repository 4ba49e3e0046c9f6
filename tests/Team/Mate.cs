/*
 * Joins a raw connection to a client-side Avatar, so that a test can play several team members at
 * once and compare each one's models with the server. Send and Listen settle the connection, store
 * what came in _heard and pass team messages on to the Avatar. AssertInStep then turns the models
 * back into server records and compares them under the world's lock. The bid desk lives in the
 * single shared Gate, so it is rebuilt from _heard for each comparison.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Teams;

/// <summary>One of several players: a connection of his own, whose messages go through the game's real handlers into models of his own.</summary>
sealed class Mate : IDisposable
{
    readonly LocalServer _server;
    /// <summary>
    /// Everything received since the start, in order. It is not cleared, because Count, Last and
    /// Desk look back over all of it.
    /// </summary>
    readonly Heard _heard = [];

    public Mate(LocalServer server, string device)
    {
        _server = server;
        Client = RawClient.Enter(server, device);
        // Listen passes on only messages addressed to this Guid, so the Avatar must carry the guid
        // the server gave at entry.
        Avatar = new Avatar(ZqAvatarType.Self) { Guid = Guid };
        lock (server.World.Sync)
            Role = server.World.Roles.Find(Guid)!;
    }

    public RawClient Client { get; }

    public Avatar Avatar { get; }

    public Oxnyl.Server.Role Role { get; }

    public long Guid => Client.RoleGuid;

    /// <summary>How often he has been sent this.</summary>
    public int Count(MsgId id) => _heard.Count(message => message.Id == id);

    /// <summary>
    /// The newest message of this id. At least one must have come, or the index from the end
    /// throws.
    /// </summary>
    public T Last<T>(MsgId id) where T : IMessage<T>, new() => _heard.All<T>(id)[^1];

    /// <returns>The error code that he is shown, or 0.</returns>
    public int Send(MsgId id, IMessage request)
    {
        int error = 0;
        // The error event is static and shared by all mates, so it is heard only during this call.
        // Codes come from two sides: those the handlers raise while Listen runs, and those listed
        // in Errors. If there are several, the last one noted is returned.
        Dbg.ErrorCodeOut += Note;
        Client.Call(id, request);
        Listen().Errors.ForEach(Note);
        Dbg.ErrorCodeOut -= Note;
        return error;

        void Note(int code) => error = code;
    }

    /// <summary>
    /// Sends a request that must succeed. Without a request an empty NoneReq goes out.
    /// </summary>
    public void Do(MsgId id, IMessage? request = null) => Assert.Equal(0, Send(id, request ?? new NoneReq()));

    /// <summary>
    /// The id stands on both sides of the comparison only so that a failure shows which message was
    /// meant.
    /// </summary>
    public void IsRefused(Enum why, MsgId id, IMessage? request = null) => Assert.Equal((id, why.Ret()), (id, Send(id, request ?? new NoneReq())));

    /// <summary>Takes in all that has come, and loads the scene where he is sent.</summary>
    public Heard Listen()
    {
        var heard = Client.Settle();
        _heard.AddRange(heard);
        // Messages about other entities or outside the team range stay in _heard but do not reach
        // the Avatar.
        foreach (var (id, _, body) in heard.Where(message => message.EntityId == Guid && IsOfTeams(message.Id)))
            Avatar.ClientEntityRPC((int)id, body);
        // Entering a room makes the server wait for the loaded report, and the report brings more
        // messages. The inner Listen has already stored those in _heard, so here they are only
        // added to the result.
        if (heard.Exists(message => message.Id == MsgId.CbPshEnterRoomResult))
        {
            Client.ReportLoaded();
            heard.AddRange(Listen());
        }
        return heard;
    }

    /// <summary>His team, his summary of it and his desk say what the server's do.</summary>
    public void AssertInStep()
    {
        // The desk is replayed before the lock is taken, so the Gate's handlers do not run while
        // the world is held.
        var desk = Desk();
        lock (_server.World.Sync)
        {
            var team = Team.Of(Role);
            var truth = team?.Describe();
            // Record leaves LastBidTime unset on its bid items, so it is set to 0 here to keep it
            // out of the comparison.
            foreach (var item in truth?.GroupExtendInfo?.BidItems ?? [])
                item.LastBidTime = 0;
            // Without a team both sides are null, which counts as equal. The time of an
            // application proves nothing here, since Record copies it from the server.
            Assert.Equal(truth, Record(Avatar.SelfTeamInfo));
            Assert.Equal(team?.IsInMatch, Avatar.SelfTeamInfo?.m_IsInMatch);
            // SimpleTeamData must be there even without a team, and then hold no mates and captain
            // 0.
            Assert.Equal(team?.Roles.Select(role => role.Guid) ?? [], Avatar.SimpleTeamData!.TeamMates);
            Assert.Equal(truth?.CaptainGuid ?? 0, Avatar.SimpleTeamData.m_CaptainGuid);
            var trueDesk = team?.Group?.Desk.Describe() ?? new();
            // Those who gave up are compared by the sum of their guids, so their order does not
            // matter. A team without a group is held against an empty desk.
            Assert.Equal(trueDesk.BidItems.Select(i => (i.ItemGuid, i.ItemCount, i.FinalNick, i.FinalPrice, i.IsBiding, i.IsSold, i.GiveupList.Sum())),
                desk.BidItems.Select(i => (i.ItemGuid, i.ItemCount, i.FinalNick, i.FinalPrice, i.IsBiding, i.IsSold, i.GiveUpList.Sum())));
            Assert.Equal(trueDesk.BidRecords.Select(r => (r.Index, r.RecordType, r.RoleGuid, r.Price)),
                desk.BidRecords.Select(r => (r.Index, (int)r.RecordType, r.RoleGuid, r.Price)));
        }
    }

    /// <summary>
    /// Closes only his connection; the server was handed in and stays with the caller.
    /// </summary>
    public void Dispose() => Client.Dispose();

    /// <summary>
    /// Takes the one sync message and a continuous range of ids, so it depends on the order of
    /// values in MsgId.
    /// </summary>
    static bool IsOfTeams(MsgId id) => id is MsgId.CcTeamDataSync or >= MsgId.CbCreateTeam and <= MsgId.BcTeamCaptainSummonShow;

    /// <summary>There is only one gate, so it hears all of his desk anew.</summary>
    BidDeskInfo Desk()
    {
        // Another mate's desk may still be in the Gate. It is emptied first, then his own desk
        // messages are replayed from the beginning in the order they came.
        Gate.Instance.CurBidDesk.Reset();
        foreach (var (id, _, body) in _heard.Where(message => message.Id is >= MsgId.BcBidItemSync and <= MsgId.BcGetBidDeskInfo))
            Gate.Instance.Receive(id, body);
        return Gate.Instance.CurBidDesk;
    }

    /// <summary>The model as the record that it stands for, all in the server's order.</summary>
    PbTeamInfo? Record(TeamInfo? team) => team == null ? null : new()
    {
        TeamGuid = team.m_Guid,
        TargetId = team.m_TargetId,
        Desc = team.m_Desc,
        LvMin = team.m_LvMin,
        LvMax = team.m_LvMax,
        IsGroup = team.m_IsGroup,
        CaptainGuid = team.m_CaptainGuid,
        Members =
        {
            team.m_Members.Select(entry => entry.Value).OrderBy(member => Turn(member.Guid)).Select(member => new PbTeamMemberInfo
            {
                MemberGuid = member.Guid,
                Nickname = member.Nickname,
                HeroId = member.HeroId,
                Level = member.Level,
                FightScore = member.FightScore,
                CurSceneId = member.CurSceneId,
                CurRoomId = member.CurRoomId,
                IsFollowing = member.IsFollowing,
                IsOnline = member.IsOnline,
                Site = member.Site,
                IsPrepared = member.IsPrepared,
                GroupMemberData = new() { IncomeRatio = member.m_GroupMemberData.IncomeRatio, BossProcess = { member.m_GroupMemberData.BossProcess } },
            }),
        },
        Applys =
        {
            team.m_Applys.Select(entry => new PbTeamApplyInfo
            {
                MemberGuid = entry.Value.Guid,
                Nickname = entry.Value.NickName,
                HeroId = entry.Value.HeroId,
                Level = entry.Value.Level,
                FightScore = entry.Value.FightScore,
                ApplyTime = Team.Of(Role)?.Applications.Find(application => application.MemberGuid == entry.Key)?.ApplyTime ?? 0,
            }),
        },
        SoulInfos = { team.SoulPartners.Select(pair => new PbTeamSoulUnitInfo { Sponsor = pair.Key, Reciver = pair.Value }).OrderBy(pair => Turn(pair.Sponsor)) },
        GroupExtendInfo = !team.m_IsGroup ? null : new()
        {
            FightScoreLimit = team.m_FightScoreLimit,
            IncomeAllocDefault = team.m_IncomeAllocDefalut,
            PurplePriceLimit = team.m_PurplePriceLimit,
            OrangePriceLimit = team.m_OrangePriceLimit,
            LordCount = team.m_LordCount,
            DepositeList = { team.m_DepostitItems.Select(entry => new PbGroupDepositeUnit { ItemId = entry.Key, GuidList = { entry.Value } }) },
            BidItems = { team.BidItems.Select(Record) },
        },
    };

    /// <summary>
    /// Turns one bid item of the model back into a server record, with its bids in the model's
    /// order. LastBidTime is left at 0, as AssertInStep expects.
    /// </summary>
    static PbGroupBidItemInfo Record(GroupBidItemInfo item) => new()
    {
        ItemGuid = item.ItemGuid,
        ItemId = item.ItemId,
        ItemCount = item.ItemCount,
        BossId = item.BossId,
        FloorPrice = item.FloorPrice,
        FinalOwner = item.FinalOwner,
        FinalPrice = item.FinalPrice,
        IsBiding = item.IsBiding,
        IsSold = item.IsSold,
        GiveUpList = { item.GiveUpList },
        BidRecords =
        {
            item.BidRecords.Select(bid => new PbGroupBidRecord
            {
                Index = bid.Index, RoleGuid = bid.RoleGuid, NickName = bid.NickName, Price = bid.Price, Final = bid.IsFinal, ForKnight = bid.IsForKnight,
            }),
        },
    };

    /// <summary>
    /// His place in the server's list, used as a sort key because the model's own order may differ.
    /// With roles 11, 12, 13 the guid 12 gives 1. An unknown guid gives the full count, 3, and so
    /// sorts last; without a team each guid gives 0.
    /// </summary>
    int Turn(long guid) => Team.Of(Role)?.Roles.TakeWhile(role => role.Guid != guid).Count() ?? 0;
}
