/*
 * Feeds the client's trade and goal screens with made-up answers and checks that none of them
 * raises an error. For each entry of _pages the test opens the view, clicks the tab, sends several
 * rounds of lies for the messages listed there, lets the client draw some frames and closes the
 * view again. Errors gather in the fixture over the whole run and are judged once at the end, so
 * one run reports the faults of many pages.
 */
using Oxnyl.Engine;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

/// <summary>A server with other tables than the client's, or with none at all: unknown ids, absent records and impossible numbers break no screen.</summary>
public sealed class LyingServerTests
{
    /// <summary>
    /// Every fourth lie is a refusal, so 4 gives three accepted answers and one refused. With a
    /// smaller number no refusal would be sent.
    /// </summary>
    const int LiesOfAKind = 4;

    /// <summary>
    /// Must stand above _pages, which uses it: static fields are set in the order of the text, and
    /// further down it would still be null there.
    /// </summary>
    static readonly MsgId[] _tasks = [CcTaskSyncInfo, CcTaskFetchReceivableList, CcTaskReceive, CcTaskComplete, CcTaskDiscard];

    /// <summary>
    /// A view with several tabs has an entry for each of them; an empty Tab means that nothing is
    /// clicked. The messages are those that the page is fed with, and each must be known to
    /// Hearsay, or Lie cannot find its type.
    /// </summary>
    static readonly (int View, string Tab, MsgId[] Messages)[] _pages =
    [
        (43031, "Topup", [CbFetchBannedFunctionItem, CbRolePay, CcSyncPayComplete, BcNotifyBankruptcy, CbRoleChangeInfo, CcAccountWealthMigrate]),
        (43031, "VIP", [CbGetChargePrivilegeInfo, CbReceiveChargePrivilegeRewards]),
        (43031, "Envelopes", [CcRedpacketInfo, CcRedpacketDraw, CcRedpacketConvertInfo, CcRedpacketConvert]),
        (43031, "Luckydips", [CcItemLuckyDip, CcCoralDraw]),
        (43031, "Records", [CcRedpacketConvertRecord, CbQueryItemPresentRecord]),
        (240031, "Buy", [CbBourseGetOnSaleItem, CbBourseAddItemAttent, BcBourseItemNumChangeSync, CbGetBourseItemSellCount]),
        (240031, "Sell", [CbBourseGetSelfStallInfo, CbBourseActiveNewStall, CbBourseGetPartOnSaleItemByUid]),
        (240031, "Jobs", [CbGetPublishEmployerInfo, BcOpenEmployerPublish, BcOpenBeEmployeConfirm]),
        (240031, "Workers", [CbGetPublishBeemployeInfo]),
        (240031, "Mywork", [CbGetMyEmployerList, CbGetMyBeemployeList, CbGetEmployerApplyList, CbGetMyEmployerRecord]),
        (240031, "Records", [CbBourseGetSelfDealRecord]),
        (242031, "", [CbWarehouseAuth, CbWarehouseModifyPassword, CbWarehouseFetchInfo, CbWarehouseOperation, CbWarehouseTransfer, CbWarehouseTransferRecord,
            CbQueryRoleShowInfoSimple]),
        (300031, "Tasks", _tasks),
        (303031, "", _tasks),
        (300031, "Achievements", [CcGetFinishedAchievementList, CcAchievementFinished]),
        (300031, "Titles", [CcGetFinishedTitleList, CcTitleFinished, CcTitleExpired, CcTitleOperat, CcTitleIdSync]),
        (300031, "Elements", [CcGetElementDetail, CcElementOpration]),
        (301031, "Today", [BcActCompDataSync, BcActivenessAwardedSync, BcInfiTrialDataSync, CbGetWelfareData]),
        (302031, "Thebest", [CbGetRankList]),
        (302031, "Prizepools", [CbGetPrizePoolRankList]),
        (52031, "Signin", [CbGetWelfareData, CbWelfareSignIn, CbAdditionalSignIn, CbGetWelfareReward]),
        (52031, "Gifts", [CbGetWelfareData]),
        (52031, "Milestones", [CbGetWelfareData]),
        (52031, "Luckydip", [CbWelfareFetchDailyLuckyDipInfo, CbWelfareDailyLuckyDip, CbFetchKoiRecords]),
        (52031, "Friends", [CbGetWelfareData]),
        (52031, "Account", [CbGetWelfareData]),
    ];

    [Fact]
    public void No_answer_about_trade_or_goals_raises_an_error()
    {
        using var game = new ClientFixture(server: new() { Seed = 3, StoppedAt = DateTimeOffset.UtcNow });
        game.EnterLobby();
        // A fixed seed gives the same lies in each run, so that a failure can be repeated.
        var chance = new Random(12);
        var known = new Hearsay(Hearsay.IdsOf(game.Server.World.Tables));
        foreach (var (view, tab, messages) in _pages)
        {
            Views.Show(view);
            game.Await(view);
            if (tab != "")
                Part(view, "Panel/Tabs/" + tab).Object.GetComponent<Button>()!.Click();
            for (int i = 0; i < LiesOfAKind; i++)
            {
                // The whole group is sent before the client is waited for, so the page also meets
                // lies that do not fit each other.
                foreach (var id in messages)
                    Lie(id, isRefusal: i % 4 == 3);
                game.AwaitAnswers();
                // The frames run while the page is still open, so that an error in drawing the
                // false data shows up, too.
                game.RunFrames(5);
            }
            Views.Hide(view);
        }
        // A head picture that cannot be fetched has its one line.
        var errors = game.Errors.FindAll(error => !error.EndsWith("not an http or https address"));
        // Shows the first five lines of each error and drops repeats, since the same fault can
        // come back with every round.
        Assert.True(errors.Count == 0, string.Join('\n', errors.Select(error => string.Join(' ', error.Split('\n').Take(5))).Distinct()));

        void Lie(MsgId id, bool isRefusal)
        {
            // Decides both the type of the message and the way it is sent: Push for those listed
            // in ToGate, Tell for the others.
            bool isToGate = Hearsay.ToGate.TryGetValue(id, out var type);
            var message = new Lie(type ?? Hearsay.ToAvatar[id]).Tell(known, chance, change: 1).Message;
            // Clearing the field sets it to 0, which means success, so the client goes on to read
            // the false content. A message without such a field is left as it is.
            if (!isRefusal)
                message.Descriptor.FindFieldByName("ret")?.Accessor.Clear(message);
            game.OnServer((_, role) => (isToGate ? role.Push : (Action<MsgId, Google.Protobuf.IMessage>)role.Tell)(id, message));
        }
    }
}
