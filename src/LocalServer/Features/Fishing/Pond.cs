using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>The fish of one table: keeps the water full, and lets a formation and a boss take turns.</summary>
public sealed class Pond
{
    /// <summary>The point of the ground (x, z) in the middle of the window.</summary>
    public static readonly Vector2 Middle = new(0, 12.5f);

    /// <summary>How far from the middle the widest window sees.</summary>
    public static readonly Vector2 Reach = new(12.8f, 7.4f);

    /// <summary>All in seconds.</summary>
    const float ShowGap = 32, FormationTime = 13, WarningTime = 3.5f, HeadStart = 20;

    /// <summary>Seconds between two fish that set out, in an empty pond and in a full one.</summary>
    const float ShortestGap = 0.08f, LongestGap = 0.4f;

    const int LeastLarge = 5;

    readonly Room _room;
    readonly Clock _clock;
    readonly Random _chance;
    readonly Shoals _shoals;
    readonly (Species Species, int Weight)[] _stock;
    readonly Species[] _bosses;
    readonly List<Fish> _fish = [];
    Swimmer? _announced;
    float _untilShoal, _untilShow;
    int _formations, _bossVisits;
    bool _isBossNext;

    public Pond(Room room, Config_CopyType rules, GameWorld world)
    {
        (_room, _clock, _chance) = (room, world.Clock, world.Chance);
        _shoals = new Shoals(_chance, _fish);
        _stock = [.. world.Tables.Row<Config_MonsterGroup>(rules.UID)?.MemberConfig.Unit
            .Select(member => (Species.Of(member.MonsterId, rules.UID, world.Tables), member.weight)) ?? []];
        _bosses = [.. rules.BossTriggers?.Unit.Select(boss => Species.Of(boss.MonsterId, rules.UID, world.Tables)) ?? []];
        (_isBossNext, _formations) = (rules.BossBonusPoolId > 0, _chance.Next(4));
        // The first player finds the water full already.
        _untilShow = HeadStart + (_isBossNext ? 15 : ShowGap);
        for (float time = 0; time < HeadStart; time += 0.2f)
            Tick(0.2f);
    }

    public IReadOnlyList<Fish> Fish => _fish;

    /// <summary>Whether a window of the usual proportions shows the place.</summary>
    public static bool Shows(Vector2 place) => MathF.Abs(place.X - Middle.X) < 9 && MathF.Abs(place.Y - Middle.Y) < 6.2f;

    public Fish Add(Species species, Course course, float speed)
    {
        var fish = new Fish(species, course, speed, _clock);
        _fish.Add(fish);
        _room.Add(fish);
        _room.PushTo(fish.Guid, MsgId.CcCharacterRun, fish.Movement());
        return fish;
    }

    /// <summary>Takes a fish out; the caller tells the clients how it ends.</summary>
    public void Remove(Fish fish)
    {
        _fish.Remove(fish);
        _room.Remove(fish, tell: false);
    }

    /// <summary>Sets the fish going that a newcomer has just been shown.</summary>
    internal void Show(Player player)
    {
        foreach (var fish in _fish)
            player.PushTo(fish.Guid, MsgId.CcCharacterRun, fish.Movement());
    }

    internal void Tick(float seconds)
    {
        for (int i = _fish.Count - 1; i >= 0; i--)
        {
            var fish = _fish[i];
            bool hasNews = fish.Swim(seconds);
            if (fish.IsGone)
            {
                Remove(fish);
                _room.Push(MsgId.CcMonsterDeadSync, fish.End());
            }
            else if (hasNews)
                _room.PushTo(fish.Guid, MsgId.CcCharacterRun, fish.Movement());
        }
        if (_stock.Length == 0)
            return;
        if (!_fish.Exists(fish => fish.Species.IsBoss) && (_untilShow -= seconds) <= 0)
            BeginShow();
        if ((_untilShoal -= seconds) <= 0 && _fish.Count < _room.Scene!.MaxMonsterNum)
            SendShoal();
    }

    void SendShoal()
    {
        // A large fish is something to look out for: there are always some, and never two of a kind. Small ones get rarer as their kind grows.
        bool lacksLarge = _fish.Count(fish => !fish.Species.IsSmall) < LeastLarge;
        var species = _chance.Weighted(_stock, kind => kind.Weight * (kind.Species.IsSmall ? 3.0 / (3 + Count(kind.Species)) : lacksLarge ? 5 : 1)).Species;
        if (!species.IsSmall && Count(species) > 0)
            return;
        // Fish that set out all at once would also leave all at once.
        int before = _fish.Count;
        Add(_shoals.Of(species));
        _untilShoal = (_fish.Count - before) * float.Lerp(ShortestGap, LongestGap, MathF.Pow((float)before / _room.Scene!.MaxMonsterNum, 2));
    }

    int Count(Species species) => _fish.Count(fish => fish.Species == species);

    void BeginShow()
    {
        _untilShow = ShowGap;
        if (_announced is { } boss)
        {
            (_announced, _isBossNext) = (null, false);
            Add([boss]);
        }
        else if (_isBossNext && _bosses.Length > 0)
            AnnounceBoss();
        else
            SendFormation();
    }

    void AnnounceBoss()
    {
        var boss = _shoals.Boss(_bosses[_bossVisits++ % _bosses.Length]);
        (_announced, _untilShow) = (boss, WarningTime);
        _room.Push(MsgId.CcWillCreateMonsterNotify, new CC_WillCreateMonsterNotify
        {
            MonsterUid = boss.Species.Row.UID,
            MsAfter = (int)(WarningTime * 1000),
            Position = Ground.InSpace(boss.Course.Start),
        });
    }

    /// <summary>The small fish make room for it.</summary>
    void SendFormation()
    {
        (_isBossNext, _untilShoal, _untilShow) = (true, FormationTime, FormationTime + ShowGap);
        foreach (var fish in _fish.Where(fish => fish.Species.IsSmall))
        {
            fish.Flee();
            _room.PushTo(fish.Guid, MsgId.CcCharacterRun, fish.Movement());
        }
        var kinds = Array.ConvertAll(_stock, kind => kind.Species);
        _chance.Shuffle(kinds);
        Species[] small = [.. kinds.Where(kind => kind.IsSmall).OrderBy(kind => kind.Mean > 8).Take(3).OrderBy(kind => kind.Mean)];
        if (small.Length == 3 && Array.Find(kinds, kind => kind.Row is { FishType: MonsterType.EliteMonster, Radius: 2 }) is { } large)
            Add(_shoals.Formation(_formations++, small, large));
    }

    void Add(IEnumerable<Swimmer> swimmers)
    {
        foreach (var (species, course, speed) in swimmers)
            Add(species, course, speed);
    }
}
