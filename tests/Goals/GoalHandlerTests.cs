/*
 * Feeds server messages straight into the client's two receivers, an Avatar made for the test and
 * the shared Gate, without a server or a screen. HeardEvents records as text what scripts are
 * told, and the tests compare that text together with the state the client keeps. Messages about
 * the player's own goals go to the avatar, while activities and rank lists go through Push to the
 * Gate. Because the Gate is one instance for the whole process, Dispose resets it after each test.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Goals;

/// <summary>What scripts hear of replies and pushes about goals and rewards, and what the client keeps.</summary>
public sealed class GoalHandlerTests : IDisposable
{
    readonly HeardEvents _events = new();
    readonly Avatar _avatar = new(ZqAvatarType.Self) { Guid = 11 };

    /// <summary>
    /// A row holds the message id, the message and the text expected from HeardEvents. A list is
    /// heard as its length in brackets, so two uids read "[2]", and a nested message is heard as
    /// its type name. Task replies raise one event per task id: ids 5 and 7 give two events. A
    /// failed discard without ids has no task to name and is heard as "error 2" instead. For
    /// elements OpType chooses the event: 0 unlock, 1 update, 2 wake-up, and 3 is heard as nothing.
    /// </summary>
    public static TheoryData<MsgId, IMessage, string> Messages => new()
    {
        { CcTaskSyncInfo, new CC_TaskSyncInfoResp(), "" },
        { CcTaskSyncInfo, new CC_TaskSyncInfoResp { TasksInprogress = { new PbTaskStateInfo() } }, "AvataSyncTask* PbTaskStateInfo" },
        {
            CcTaskFetchReceivableList, new CC_TaskFetchReceivableListResp { ReceivableTasks = { 4, 4 } },
            "AvatarTaskFetchReceivable* 4, AvatarTaskFetchReceivable* 4"
        },
        { CcTaskReceive, new CC_TaskReceiveResp { TaskId = 4, Ret = 3 }, "AvatarReceiveTask* 4 3" },
        { CcTaskComplete, new CC_TaskCompleteResp { TaskIds = { 5, 7 } }, "AvatarCompleteTask* 5 0, AvatarCompleteTask* 7 0" },
        { CcTaskDiscard, new CC_TaskDiscardResp { Ret = 2, TaskIds = { 9 } }, "AvatarDiscardTask* 9 2" },
        { CcTaskDiscard, new CC_TaskDiscardResp { Ret = 2 }, "error 2" },
        { CcGetFinishedAchievementList, new CC_GetAchievementListResp(), "GetAchievementList [0]" },
        { CcAchievementFinished, new CC_AchievementFinished { UidList = { 1, 2 } }, "AchievementFinished [2]" },
        { CcGetFinishedTitleList, new CC_TitleListResp(), "GetTitleList [0]" },
        { CcTitleFinished, new CC_TitleFinished { UidList = { 1 } }, "TitleFinished [1]" },
        { CcTitleExpired, new CC_TitleExpired { UidList = { 1 } }, "TitleExpired [1]" },
        { CcTitleOperat, new CC_TitleOperateResp { TitleUid = 7 }, "EquipTitleSucceed 7" },
        { CcTitleOperat, new CC_TitleOperateResp { TitleUid = -1 }, "UnEquipTitleSucceed" },
        { CcGetElementDetail, new CC_GetElementDetailResp { SkillList = { 3 } }, "GetElementDetail [0] [1]" },
        { CcElementOpration, new CC_ElementOpResp { Element = new() }, "ElementUnlock PbElementData" },
        { CcElementOpration, new CC_ElementOpResp { OpType = 1, Element = new() }, "ElementUpdate PbElementData" },
        { CcElementOpration, new CC_ElementOpResp { OpType = 2, Element = new(), UnlockSkill = 8 }, "ElementWakeUp PbElementData 8" },
        { CcElementOpration, new CC_ElementOpResp { OpType = 3 }, "" },
        { CbGetWelfareData, new BC_GetWelfareDataResp { WelfareData = new() }, "GetWelfareData PbWelfareData" },
        { CbGetWelfareReward, new BC_GetWelfareRewardResp { Type = ZqWelfareType.Online }, "GetWelfareReward Online [0]" },
        { CbWelfareSignIn, new BC_WelfareSignInResp { SignInData = new() }, "WelfareSignIn PbSignInData" },
        { CbAdditionalSignIn, new BC_AdditionalSignInResp { SignInData = new() }, "AdditionalSignIn PbSignInData" },
        { CbWelfareCdKey, new BC_WelfareCdKeyResp { Ret = 5 }, "WelfareCdKeyReward 5" },
        { CbWelfareBindMobilePhone, new CB_WelfareBindMobilePhoneResp { Ret = 5 }, "WelfareBindingMobile 5" },
        { CbRealIdentityAuthenticate, new CB_RealIdentityAuthenticateResp { Authenticated = true }, "RealIdentityAuth 0 True False" },
        { CbBindOpenAccount, new CB_BindOpenAccountResp { Ret = 5 }, "BindOpenAccount 5" },
        { CbBindIntroducer, new CB_BindIntroducerResp { Ret = 5 }, "BindIntroducer 5" },
        { CbWelfareSocialShare, new CB_WelfareSocialShareResp(), "WelfareSocialShare" },
        { CbWelfareFetchDailyLuckyDipInfo, new CB_WelfareFetchDailyLuckyDipInfoResp(), "FetchDailyLuckyDipInfo [0]" },
        { CbWelfareDailyLuckyDip, new CB_WelfareDailyLuckyDipResp { Index = 3 }, "DailyLuckyDip 3" },
        { CbWelfareDailyLuckyDip, new CB_WelfareDailyLuckyDipResp { Ret = 5 }, "error 5" },
        { CbFetchKoiRecords, new CB_FetchKoiRecordsResp { Start = 10 }, "FetchKoiRecords 10 [0]" },
        { CbFetchKoiRecords, new CB_FetchKoiRecordsResp { Ret = 5 }, "error 5" },
    };

    /// <summary>
    /// xUnit makes a new instance of the class for each test case and disposes it afterwards, so
    /// this runs between the rows of the theory as well.
    /// </summary>
    public void Dispose()
    {
        _events.Dispose();
        Gate.Instance.Reset();
    }

    /// <summary>
    /// The rows carry protobuf messages, which xUnit cannot serialize for its list of cases, so
    /// they are enumerated when the test runs and not at discovery.
    /// </summary>
    [Theory]
    [MemberData(nameof(Messages), DisableDiscoveryEnumeration = true)]
    public void Scripts_hear_each_message(MsgId id, IMessage message, string heard)
    {
        _avatar.Receive(id, message);
        // TitleId must stay 0 even for the reply that says title 7 was equipped: that reply only
        // raises an event.
        Assert.Equal((heard, 0), (_events.Take(), _avatar.TitleId));
    }

    [Fact]
    public void Only_the_push_changes_the_worn_title()
    {
        _avatar.Receive(CcTitleIdSync, new CC_TitleIdSync { TitleId = 7 });
        Assert.Equal(("TitleIdSync 7", 7), (_events.Take(), _avatar.TitleId));
    }

    [Fact]
    public void Activities_are_merged_until_the_next_login()
    {
        var gate = Gate.Instance;
        var data = gate.ActivityData = new();
        // A new ActivityData starts the trial at level 1, which tells it apart from the 0 expected
        // after the reset.
        Assert.Equal((1, 1), (data.InfiTrialData.TopLevel, data.InfiTrialData.CurLevel));
        // Of the ids 5, 0 and 7 only 5 is stored: neither the 0 nor the 7 behind it makes an
        // entry.
        Push(BcActCompDataSync, Completed(30, count: 1, 5, 0, 7));
        var unit = Assert.Single(data.ActCompleteDatas).Value;
        // The unit fetched above is updated in place, so the held reference shows the new count of
        // 2.
        Push(BcActCompDataSync, Completed(40, count: 2, 5));
        // A push without units is ignored as a whole, so the total stays at 40 and does not become
        // 50.
        Push(BcActCompDataSync, Completed(50, count: 3));
        Push(BcActivenessAwardedSync, new BC_ActivenessAwardedSync { AwardNodes = { 1 } });
        // The later list of nodes replaces the earlier one, order included, and the total of 99 in
        // this push is not taken over.
        Push(BcActivenessAwardedSync, new BC_ActivenessAwardedSync { TotalActiveness = 99, AwardNodes = { 3, 2 } });
        Assert.Equal((40, 5, 2), (data.TotalActiveness, unit.ActivityId, unit.CompletedCount));
        Assert.Equal([3, 2], data.ActivenessAwarded);

        Push(CcActivityDoneCount, Done(5, resets: false));
        // ResetAll clears the counts before its own entry is stored, so activity 5 falls back to
        // 0, 6 has 4, and 7 is added to it by the next push.
        Push(CcActivityDoneCount, Done(6, resets: true));
        Push(CcActivityDoneCount, Done(7, resets: false));
        Assert.Equal([0, 4, 4], ((int[])[5, 6, 7]).Select(gate.GetActivityDailyDoneCount));
        // These pushes change data only; scripts are told nothing.
        Assert.Equal("", _events.Take());

        gate.Reset();
        // The values are read through the reference taken before the reset, so Reset must empty
        // that same object. The trial level goes to 0 here, not to the 1 of a new object.
        Assert.Equal((0, 0, 0, 0, 0),
            (data.TotalActiveness, data.ActCompleteDatas.Count, data.ActivenessAwarded.Count, data.InfiTrialData.TopLevel, gate.GetActivityDailyDoneCount(6)));

        static BC_ActivityCompDataSync Completed(int total, int count, params int[] ids) =>
            new() { TotalActiveness = total, ActCompUnits = { ids.Select(id => new PbActivityCompUnit { ActivityId = id, CompletedCount = count }) } };

        static CC_ActivityDoneCountSync Done(int id, bool resets) =>
            new() { ResetAll = resets, ActivityList = { new PbActivityDoneCountInfo { ActivityId = id, DoneCount = 4 } } };
    }

    [Fact]
    public void A_rank_list_that_was_handed_out_keeps_its_rows()
    {
        // A rank of -1 must pass through unchanged, and 1L << 60 would be lost in an int.
        Push(CbGetRankList,
            new BC_GetRankResp { Type = ZqRankType.GambleGold, RankList = { new PbRankRowData { Rank = -1, RoleName = "Finn", Value = 1L << 60 } } });
        var first = RankMgr.Instance.GetRankList(ZqRankType.GambleGold);
        // The second reply is empty. If it cleared the stored list and did not put a new one in
        // its place, the rows held in first would vanish.
        Push(CbGetRankList, new BC_GetRankResp { Type = ZqRankType.GambleGold });
        Push(CbGetPrizePoolRankList, new CB_GetPrizePoolRankListResp { Type = ZqPrizePoolRankType.WinGoldDaily, PrizePool = 9, TimeLeft = 8 });
        Assert.Equal("RankList* GambleGold [1], RankList* GambleGold [0], PrizePoolRankTask* 3 9 8 [0] [0]", _events.Take());
        Assert.Equal((-1, "Finn", 1L << 60), (first[0].Rank, first[0].NickName, first[0].Value));
    }

    static void Push(MsgId id, IMessage message) => Gate.Instance.Receive(id, message);
}
