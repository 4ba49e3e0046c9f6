using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using Xunit.Abstractions;
using ZqNetWork;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Ui;

/// <summary>
/// The whole game under random hands. The seed fixes his lots and the server's; when an answer arrives is up to the machine, so two runs part in time.
/// MONKEY_SEED in the environment searches elsewhere.
/// </summary>
public sealed class MonkeyTests : IDisposable
{
    const int Seconds = 600;

    static readonly int _seed = int.TryParse(Environment.GetEnvironmentVariable("MONKEY_SEED"), out int seed) ? seed : 17;

    readonly ConcurrentQueue<string> _complaints = [];
    readonly Random _chance = new(_seed);
    readonly ITestOutputHelper _output;
    readonly ClientFixture _game;
    readonly Monkey _monkey;
    readonly HashSet<int> _seen = [];

    /// <summary>With what led to each.</summary>
    readonly Dictionary<string, string> _faults = [];

    public MonkeyTests(ITestOutputHelper output)
    {
        _output = output;
        // The day changes while he plays.
        _game = new(server: new() { Seed = _seed, StoppedAt = new DateTimeOffset(2030, 1, 1, 23, 30, 0, TimeSpan.Zero), Log = _complaints.Enqueue }, isGuided: true);
        _game.World.Application.PageOpener = _ => { };
        _monkey = new Monkey(_game, _chance);
        Dbg.Out += OverhearNetwork;
    }

    ServerWorld World => _game.Server.World;

    public void Dispose()
    {
        Dbg.Out -= OverhearNetwork;
        _game.Dispose();
    }

    [Fact]
    public void Ten_minutes_of_random_hands_lead_to_no_error_and_no_dead_end()
    {
        _game.EnterLobby();
        try
        {
            for (int round = 0; _monkey.Played < Seconds; round++)
            {
                WithRole(Enrich);
                Play(_chance.Next(5, 25));
                Befall(round);
                Play(_chance.Next(15));
                _monkey.GoToLobby();
            }
        }
        finally
        {
            Collect();
            var unseen = Config_UI.Datas.Select(row => row.Value).Where(row => !_seen.Contains(row.UID)).Select(row => Path.GetFileName(row.Path));
            _output.WriteLine($"Seed {_seed}: {_monkey.Used.Count} controls were used. Never seen: {string.Join(", ", unseen)}");
            foreach (var (fault, trail) in _faults)
                _output.WriteLine($"{fault}\nafter\n{trail}");
        }
        Assert.Empty(_faults.Keys);
        Assert.True(_monkey.Used.Count > 300 && _seen.Count > 30, "he did not get far");
    }

    void Play(int seconds)
    {
        for (double end = _monkey.Played + seconds; _monkey.Played < end; Collect())
            _monkey.Act();
    }

    void Collect()
    {
        _seen.UnionWith(Sight.ShownViews);
        while (_complaints.TryDequeue(out string? complaint))
            _faults.TryAdd(complaint, _monkey.Trail);
        _game.Errors.ForEach(error => _faults.TryAdd(error, _monkey.Trail));
        _game.Lines.Clear();
    }

    /// <summary>What he has no hand in, wherever he just is.</summary>
    void Befall(int round)
    {
        if (round % 4 == 3)
        {
            _monkey.Note("the connection is lost");
            // A second login of his account is what makes the server hang up.
            RawClient.Enter(_game.Server, NylSingle.GetSingle<NetMobileHandler>()!.Identifier).Dispose();
        }
        else if (round % 2 == 0)
        {
            _monkey.Note("the server's time jumps");
            World.Hurry(TimeSpan.FromMinutes(6), TimeSpan.FromSeconds(10));
        }
        else if (round % 8 == 5)
        {
            _monkey.Note("his gold is gone");
            WithRole(role => World.Belongings.Take(role, World.Belongings.Money(ZqCurrencyType.GambleGold, role[ZqCurrencyType.GambleGold])));
        }
    }

    void Enrich(Oxnyl.Server.Role role)
    {
        var belongings = World.Belongings;
        foreach (var row in _chance.GetItems([.. World.Tables.Rows<Config_Props>()], 5))
            belongings.Give(role, new Goods(row.UID, Math.Clamp(row.StackLimit, 1, 20)));
        belongings.Give(role, belongings.Money(ZqCurrencyType.GambleGold, 500_000), belongings.Money(ZqCurrencyType.GambleGem, 2000));
        for (int level = role.Level; level < 12; level++)
            belongings.Give(role, belongings.Money(ZqCurrencyType.Exp, World.Tables.Row<Config_Exp>(level)!.RoleLevelUpNeedExp));
    }

    /// <summary>Nothing happens while he is logged out.</summary>
    void WithRole(Action<Oxnyl.Server.Role> action)
    {
        lock (World.Sync)
        {
            if (World.Roles.Playing.FirstOrDefault(role => role.Guid == Gate.Instance.PlayerEntityID) is { } role)
                action(role);
        }
    }

    /// <summary>The network's own log calls its milestones, refusals, a pool that has to grow and the end of a connection errors too.</summary>
    void OverhearNetwork(Dbg.LogLevel level, object? text)
    {
        string line = $"{text}".Split("] ", 2)[1];
        if (level == Dbg.LogLevel.Error && !Regex.IsMatch(line, @"\d+s,\d+ms$|::ListAvatar|^Error Code|CircularQueue|^失去|^network "))
            _complaints.Enqueue(line);
    }
}
