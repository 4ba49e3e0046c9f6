using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The employment market: what a worker catches counts for his employer's tasks too. An employer has one order for each kind of fish; a worker has one offer, one
/// application and one job at a time. His credit is the number of jobs that he has done in full.
/// </summary>
public sealed partial class Employment : Feature
{
    readonly List<Job> _jobs = [];
    readonly List<WorkOffer> _offers = [];

    public Employment(GameWorld world)
        : base(world)
    {
        Base.OnUnanswered<CB_EmployerPublishReq>(MsgId.CbEmployerPublish, Publish);
        Base.OnUnanswered<CB_BeEmployePublishReq>(MsgId.CbBeEmployePublish, (role, m) => Offer(role, m.TargetId, m.PerPrice));
        Base.OnUnanswered<CB_ApplyEmployerPublishReq>(MsgId.CbApplyEmployerPublish, (role, m) => Apply(role, m.OrderGuid));
        Base.OnUnanswered<CB_EmployerConfirmApplyReq>(MsgId.CbEmployerConfirmApply, (role, m) => Accept(role, m.RoleGuid));
        Base.OnUnanswered<CB_ApplyBeEmployePublishReq>(MsgId.CbApplyBeEmployePublish, (role, m) => Ask(role, m.TargetId, m.RoleGuid));
        Base.OnUnanswered<CB_BeEmployeConfirmApplyReq>(MsgId.CbBeEmployeConfirmApply, (role, m) => Agree(role, m.RoleGuid));
        Base.OnUnanswered<CB_EmployerCancelPublishReq>(MsgId.CbEmployerCancelPublish, (role, m) => End(role, m.OrderGuid, hasBegun: false));
        Base.OnUnanswered<CB_EmployerFinishExecuteReq>(MsgId.CbEmployerFinishExecute, (role, m) => End(role, m.OrderGuid, hasBegun: true));
        Base.On<CB_BeemployeCancelPublishReq>(MsgId.CbBeemployeCancelPublish, (call, _) => Withdraw(call.Role));
        AnswerLists();
        World.Done += Count;
    }

    /// <summary>Somebody is about to look at the orders or the offers.</summary>
    public event Action? Visited;

    public event Action<Job>? Published, Begun;

    public event Action<WorkOffer>? Offered;

    /// <summary>The role waits for the employer's answer.</summary>
    public event Action<Job, Role>? Applied;

    /// <summary>The employer waits for the role's answer.</summary>
    public event Action<Job, Role>? Asked;

    /// <summary>Published and begun ones, the oldest first.</summary>
    public IReadOnlyList<Job> Jobs => _jobs;

    public IReadOnlyList<WorkOffer> Offers => _offers;

    public IEnumerable<Job> Open => _jobs.Where(job => job.Worker == null);

    public Job? JobOf(Role worker) => _jobs.Find(job => job.Worker == worker);

    public WorkOffer? OfferOf(Role worker) => _offers.Find(offer => offer.Worker == worker);

    /// <summary>The gold that he would get back if he ended all his orders now.</summary>
    public long Unspent(Role employer) => _jobs.Sum(job => job.Employer == employer ? job.Deposit - (long)job.Caught * job.Wage : 0);

    public Enum? Publish(Role employer, CB_EmployerPublishReq terms)
    {
        if (Refusal(terms.TargetId, terms.PerPrice) is { } wrong)
            return wrong;
        if (terms.TargetCount <= 0 || terms.TargetCount > Tables.Value(TradeConstant.MostCatches) || terms.NeedFight < 0 || terms.NeedCredit < 0)
            return GameError.WrongAmount;
        if (_jobs.Exists(job => job.Employer == employer && job.Terms.TargetId == terms.TargetId))
            return TradeError.OrderExists;
        var job = new Job(World.NewGuid(), employer, terms);
        if (Belongings.Take(employer, Gold(job.Deposit)) is { } refusal)
            return refusal;
        _jobs.Add(job);
        Published?.Invoke(job);
        return null;
    }

    /// <summary>It takes the place of an earlier offer.</summary>
    public Enum? Offer(Role worker, int target, int wage)
    {
        if ((JobOf(worker) != null ? TradeError.Working : Refusal(target, wage)) is { } refusal)
            return refusal;
        Withdraw(worker);
        _offers.Add(new WorkOffer(worker, target, wage));
        Offered?.Invoke(_offers[^1]);
        return null;
    }

    public Enum? Apply(Role worker, long orderGuid)
    {
        if (Open.FirstOrDefault(job => job.Guid == orderGuid) is not { } job)
            return TradeError.OrderGone;
        if ((Contacts.Shuns(job.Employer, worker) ? SocialError.NotHeard : Unfit(worker, job)) is { } refusal)
            return refusal;
        if (!job.Terms.NeedConfirm)
            return Begin(job, worker, job.Terms.PerPrice);
        if (job.Applicants.Contains(worker))
            return null;
        ForgetApplication(worker);
        job.Applicants.Add(worker);
        Applied?.Invoke(job, worker);
        return null;
    }

    public Enum? Accept(Role employer, long workerGuid) =>
        Roles.Find(workerGuid) is { } worker && Open.FirstOrDefault(job => job.Employer == employer && job.Applicants.Contains(worker)) is { } job
            ? Begin(job, worker, job.Terms.PerPrice)
            : TradeError.WorkerGone;

    /// <summary>The request names no amount: that stands in the employer's order, which he is asked to write if he has none.</summary>
    public Enum? Ask(Role employer, int target, long workerGuid)
    {
        if (Roles.Find(workerGuid) is not { IsOnline: true } worker || OfferOf(worker) is not { } offer || offer.Target != target)
            return TradeError.WorkerGone;
        if (worker == employer)
            return TradeError.OwnOrder;
        if (Contacts.Shuns(worker, employer))
            return SocialError.NotHeard;
        if (_jobs.Find(job => job.Employer == employer && job.Terms.TargetId == target) is not { } job)
        {
            employer.Push(MsgId.BcOpenEmployerPublish, new BC_OpenEmployerPublishReq { TargetId = target });
            return null;
        }
        if (job.Worker != null)
            return TradeError.OrderExists;
        if (offer.Wage > job.Terms.PerPrice)
            return TradeError.WorkerTooDear;
        if (Unfit(worker, job) != null)
            return TradeError.WorkerUnfit;
        // One who has said no is not asked again and again.
        if (!offer.Asked.Add(job))
            return null;
        worker.Push(MsgId.BcOpenBeEmployeConfirm,
            new BC_OpenBeEmployeConfirmReq { TargetId = target, TargetCount = job.Left, RoleGuid = employer.Guid, NickName = employer.Name });
        Asked?.Invoke(job, worker);
        return null;
    }

    public Enum? Agree(Role worker, long employerGuid) =>
        OfferOf(worker) is { } offer && Open.FirstOrDefault(job => job.Employer.Guid == employerGuid && offer.Asked.Contains(job)) is { } job
            ? Begin(job, worker, offer.Wage)
            : TradeError.OrderGone;

    /// <summary>The worker has caught one more.</summary>
    public void Advance(Job job)
    {
        job.Caught++;
        if (job.Left == 0)
            Settle(job);
        World.Feature<TaskFeature>().Count(job.Employer, new Score(GoalKind.Catches, 1, job.Terms.TargetId));
    }

    int ScoreOf(Role role) => World.Feature<BagFeature>().Of(role).Score;

    Enum? Refusal(int target, int wage) => !Tables.Values(TradeConstant.JobTargets).Contains(target) ? TradeError.NoSuchTarget
        : wage <= 0 || wage > Tables.Value(TradeConstant.MostWage) ? TradeError.WrongPrice : null;

    Enum? Unfit(Role worker, Job job) => worker == job.Employer ? TradeError.OwnOrder
        : JobOf(worker) != null ? TradeError.Working
        : ScoreOf(worker) < job.Terms.NeedFight ? TradeError.ScoreTooLow
        : worker.Of<Career>().Credit < job.Terms.NeedCredit ? TradeError.CreditTooLow : null;

    Enum? Begin(Job job, Role worker, int wage)
    {
        ForgetApplication(worker);
        job.Applicants.Clear();
        Withdraw(worker);
        (job.Worker, job.Wage, job.Began) = (worker, wage, Clock.Seconds);
        Clock.After(TimeSpan.FromHours(Tables.Value(TradeConstant.JobHours)), () => End(job.Employer, job.Guid, hasBegun: true));
        Begun?.Invoke(job);
        return null;
    }

    void ForgetApplication(Role worker) => _jobs.ForEach(job => job.Applicants.Remove(worker));

    void Withdraw(Role worker) => _offers.RemoveAll(offer => offer.Worker == worker);

    void Count(Role role, Deed deed)
    {
        if (deed.Kind == DeedKind.Catch && JobOf(role) is { } job && job.Terms.TargetId == deed.Id)
            Advance(job);
    }

    Enum? End(Role employer, long orderGuid, bool hasBegun)
    {
        if (_jobs.Find(job => job.Guid == orderGuid && job.Employer == employer && job.Worker != null == hasBegun) is not { } job)
            return TradeError.OrderGone;
        Settle(job);
        return null;
    }

    /// <summary>The worker gets what he has earned, and the employer the rest.</summary>
    void Settle(Job job)
    {
        _jobs.Remove(job);
        var mail = World.Feature<MailFeature>();
        int earned = job.Caught * job.Wage, target = job.Terms.TargetId;
        if (job.Deposit > earned)
            mail.GiveOrSend(job.Employer, "The rest of your order", Gold(job.Deposit - earned));
        if (job.Worker is not { } worker)
            return;
        if (earned > 0)
            mail.GiveOrSend(worker, "Your wages", Gold(earned));
        if (job.Left == 0)
            worker.Of<Career>().Credit++;
        string work = FormattableString.Invariant($"{job.Caught} of {job.Terms.TargetCount} × {Tables.Row<Config_MonsterBasis>(target)?.MonsterName}, for {earned:N0} gold");
        Note(job.Employer, worker, $"{worker.Name} has caught {work}.");
        Note(worker, job.Employer, $"You have caught {work}. {job.Employer.Name} has paid.");

        void Note(Role role, Role other, string news)
        {
            role.Of<Career>().Turnover += earned;
            role.Of<Career>().Deals.Add(new() { IsEmployer = role == job.Employer, TargetId = target, NickName = other.Name, EndTime = Clock.Seconds, Money = earned });
            if (!role.IsInhabitant)
                mail.Send(role, "A job is over", news);
        }
    }

    sealed class Career
    {
        public int Credit { get; set; }

        public long Turnover { get; set; }

        public Records<PbMyEmployerRecord> Deals { get; } = new();
    }
}
