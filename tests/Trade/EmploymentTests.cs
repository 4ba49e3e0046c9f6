/*
 * Tests the trade in fishing work, where an employer lays down a deposit for a number of fish and
 * a worker catches them for a wage. Ann and Bob send the messages of a client; Publish puts up an
 * order and returns its guid, Apply answers it, and Catch reports a fish to the world directly.
 * Time moves on by Pass or World.Hurry. Most results are read from Gains, a pair with the change
 * in Ann's and in Bob's gold.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

public sealed class EmploymentTests : TradeRules
{
    const int Clownfish = 1027, Greenling = 2027;

    [Fact]
    public void An_accepted_applicant_is_paid_when_the_last_fish_is_caught()
    {
        // The deposit of 2 x 100 = 200 leaves Ann's purse here. Bob has not applied yet, so there
        // is nobody to confirm.
        long order = Publish(Ann, Order(count: 2, price: 100, confirm: true));
        Refused(TradeError.WorkerGone, Ann, CbEmployerConfirmApply, new CB_EmployerConfirmApplyReq { RoleGuid = Bob.Guid });
        Done(Bob, CbApplyEmployerPublish, Apply(order));
        Refused(TradeError.WorkerGone, Bob, CbEmployerConfirmApply, new CB_EmployerConfirmApplyReq { RoleGuid = Bob.Guid });
        // Bob is not hired yet, so this fish must not count. If it did, the next clownfish would
        // be the second and would pay the 200 before the first check of gold.
        Catch(Bob, Clownfish);
        Done(Ann, CbEmployerConfirmApply, new CB_EmployerConfirmApplyReq { RoleGuid = Bob.Guid });
        Refused(TradeError.OrderGone, Ann, CbEmployerCancelPublish, new CB_EmployerCancelPublishReq { OrderGuid = order });
        Refused(TradeError.OrderGone, Bob, CbEmployerFinishExecute, new CB_EmployerFinishExecuteReq { OrderGuid = order });
        Catch(Bob, Greenling);
        Catch(Bob, Clownfish);
        Assert.Equal((-200, 0), Gains());
        Catch(Bob, Clownfish);
        // A fish beyond the two ordered, and two more days, must not pay a second time.
        Catch(Bob, Clownfish);
        Pass(TimeSpan.FromDays(2));
        Assert.Equal((-200, 200), Gains());
        var deal = Assert.Single(Get<BC_GetMyEmployerRecordResp>(Bob, CbGetMyEmployerRecord, new CB_GetMyEmployerRecordReq()).RecordInfo);
        Assert.Equal((false, 200), (deal.IsEmployer, deal.Money));
        // The finished job has earned Bob credit. Without one, an order with NeedCredit 1 is
        // refused to him, as another test here shows.
        Done(Bob, CbApplyEmployerPublish, Apply(Publish(Ann, Order(credit: 1))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_hired_worker_gets_his_own_price_for_what_he_has_caught_and_the_rest_comes_back(bool endsByItself)
    {
        var hire = new CB_ApplyBeEmployePublishReq { TargetId = Clownfish, RoleGuid = Bob.Guid };
        var agree = new CB_BeEmployeConfirmApplyReq { RoleGuid = Ann.Guid };
        Done(Bob, CbBeEmployePublish, new CB_BeEmployePublishReq { TargetId = Clownfish, PerPrice = 30 });
        // Ann has no order for this fish yet, so the server asks her client to publish one instead
        // of asking Bob.
        Ann.Client.Call(CbApplyBeEmployePublish, hire);
        Assert.Equal(Clownfish, Ann.Client.Settle().One<BC_OpenEmployerPublishReq>(BcOpenEmployerPublish).TargetId);
        long order = Publish(Ann, Order(count: 5, price: 35, confirm: true));
        // An order alone is no request. Bob has nothing to agree to until Ann asks him in the next
        // step.
        Refused(TradeError.OrderGone, Bob, CbBeEmployeConfirmApply, agree);
        Done(Ann, CbApplyBeEmployePublish, hire);
        Assert.Equal(5, Bob.Client.Settle().One<BC_OpenBeEmployeConfirmReq>(BcOpenBeEmployeConfirm).TargetCount);

        // He must not raise his price after he has been asked.
        Done(Bob, CbBeEmployePublish, new CB_BeEmployePublishReq { TargetId = Clownfish, PerPrice = 9000 });
        Refused(TradeError.OrderGone, Bob, CbBeEmployeConfirmApply, agree);
        // Bob's 9000 is above the 35 that Ann's order pays. Back at 30 he must be asked anew,
        // because the change of price has ended the first request.
        Refused(TradeError.WorkerTooDear, Ann, CbApplyBeEmployePublish, hire);
        Done(Bob, CbBeEmployePublish, new CB_BeEmployePublishReq { TargetId = Clownfish, PerPrice = 30 });
        Done(Ann, CbApplyBeEmployePublish, hire);
        Done(Bob, CbBeEmployeConfirmApply, agree);
        Catch(Bob, Clownfish);
        if (endsByItself)
            Pass(TimeSpan.FromHours(24));
        else
            Done(Ann, CbEmployerFinishExecute, new CB_EmployerFinishExecuteReq { OrderGuid = order });
        Refused(TradeError.OrderGone, Ann, CbEmployerFinishExecute, new CB_EmployerFinishExecuteReq { OrderGuid = order });
        // The deposit was 5 x 35 = 175. One fish at Bob's own price of 30 is paid and 145 come
        // back, so Ann is down by 30 and not by 35.
        Assert.Equal((-30, 30), Gains());
    }

    [Fact]
    public void Two_who_work_for_each_other_count_a_catch_once_and_for_the_employers_tasks_only()
    {
        Done(Bob, CbApplyEmployerPublish, Apply(Publish(Ann, Order())));
        Done(Ann, CbApplyEmployerPublish, Apply(Publish(Bob, Order())));
        Catch(Bob, Clownfish);
        // Bob is worker and employer at once. His catch moves Ann's task and his own by 1 each,
        // and must not go round the circle and reach him again.
        Assert.All([Ann, Bob], owner =>
            Assert.Equal(1, Get<CC_TaskSyncInfoResp>(owner, CcTaskSyncInfo, new CC_TaskSyncInfoReq()).TasksInprogress[0].TaskGoalStates[0].Progress));
        // The tally belongs to the catcher: Ann's stays 0 although her task has moved.
        Assert.Equal([0, 1], ((Owner[])[Ann, Bob]).Select(owner => owner.OnServer((_, role) => Tally.Total(role, Client.GoalKind.Catches))));
        // Ann's order was published first. The fish counts there, where Bob is the worker, and not
        // in his own order.
        Assert.Equal([1, 0], World.Feature<Employment>().Jobs.Select(job => job.Caught));
    }

    [Fact]
    public void What_cannot_be_is_refused_and_changes_nothing()
    {
        // Each row breaks one rule. The last one needs 3 x 10,000 = 30,000 gold, and a player
        // starts with 20,000.
        foreach (var (why, order) in (ReadOnlySpan<(Enum, CB_EmployerPublishReq)>)[
            (TradeError.NoSuchTarget, Order(target: 8027)), (TradeError.WrongPrice, Order(price: 0)), (TradeError.WrongPrice, Order(price: int.MaxValue)),
            (GameError.WrongAmount, Order(count: -3)), (GameError.WrongAmount, Order(count: 101)), (GameError.NotEnoughGold, Order(price: 10_000))])
            Refused(why, Ann, CbEmployerPublish, order);
        long open = Publish(Ann, Order());
        // An employer can have one open order for a kind of fish, so the later orders in this test
        // each name another.
        Refused(TradeError.OrderExists, Ann, CbEmployerPublish, Order());
        Refused(TradeError.OwnOrder, Ann, CbApplyEmployerPublish, Apply(open));
        Refused(TradeError.OrderGone, Bob, CbEmployerCancelPublish, new CB_EmployerCancelPublishReq { OrderGuid = open });
        Refused(TradeError.ScoreTooLow, Bob, CbApplyEmployerPublish, Apply(Publish(Ann, Order(target: 3027, fight: 1))));
        Refused(TradeError.CreditTooLow, Bob, CbApplyEmployerPublish, Apply(Publish(Ann, Order(target: 4027, credit: 1))));
        Done(Bob, CbApplyEmployerPublish, Apply(open));
        Refused(TradeError.Working, Bob, CbApplyEmployerPublish, Apply(Publish(Ann, Order(target: Greenling))));
    }

    [Fact]
    public void The_servers_own_players_do_an_order_that_pays_the_usual_wage()
    {
        long poor = Publish(Ann, Order(target: Greenling, price: 59));
        Publish(Ann, Order(price: 40));
        World.Hurry(TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(1));
        Assert.Equal(poor, Assert.Single(World.Feature<Employment>().Jobs).Guid);
        Done(Ann, CbEmployerCancelPublish, new CB_EmployerCancelPublishReq { OrderGuid = poor });
        // The cancelled order gives back its 3 x 59 = 177, and the one that was done has cost 3 x
        // 40 = 120.
        Assert.Equal((-120, 0), Gains());
    }

    [Fact]
    public void Each_order_gets_an_applicant_of_its_own_and_one_that_finds_all_busy_gets_him_later()
    {
        foreach (int target in (int[])[1027, 2027, 3027, 4027])
            Array.ForEach([Ann, Bob], employer => Publish(employer, Order(target, count: 1, price: 200, confirm: true)));
        World.Hurry(TimeSpan.FromSeconds(10), TimeSpan.FromSeconds(1));
        // Eight orders are open and six have an applicant, so two must wait until somebody is
        // free.
        Assert.Equal(6, Applicants(Ann).Count + Applicants(Bob).Count);
        Applicants(Ann).ForEach(bot => Done(Ann, CbEmployerConfirmApply, new CB_EmployerConfirmApplyReq { RoleGuid = bot.RoleGuid }));
        World.Hurry(TimeSpan.FromSeconds(20), TimeSpan.FromSeconds(1));
        // Ann's three applicants are hired, catch one fish each and are free for the two orders
        // left, one of each employer. That makes 1 for Ann and 3 + 1 = 4 for Bob.
        Assert.Equal((1, 4), (Applicants(Ann).Count, Applicants(Bob).Count));

        static List<PbEmployerApplyInfo> Applicants(Owner employer) =>
            [.. Get<BC_GetEmployerApplyListResp>(employer, CbGetEmployerApplyList, new CB_GetEmployerApplyListReq()).ApplyList];
    }

    [Fact]
    public void A_player_on_the_black_list_reaches_nobody_by_work_or_gold()
    {
        Done(Bob, CbBeEmployePublish, new CB_BeEmployePublishReq { TargetId = Clownfish, PerPrice = 10 });
        long order = Publish(Bob, Order());
        // Without this order, Ann's attempt to hire Bob would bring a request to publish one, and
        // the black list would not be tested.
        Publish(Ann, Order());
        Bob.Client.Call(CbAddBlack, new CB_AddBlackReq { Guid = Ann.Guid });
        Bob.Client.Settle();
        Refused(SocialError.NotHeard, Ann, CbApplyEmployerPublish, Apply(order));
        Refused(SocialError.NotHeard, Ann, CbApplyBeEmployePublish, new CB_ApplyBeEmployePublishReq { TargetId = Clownfish, RoleGuid = Bob.Guid });
        // Ann's safe is empty, so this answer also shows that the black list is checked before the
        // balance.
        Refused(SocialError.NotHeard, Ann, CbWarehouseTransfer, new CB_WarehouseTransferReq { Token = SafeTests.Open(Ann), TargetId = Bob.Guid, Amount = 1 });
    }

    [Fact]
    public void Gold_that_waits_in_an_order_brings_no_relief()
    {
        // The deposit of 2 x 10,000 takes all of Ann's gold, yet she does not count as bankrupt.
        Publish(Ann, Order(count: 2, price: 10_000));
        Refused(GoalError.NotBankrupt, Ann, CbGetWelfareReward, new CB_GetWelfareRewardReq { Type = ZqWelfareType.Relieve });
    }

    static CB_EmployerPublishReq Order(int target = Clownfish, int count = 3, int price = 10, int fight = 0, int credit = 0, bool confirm = false) =>
        new() { TargetId = target, TargetCount = count, PerPrice = price, NeedFight = fight, NeedCredit = credit, NeedConfirm = confirm };

    /// <summary>
    /// OrderGuid decides which order is meant. TargetId stays the same even where a test applies
    /// for an order of another fish.
    /// </summary>
    static CB_ApplyEmployerPublishReq Apply(long order) => new() { TargetId = Clownfish, OrderGuid = order };

    /// <summary>
    /// Takes the last entry of the employer's list as the new order, so it relies on the server
    /// adding new ones at the end.
    /// </summary>
    static long Publish(Owner employer, CB_EmployerPublishReq order)
    {
        Done(employer, CbEmployerPublish, order);
        return Get<BC_GetMyEmployerListResp>(employer, CbGetMyEmployerList, new CB_GetMyEmployerListReq()).PublishInfo[^1].OrderGuid;
    }

    /// <summary>
    /// Holds World.Sync while it reports, because the running server works on the same roles.
    /// </summary>
    void Catch(Owner worker, int fish)
    {
        lock (World.Sync)
            World.Report(World.Roles.Find(worker.Guid)!, new Deed(DeedKind.Catch, 20, fish));
    }
}
