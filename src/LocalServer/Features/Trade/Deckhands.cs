using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>The server's own players at the employment market: for each kind of fish one of them gives work, and another takes it at the usual wage.</summary>
public sealed class Deckhands : Feature
{
    /// <summary>The usual wage is so much for each bet that a fish pays.</summary>
    const int WageOfMultiple = 20;

    static readonly TimeSpan _noticing = TimeSpan.FromSeconds(5), _catching = TimeSpan.FromSeconds(6);

    readonly Employment _market;

    public Deckhands(GameWorld world)
        : base(world)
    {
        _market = world.Feature<Employment>();
        _market.Visited += Advertise;
        _market.Applied += (job, worker) => Inhabitants.Later(World, job.Employer, () => _market.Accept(job.Employer, worker.Guid));
        _market.Asked += (job, worker) => Inhabitants.Later(World, worker, () => _market.Agree(worker, job.Employer.Guid));
        _market.Published += job => Notice(job.Employer, () => Apply(job));
        _market.Offered += offer => Notice(offer.Worker, () => Ask(offer));
        _market.Begun += Work;
    }

    int UsualWage(int target) => WageOfMultiple * Tables.Row<Config_MonsterBasis>(target)!.MinMultiple;

    void Advertise()
    {
        var bots = Roles.Inhabitants;
        // The easiest come last, and so stand first in the lists.
        foreach (var (i, target) in Tables.Values(TradeConstant.JobTargets).Index().Reverse())
        {
            // This is refused while the last order stands.
            _market.Publish(bots[i % bots.Count],
                new() { TargetId = target, TargetCount = Math.Max(2, 10 - 2 * i), PerPrice = UsualWage(target), NeedCredit = i / 2, NeedConfirm = i % 2 == 1 });
            if (bots[(i + 1) % bots.Count] is var worker && _market.OfferOf(worker) == null)
                _market.Offer(worker, target, UsualWage(target));
        }
    }

    /// <summary>They do not trade among themselves.</summary>
    void Notice(Role role, Action act)
    {
        if (!role.IsInhabitant)
            Clock.After(_noticing, act);
    }

    /// <summary>One who waits for another employer's answer would take that application back. Where nobody can now, somebody may later.</summary>
    void Apply(Job job)
    {
        if (job.Terms.PerPrice < UsualWage(job.Terms.TargetId) || !_market.Open.Contains(job))
            return;
        var free = Roles.Inhabitants.Where(bot => !_market.Open.Any(other => other.Applicants.Contains(bot)));
        if (!free.Any(bot => _market.Apply(bot, job.Guid) == null))
            Notice(job.Employer, () => Apply(job));
    }

    void Ask(WorkOffer offer)
    {
        if (_market.Open.FirstOrDefault(job => job.Employer.IsInhabitant && job.Terms.TargetId == offer.Target) is { } job)
            _market.Ask(job.Employer, offer.Target, offer.Worker.Guid);
    }

    void Work(Job job)
    {
        if (job.Worker is not { IsInhabitant: true } worker)
            return;
        Clock.After(_catching, () =>
        {
            if (_market.JobOf(worker) != job)
                return;
            _market.Advance(job);
            Work(job);
        });
    }
}
