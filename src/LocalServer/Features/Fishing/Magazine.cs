namespace Oxnyl.Server;

/// <summary>
/// The bullets that a player has paid for and that have not claimed anything yet. A hit does not say which bullet made it, so it takes the oldest.
/// Each bullet has one chance to give; however many hits a client reports, they never get more than that.
/// </summary>
public sealed class Magazine
{
    /// <summary>No bullet flies longer.</summary>
    static readonly TimeSpan _flight = TimeSpan.FromSeconds(3);

    /// <summary>Shots that were held up on their way may come at once, as far as they were fired within this time.</summary>
    static readonly TimeSpan _delay = TimeSpan.FromSeconds(1);

    readonly List<Bullet> _bullets = [];
    DateTimeOffset _ready;

    /// <summary>Whether a gun with this time between two shots can fire now; if so, it is taken to do so.</summary>
    public bool TakeTurn(DateTimeOffset now, TimeSpan interval)
    {
        if (_ready > now)
            return false;
        _ready = (_ready > now - _delay ? _ready : now - _delay) + interval;
        return true;
    }

    /// <param name="spreads">It may hit several fish.</param>
    public void Load(int stake, bool spreads, DateTimeOffset now)
    {
        Expire(now);
        _bullets.Add(new Bullet(stake, spreads, now + _flight));
    }

    /// <summary>
    /// What a hit gets: the stake of its bullet, and a part of a whole chance; 0 when nothing was paid for it. Nobody knows how many fish a spreading
    /// bullet is yet to hit, so each takes half of what is left in the air, and the last rest waits for the next shot.
    /// </summary>
    public (int Stake, double Part) Claim(DateTimeOffset now)
    {
        Expire(now);
        if (_bullets is not [var first, ..])
            return (0, 0);
        double left = _bullets.TakeWhile(bullet => (bullet.Stake, bullet.Spreads) == (first.Stake, first.Spreads)).Sum(bullet => bullet.Left);
        double part = Math.Min(1, first.Spreads && left > 0.1 && _bullets[^1].Stake == first.Stake ? left / 2 : left);
        for (double owed = part; owed > 1e-9;)
        {
            double taken = Math.Min(owed, _bullets[0].Left);
            owed -= taken;
            if ((_bullets[0].Left -= taken) < 1e-9)
                _bullets.RemoveAt(0);
        }
        return (first.Stake, part);
    }

    /// <summary>Those that have hit nothing are lost.</summary>
    void Expire(DateTimeOffset now) => _bullets.RemoveAll(bullet => bullet.End < now && bullet.Left == 1);

    sealed record Bullet(int Stake, bool Spreads, DateTimeOffset End)
    {
        public double Left { get; set; } = 1;
    }
}
