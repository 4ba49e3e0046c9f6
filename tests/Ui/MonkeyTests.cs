using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using Xunit.Abstractions;
using ZqNetWork;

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

    public MonkeyTests(ITestOutputHelper output)
    {
        _output = output;
        // The day changes while he plays.
        _game = new(server: new() { Seed = _seed, StoppedAt = new DateTimeOffset(2030, 1, 1, 23, 53, 0, TimeSpan.Zero), Log = _complaints.Enqueue }, isGuided: true);
        _game.World.Application.PageOpener = _ => { };
        Dbg.Out += OverhearNetwork;
    }

    public void Dispose()
    {
        Dbg.Out -= OverhearNetwork;
        _game.Dispose();
    }

    [Fact]
    public void Ten_minutes_of_random_hands_lead_to_no_error_and_no_dead_end()
    {
        _game.EnterLobby();
        var monkey = new Monkey(_game, _chance);
        var (faults, views) = (new Dictionary<string, string>(), new HashSet<int>());
        try
        {
            for (int round = 1; monkey.Played < Seconds; round++)
            {
                Enrich();
                for (double end = monkey.Played + _chance.Next(10, 40); monkey.Played < end;)
                    Act();
                if (round % 4 == 0)
                {
                    monkey.Note("the connection is lost");
                    // A second login of his account is what makes the server hang up.
                    RawClient.Enter(_game.Server, NylSingle.GetSingle<NetMobileHandler>()!.Identifier).Dispose();
                    for (int i = _chance.Next(20); i > 0; i--)
                        Act();
                }
                monkey.GoToLobby();
            }
        }
        finally
        {
            Collect();
            _output.WriteLine($"{monkey.Used.Count} controls; never seen: {string.Join(", ", Config_UI.Datas.Select(row => row.Value).Where(row => !views.Contains(row.UID)).Select(row => Path.GetFileName(row.Path)))}");
            _output.WriteLine(string.Join("\n\n", faults.Select(fault => $"{fault.Key}\nafter\n{fault.Value}")));
        }
        Assert.True(faults.Count == 0, $"Seed {_seed}: {faults.Keys.FirstOrDefault()}");
        Assert.True(monkey.Used.Count > 200 && views.Count > 25, "he did not get far");

        void Act()
        {
            monkey.Act();
            views.UnionWith(Sight.ShownViews);
            Collect();
        }

        void Collect()
        {
            while (_complaints.TryDequeue(out string? complaint))
                faults.TryAdd(complaint, monkey.Trail);
            _game.Errors.ForEach(error => faults.TryAdd(error, monkey.Trail));
            _game.Lines.Clear();
        }
    }

    /// <summary>The network's own log calls its milestones, refusals and the end of a connection errors too.</summary>
    void OverhearNetwork(Dbg.LogLevel level, object? text)
    {
        string line = $"{text}".Split("] ", 2)[1];
        if (level == Dbg.LogLevel.Error && !Regex.IsMatch(line, @"\d+s,\d+ms$|::ListAvatar|^Error Code|^失去|^network "))
            _complaints.Enqueue(line);
    }

    void Enrich()
    {
        var world = _game.Server.World;
        lock (world.Sync)
        {
            if (world.Roles.Find(Gate.Instance.PlayerEntityID) is not { } role)
                return;
            foreach (var row in _chance.GetItems([.. world.Tables.Rows<Config_Props>()], 5))
                world.Belongings.Give(role, new Goods(row.UID, Math.Clamp(row.StackLimit, 1, 20)));
            world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.GambleGold, 500_000), world.Belongings.Money(ZqCurrencyType.GambleGem, 2000));
            while (role.Level < 12)
                world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.Exp, world.Tables.Row<Config_Exp>(role.Level)!.RoleLevelUpNeedExp));
        }
    }
}
