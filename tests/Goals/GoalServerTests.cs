/*
 * Tests the server's rules for tasks, titles, ranks, elements, activeness, the trial and rewards
 * through a RawClient, which speaks in messages and has no screen. Deeds such as catches are
 * reported straight to the World under its lock, requests go through Call or Ask, and the tests
 * compare replies and error codes with the role's gold, gems and bag. The clock is set to a fixed
 * noon and Pass moves it on, so tests reach midnight by adding hours. A new player has 20,000
 * gold, and many expected amounts build on that.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Goals;

/// <summary>The server's rules for goals and rewards.</summary>
public sealed class GoalServerTests : ServerFixture
{
    const int Reef = 5001028, ReefScene = 2001, Clownfish = 1027, Coral = 301001;

    readonly RawClient _client;

    /// <summary>It begins at noon on a Saturday.</summary>
    public GoalServerTests()
        : base(new() { StoppedAt = new DateTimeOffset(2026, 1, 3, 12, 0, 0, TimeSpan.Zero), Seed = 3 })
    {
        World.Feature<TableGuests>().AreWelcome = false;
        _client = Keep(RawClient.Enter(Server, "mine"));
    }

    /// <summary>
    /// Looked up anew at each use, as are the values read from it, so a check sees the role as it
    /// is at that moment.
    /// </summary>
    Oxnyl.Server.Role Role => World.Roles.Find(_client.RoleGuid)!;

    /// <summary>
    /// Each read is a request to the server; the last reply is taken, being the newest.
    /// </summary>
    PbWelfareData Welfare => Call(CbGetWelfareData, new CB_GetWelfareDataReq()).All<BC_GetWelfareDataResp>(CbGetWelfareData)[^1].WelfareData;

    [Fact]
    public void A_task_counts_what_it_names_pays_once_and_leads_to_the_next()
    {
        // Task 2 cannot be accepted while task 1, which leads to it, is unfinished.
        Assert.Equal(GoalError.NotOffered.Ret(), Receive(2));
        Catch(4);
        Assert.Equal(GoalError.NotDone.Ret(), Complete(1));
        Catch(1);
        // The tuple is evaluated from left to right, so the gold is read after both claims and
        // shows one payment of 500.
        Assert.Equal((0, GameError.AlreadyCollected.Ret(), 20_500), (Complete(1), Complete(1), Role.Gold));

        Assert.Equal(0, Receive(2));
        Catch(29);
        // Giving up at 29 of 30 throws the progress away. If it were kept, the single catch after
        // accepting again would complete the task; 29 more are needed.
        Call(CcTaskDiscard, new CC_TaskDiscardReq { TaskId = 2 });
        Assert.Equal(0, Receive(2));
        Catch(1);
        Assert.Equal(GoalError.NotDone.Ret(), Complete(2));
        Catch(29);
        Assert.Equal((0, 0), (Complete(2), Receive(3)));
        // Fifteen of fish 2027 leave the task undone, and fifteen Clownfish then complete it.
        Catch(15, fish: 2027);
        Assert.Equal(GoalError.NotDone.Ret(), Complete(3));
        Catch(15);
        Assert.Equal(0, Complete(3));

        // Neither a trigger with the right number nor the end of a talk for task 11 completes task
        // 21. It takes the end of its own talk, named by both ids.
        Call(CcTriggerComplete, new CC_TriggerComplete { TriggerId = 300069 });
        Call(CcTaskTalkEnd, new CC_TaskTalkEnd { TaskId = 11, TalkId = 0 });
        Assert.Equal(GoalError.NotDone.Ret(), Complete(21));
        Call(CcTaskTalkEnd, new CC_TaskTalkEnd { TaskId = 21, TalkId = 300069 });
        Assert.Equal(0, Complete(21));

        int Receive(int id) => Call(CcTaskReceive, new CC_TaskReceiveReq { TaskId = id }).One<CC_TaskReceiveResp>(CcTaskReceive).Ret;

        int Complete(int id) => Call(CcTaskComplete, new CC_TaskCompleteReq { TaskId = id }).One<CC_TaskCompleteResp>(CcTaskComplete).Ret;
    }

    [Fact]
    public void The_best_of_a_day_gets_his_share_by_mail_and_a_title_that_others_see_until_it_runs_out()
    {
        const int Champion = 7;
        using var other = RawClient.Enter(Server, "other");
        // The title cannot be worn before it has been won.
        Assert.Equal([GoalError.NoSuchTitle.Ret()], Call(CcTitleOperat, new CC_TitleOperateReq { TitleUid = Champion }).Errors);
        // 70,000 against 30,000 puts this client first and the other one second.
        Do(new Deed(DeedKind.Catch, 70_000, Clownfish));
        lock (World.Sync)
            World.Report(World.Roles.Find(other.RoleGuid)!, new Deed(DeedKind.Catch, 30_000, Clownfish));
        var today = Pool(ZqPrizePoolRankType.WinGoldDaily);
        // Saturday noon is 12 hours from the end of the day and 36 from the end of the week, at
        // midnight before Monday.
        Assert.Equal((5100, 12 * 3600, 36 * 3600), (today.PrizePool, today.TimeLeft, Pool(ZqPrizePoolRankType.WinGoldWeekly).TimeLeft));
        // The first gets 40 percent of the pool of 5100, which is 2040, and the second 25 percent,
        // which is 1275.
        Assert.Equal([(_client.RoleGuid, 2040), (other.RoleGuid, 1275)], today.RankList.Select(line => (line.RoleGuid, line.Prize)));

        // It is now one o'clock on Sunday: the day's list is closed, paid and moved to
        // RankListPrev, while the week's list still holds both players.
        Pass(hours: 13);
        Assert.Contains(new Goods(1001, 2040), World.Feature<MailFeature>().Waiting(Role));
        Assert.Equal((0, 2), (Pool(ZqPrizePoolRankType.WinGoldDaily).RankList.Count, Pool(ZqPrizePoolRankType.WinGoldWeekly).RankList.Count));
        Assert.Equal(today.RankList, Pool(ZqPrizePoolRankType.WinGoldDaily).RankListPrev);
        Call(CcTitleOperat, new CC_TitleOperateReq { TitleUid = Champion });
        Assert.Equal(Champion, OnCard());
        // This leads past the following midnight as well, so the title won for one day has run
        // out, and with it the title on the card.
        Pass(hours: 25);
        Assert.Equal([Champion], _client.Settle().One<CC_TitleExpired>(CcTitleExpired).UidList);
        Assert.Equal(0, OnCard());

        // Goes by Ask, so the reply is looked for among what the client has heard once it has
        // settled.
        CB_GetPrizePoolRankListResp Pool(ZqPrizePoolRankType type) =>
            Ask(CbGetPrizePoolRankList, new CB_GetPrizePoolRankListReq { Type = type }).One<CB_GetPrizePoolRankListResp>(CbGetPrizePoolRankList);

        // Asked by the other client, so the title is checked as other players see it.
        int OnCard()
        {
            other.Call(CbQueryRoleShowInfo, new CB_QueryRoleShowInfoReq { Key = Role.Name });
            return other.Settle().One<BC_QueryRoleShowInfoResp>(CbQueryRoleShowInfo).RoleShowInfo.TitleId;
        }
    }

    [Fact]
    public void The_rank_of_a_class_holds_its_own_heroes_only()
    {
        // The type is set directly on the role under the lock, as the world is shared with the
        // server.
        lock (World.Sync)
            Role.RoleType = (int)ZqHeroType.Archer;
        Assert.Equal([Role.Guid], Ranked(ZqRankType.ArcherFightForce));
        // The rest of the general list are knights, so taking out the new archer must leave
        // exactly the knights' list, in the same order.
        Assert.Equal(Ranked(ZqRankType.AllFightForce).Except([Role.Guid]), Ranked(ZqRankType.KnightFightForce));
        Assert.Empty(Ranked(ZqRankType.WizardFightForce));

        IEnumerable<long> Ranked(ZqRankType type) =>
            Ask(CbGetRankList, new CB_GetRankReq { Type = type }).One<BC_GetRankResp>(CbGetRankList).RankList.Select(line => line.RoleGuid);
    }

    [Fact]
    public void An_element_eats_no_more_than_it_needs_and_adds_to_its_attribute()
    {
        // Taken before anything is opened, so the gain of 300 at the end is measured against the
        // role's own start.
        int life = Role.Attributes.MaxHp;
        // OpType 0 opens an element, 1 feeds it and 2 wakes it. The order is fixed: feeding a
        // closed element and waking one that has not grown are both refused.
        Assert.Equal([GoalError.ElementLocked.Ret()], Operate(1).Errors);
        Assert.Equal([GoalError.LevelTooLow.Ret()], Operate(0, element: 2).Errors);
        Operate(0);
        Assert.Equal([GoalError.ElementOpen.Ret()], Operate(0).Errors);
        Assert.Equal([GoalError.ElementTooYoung.Ret()], Operate(2).Errors);
        Give(new Goods(Coral, 100));
        // Counted after the gift, as the bag may have held coral before.
        long owned = World.Feature<BagFeature>().CountOf(Role, Coral);
        Assert.Equal(new PbElementData { Uid = 1, Level = 5 }, Operate(1).One<CC_ElementOpResp>(CcElementOpration).Element);
        // UseAll offers the whole stock, yet only the 34 that lead to level 5 are used up.
        Assert.Equal((owned - 34, 19_000), (World.Feature<BagFeature>().CountOf(Role, Coral), Role.Gold));
        Assert.Equal([GameError.NotEnoughGems.Ret()], Operate(2).Errors);
        // Waking is paid in gems, so the refused request is repeated once there are enough of
        // them.
        Give(new Goods(2001, 100));
        Assert.Equal(300001, Operate(2).One<CC_ElementOpResp>(CcElementOpration).UnlockSkill);
        Assert.Equal([GoalError.ElementAwake.Ret()], Operate(2).Errors);
        Assert.Equal((life + 300, 90), (Role.Attributes.MaxHp, Role.Gems));

        Heard Operate(int type, int element = 1) =>
            Call(CcElementOpration, new CC_ElementOpReq { ElementId = element, OpType = type, ItemId = Coral, UseAll = true });
    }

    [Fact]
    public void A_chest_opens_once_a_day_for_enough_activeness()
    {
        Catch(50);
        // Fifty catches alone do not bring enough activeness; the sign-in adds what is missing.
        Assert.Equal([GoalError.NotDone.Ret()], Open().Errors);
        Call(CbWelfareSignIn, new CB_WelfareSignInReq());
        Assert.Equal([1], Open().All<BC_ActivenessAwardedSync>(BcActivenessAwardedSync)[^1].AwardNodes);
        Assert.Equal([GameError.AlreadyCollected.Ret()], Open().Errors);
        // The 1,300 above the start are the sign-in and the chest together; the refused second
        // opening added nothing.
        Assert.Equal(21_300, Role.Gold);

        // Thirteen hours from noon lead past midnight, when the server itself pushes the zeroed
        // counts and the emptied list of opened chests.
        Pass(hours: 13);
        var heard = _client.Settle();
        Assert.All(heard.One<BC_ActivityCompDataSync>(BcActCompDataSync).ActCompUnits, unit => Assert.Equal(0, unit.CompletedCount));
        Assert.Empty(heard.One<BC_ActivenessAwardedSync>(BcActivenessAwardedSync).AwardNodes);

        Heard Open() => Ask(CbGetActivenessAward, new CB_GetActivenessAwardReq { AwardNode = 1 });
    }

    [Fact]
    public void The_trial_begins_anew_for_who_leaves_and_pays_each_level_once()
    {
        Assert.NotEmpty(Call(CbEnterInfiniteTrial, new CB_EnterInfiniteTrialReq { InfiniteTrialUid = 5003028 }).Errors);
        Enter();
        Catch(30);
        // The first level asks for 10 fish and the second for 20, so 30 catches end two levels and
        // leave no fish over for the third.
        Assert.Equal((3, 3, 2, "0", 21_000), Trial());
        // Going to the same place by ordinary travel leaves the trial. Catches there count for
        // nothing and the current level returns to 1, but the top level stays.
        _client.Travel(ReefScene, Reef);
        Catch(30);
        Assert.Equal((3, 1, 0, "0", 21_000), Trial());
        Enter();
        Catch(15);
        // 15 catches are the 10 of the first level and 5 towards the second. The first level was
        // paid before, so the gold does not move.
        Assert.Equal((3, 2, 1, "5", 21_000), Trial());

        void Enter()
        {
            _client.Call(CbEnterInfiniteTrial, new CB_EnterInfiniteTrialReq { InfiniteTrialUid = Reef });
            _client.Arrive();
        }

        (int, int, int, string, long) Trial()
        {
            var trial = Ask(CbGetInfoTrialDataReq, new NoneReq()).All<BC_InfiTrailDataSync>(BcInfiTrialDataSync)[^1];
            string catches = Call(CbEntityExtendCmd, new ExtendCmdReq { CmdId = InfiniteTrial.AskCatches }).One<ExtendCmdResp>(CbEntityExtendCmd).CmdData;
            return (trial.TopLevel, trial.CurLevel, trial.CompleteCount, catches, Role.Gold);
        }
    }

    [Fact]
    public void Missed_days_are_made_up_for_gems_and_a_full_round_brings_its_bonus()
    {
        Assert.Equal([GoalError.NothingMissed.Ret()], MakeUp());
        Assert.Empty(SignIn());
        Assert.Equal([GoalError.SignedIn.Ret()], SignIn());
        // On the fourth day the second and third are missing, so two can be made up.
        Pass(hours: 3 * 24);
        Assert.Equal(2, Welfare.SignInData.AdditionalLeft);
        // Making up works both before and after the day's own sign-in. Together with the first day
        // this gives four.
        Assert.Empty(MakeUp().Concat(SignIn()).Concat(MakeUp()));
        Assert.Equal([GoalError.NothingMissed.Ret()], MakeUp());
        Assert.Equal((35, 27_000), (Role.Gems, Role.Gold));
        for (int day = 5; day <= 7; day++)
        {
            // Asked before the day's sign-in, at counts of 4, 5 and 6, so the bonus for 7 must be
            // refused each time.
            Assert.False(Claim(ZqWelfareType.WeeklySignIn, 7));
            Pass(hours: 24);
            Assert.Empty(SignIn());
        }
        Assert.Equal((true, false), (Claim(ZqWelfareType.WeeklySignIn, 7), Claim(ZqWelfareType.WeeklySignIn, 7)));
        Pass(hours: 24);
        // On the eighth day a new round begins, with nothing counted and nothing missed.
        Assert.Equal((0, 0), (Welfare.SignInData.Count, Welfare.SignInData.AdditionalLeft));

        List<int> SignIn() => Call(CbWelfareSignIn, new CB_WelfareSignInReq()).Errors;

        List<int> MakeUp() => Call(CbAdditionalSignIn, new CB_AdditionalSignInReq()).Errors;
    }

    [Theory]
    [InlineData(ZqWelfareType.SevenDays, 2, 1500)]
    [InlineData(ZqWelfareType.Online, 1, 300)]
    [InlineData(ZqWelfareType.Relieve, 0, 500)]
    [InlineData(ZqWelfareType.SocialShare, 1, 500)]
    [InlineData(ZqWelfareType.Manley, 1, 3000)]
    [InlineData(ZqWelfareType.TreasurePot, 0, 250)]
    [InlineData(ZqWelfareType.NewbieCarnival, 1, 200)]
    [InlineData(ZqWelfareType.SuperCost, 1, 5000)]
    [InlineData(ZqWelfareType.VipDailyReward, 0, 2000)]
    public void A_reward_is_given_when_it_is_earned_and_once(ZqWelfareType kind, int index, long gold)
    {
        // The same claim fails first, so the success further down is due to the deeds in between.
        Assert.False(Claim(kind, index));
        // One history serves all the rows: a visit to a table, a stake, a catch, a night, a shared
        // post and a VIP level. Its order matters, since the gold is emptied last.
        _client.Travel(ReefScene, Reef);
        Do(new Deed(DeedKind.Shot, 25_000));
        Do(new Deed(DeedKind.Catch, 20_000, Clownfish));
        _client.Travel(World.Options.LobbyScene);
        Pass(hours: 13);
        Call(CbWelfareSocialShare, new CB_WelfareSocialShareReq());
        lock (World.Sync)
        {
            (Role.Gold, Role.VipLevel, Role[ZqCurrencyType.VipExp]) = (0, 1, 200);
            // Doubling is ruled out, so the treasure pot pays exactly one percent of the 25,000
            // staked.
            World.Tables.Row<Client.Config_TreasurePot>(1)!.DoubleProbability = 0;
        }
        Assert.Equal((true, gold), (Claim(kind, index), Role.Gold));
        // Emptied and shared once more, so the second claim fails because the reward was given and
        // not because its conditions have lapsed.
        Role.Gold = 0;
        Call(CbWelfareSocialShare, new CB_WelfareSocialShareReq());
        Assert.False(Claim(kind, index));
    }

    [Fact]
    public void A_reward_that_does_not_fit_the_bag_waits()
    {
        // In protobuf an unset message field reads as null, so this demands that the reply fills
        // each part of the welfare data.
        Assert.All(PbWelfareData.Descriptor.Fields.InFieldNumberOrder(), field => Assert.NotNull(field.Accessor.GetValue(Welfare)));
        lock (World.Sync)
        {
            // Give returns null on success, so the empty loop goes on adding items until the bag
            // refuses one.
            while (World.Belongings.Give(Role, new Goods(201001, 1)) == null) { }
        }
        // A refused claim must change nothing: no gold is paid, and the gift is still shown as
        // waiting.
        Assert.Equal((false, 20_000, true), (Claim(ZqWelfareType.Newbie, 0), Role.Gold, Welfare.NewbiwData.Newbie));
        lock (World.Sync)
            World.Belongings.Take(Role, new Goods(201001, 2));
        Assert.Equal((true, false), (Claim(ZqWelfareType.Newbie, 0), Claim(ZqWelfareType.Newbie, 0)));
    }

    [Fact]
    public void Codes_and_bindings_are_checked_and_pay_once()
    {
        using var friend = RawClient.Enter(Server, "friend");
        // Spaces around a code and its case do not count: " ahoy" is accepted, and "AHOY" is then
        // the same code, already used.
        Assert.Equal([GoalError.WrongGiftCode.Ret(), 0, GoalError.UsedGiftCode.Ret()], ((string[])["", " ahoy", "AHOY"]).Select(code =>
            Call(CbWelfareCdKey, new CB_WelfareCdKeyReq { CdKey = code }).One<BC_WelfareCdKeyResp>(CbWelfareCdKey).Ret));
        // The number is checked before the code. Once a phone is bound, another number is refused
        // too.
        Assert.Equal([GoalError.WrongPhone.Ret(), GoalError.WrongCode.Ret(), 0, GoalError.AlreadyBound.Ret()],
            [Phone("call me", "1234"), Phone("+44 1234567", "1"), Phone("+44 1234567", "1234"), Phone("7654321", "1234")]);
        Assert.Equal([GoalError.WrongIdentity.Ret(), 0, GoalError.AlreadyBound.Ret()], [Identity("?"), Identity("X1234567"), Identity("X1234567")]);
        // A player can name neither himself nor someone he was named by: the friend's attempt to
        // name him back is refused.
        Assert.Equal([GoalError.WrongIntroducer.Ret(), GameError.NoSuchRole.Ret(), 0, GoalError.AlreadyBound.Ret(), GoalError.WrongIntroducer.Ret()],
            [Name(_client, _client.UserId), Name(_client, 5), Name(_client, friend.UserId), Name(_client, friend.UserId), Name(friend, _client.UserId)]);
        Assert.Equal((25_000, 80), (Role.Gold, Role.Gems));

        int Phone(string number, string code) => Call(CbWelfareBindMobilePhone, new CB_WelfareBindMobilePhoneReq { MobilePhone = number, SmsCode = code })
            .One<CB_WelfareBindMobilePhoneResp>(CbWelfareBindMobilePhone).Ret;

        int Identity(string card) => Call(CbRealIdentityAuthenticate, new CB_RealIdentityAuthenticateReq { Name = "Ann Ash", IdentityCard = card })
            .One<CB_RealIdentityAuthenticateResp>(CbRealIdentityAuthenticate).Ret;

        static int Name(RawClient client, long introducer)
        {
            client.Call(CbBindIntroducer, new CB_BindIntroducerReq { IntroducerUid = introducer });
            return client.Settle().One<CB_BindIntroducerResp>(CbBindIntroducer).Ret;
        }
    }

    /// <summary>
    /// A refused claim brings no reward reply at all, so the presence of one is the sign of
    /// success.
    /// </summary>
    bool Claim(ZqWelfareType kind, int index) =>
        Call(CbGetWelfareReward, new CB_GetWelfareRewardReq { Type = kind, Index = index }).All<BC_GetWelfareRewardResp>(CbGetWelfareReward).Count > 0;

    Heard Call(MsgId id, IMessage request) => _client.Do(id, request);

    /// <summary>
    /// Sends a request and returns what has been heard once the client has settled. Pushes may be
    /// among it, so callers pick replies by id and type.
    /// </summary>
    Heard Ask(MsgId id, IMessage request)
    {
        _client.Ask(id, request);
        return _client.Settle();
    }

    /// <summary>
    /// Reports the catches one at a time, as the tasks and the trial count deeds; the 20 is the
    /// gold of each.
    /// </summary>
    void Catch(int count, int fish = Clownfish)
    {
        for (int i = 0; i < count; i++)
            Do(new Deed(DeedKind.Catch, 20, fish));
    }

    void Do(Deed deed)
    {
        lock (World.Sync)
            World.Report(Role, deed);
    }

    /// <summary>
    /// Fails the test at once if the bag refuses the goods, so that later checks do not run without
    /// them.
    /// </summary>
    void Give(Goods goods)
    {
        lock (World.Sync)
            Assert.Null(World.Belongings.Give(Role, goods));
    }

    void Pass(int hours) => World.Hurry(TimeSpan.FromHours(hours), TimeSpan.FromHours(hours));
}
