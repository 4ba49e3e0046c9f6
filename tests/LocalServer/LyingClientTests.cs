using System.Collections.Concurrent;
using System.Net.Sockets;
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Server;

/// <summary>
/// Every request that any feature has registered, with random and extreme values, from several players in all kinds of rooms. A lie that gets a new kind
/// of answer is kept and varied, so the lies find their way past the first refusals.
/// </summary>
public sealed class LyingClientTests : IAsyncLifetime
{
    /// <summary>Other seeds and more turns search further.</summary>
    const int Seed = 9, Turns = 800;
    const int Players = 5, LiesATurn = 15;
    const int Crab = 280027, King = 282027, Cove = 280001, Reef = 5001028;

    readonly ConcurrentQueue<string> _log = [];
    readonly Random _chance = new(Seed);
    readonly LocalServer _server;
    readonly List<Liar> _liars;
    readonly List<Request> _requests;

    /// <summary>The first request that led to each.</summary>
    readonly Dictionary<string, string> _failures = [];

    public LyingClientTests()
    {
        _server = LocalServer.Start(new() { Seed = Seed, StoppedAt = new DateTimeOffset(2030, 1, 1, 8, 0, 0, TimeSpan.Zero), Log = _log.Enqueue });
        var ids = Hearsay.IdsOf(World.Tables);
        _liars = [.. Enumerable.Range(0, Players).Select(number => new Liar($"liar {number}", new Hearsay(ids)))];
        // The round trip is what tells that a request has been dealt with.
        _requests = [.. World.Base.Requests.Concat(World.Cell.Requests).Distinct().Where(request => request.Id != MsgId.CcTestRtt)
            .Select(request => new Request(request.Id, request.IsOfMonster, [new Lie(request.Message)]))];
    }

    ServerWorld World => _server.World;

    [Fact]
    public void No_request_makes_the_server_fail()
    {
        _liars.ForEach(Connect);
        for (int turn = 0; turn < Turns; turn++)
        {
            var liar = Any(_liars);
            Try(liar, "a turn of fate", () => Befall(liar));
            // Neighbours in the list belong to one feature, and build on each other.
            int first = _chance.Next(_requests.Count);
            for (int i = 0; i < LiesATurn; i++)
                Tell(liar, _requests[(first + _chance.Next(12)) % _requests.Count]);
        }
        _liars.ForEach(liar => liar.Client.Dispose());
        Wait.Until(() => OnServer(() => !World.Roles.Playing.Any()));
        Pass(TimeSpan.FromDays(40));
        Check("the end");

        Assert.True(_failures.Count == 0, string.Join("\n\n", _failures.Select(failure => $"After {failure.Value}:\n{failure.Key}")));
        Assert.Empty(World.Rooms.All);
        int further = _requests.Count(request => request.Answers.Count > 1);
        Assert.True(further > _requests.Count / 2, $"only {further} of {_requests.Count} kinds of lies got further than the first refusal");
    }

    public Task InitializeAsync() => Task.CompletedTask;

    public async Task DisposeAsync() => await _server.DisposeAsync();

    T Any<T>(IReadOnlyList<T> all) => all[_chance.Next(all.Count)];

    T OnServer<T>(Func<T> look)
    {
        lock (World.Sync)
            return look();
    }

    /// <summary>Also while his last connection still stands.</summary>
    void Connect(Liar liar)
    {
        using var earlier = liar.Client;
        liar.Client = RawClient.Enter(_server, liar.Device, call => liar.Known.Hear((MsgId)call.RpcId, call.EntityId, call.RpcBody));
        foreach (string name in (string[])["guid", "roleguid", "targetguid"])
            liar.Known.Learn(name, OnServer(() => World.Roles.All.Select(role => role.Guid).ToList()));
        Enrich(World.Roles.Find(liar.Client.RoleGuid)!);
    }

    void Enrich(Oxnyl.Server.Role role)
    {
        lock (World.Sync)
        {
            role.Level = Math.Max(role.Level, _chance.Next(20));
            foreach (var row in _chance.GetItems([.. World.Tables.Rows<Config_Props>()], 8))
                World.Belongings.Give(role, new Goods(row.UID, row.StackLimit > 1 ? Math.Min(row.StackLimit, 40) : 1));
            World.Belongings.Give(role, World.Belongings.Money(ZqCurrencyType.GambleGold, 500_000), World.Belongings.Money(ZqCurrencyType.GambleGem, 2000));
        }
    }

    void Befall(Liar liar)
    {
        int lot = _chance.Next(100);
        if (lot < 2)
            Connect(liar);
        else if (lot < 3)
            Pass(TimeSpan.FromHours(Any([1, 9, 30])));
        else if (lot < 13)
            Enrich(World.Roles.Find(liar.Client.RoleGuid)!);
        else if (lot < 23)
            liar.Client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = OnServer(() => Any(World.Tables.Rows<Config_Scene>()).UID) });
        else if (lot < 50)
            World.Hurry(TimeSpan.FromSeconds(2), TimeSpan.FromSeconds(0.5));
        else if (lot < 56)
            liar.Client.Call(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 50 });
        else if (lot < 66)
            Fight(liar);
        Listen(liar);
    }

    /// <summary>Chance alone would seldom bring him into a battle, and never to a kill. Once there, he lies about it at length.</summary>
    void Fight(Liar liar)
    {
        var role = World.Roles.Find(liar.Client.RoleGuid)!;
        if (HeroOf(role) == null)
            SetOut(liar);
        if (HeroOf(role) is not { } hero)
            return;
        lock (World.Sync)
        {
            hero.Place = new(_chance.Next(60), 0);
            var crab = hero.Battle.Add(Any([Crab, Crab, King]), hero.Place, 0);
            liar.Known.Learn("skillid", hero.Skills.ConvertAll(skill => skill.SkillId));
            liar.Known.Learn("triggerid", World.Tables.TriggerActions.Select(record => record.DataIndex).ToList());
            var (winner, loser) = Any<(ICombatant, ICombatant)>([(hero, crab), (hero, crab), (crab, hero)]);
            hero.Battle.Strike(winner, loser, new() { SkillDamage = Any([0, 100_000, 100_000]) });
        }
        // Hits and picks are heard only after a cast or a drop.
        foreach (int skill in OnServer(() => hero.Skills.ConvertAll(known => known.SkillId)))
            liar.Client.Call(MsgId.CcCharacterCastSkill, new CastSkillReq { SkillId = skill });
        Listen(liar);
        foreach (var request in _requests.Where(request => IsOfBattles(request.Id)))
            Tell(liar, request);

        static bool IsOfBattles(MsgId id) => id is (>= MsgId.CcUpdateVolatileData and <= MsgId.CcWillCreateMonsterNotify)
            or MsgId.CcPickDropItem or MsgId.CcDiceForDropItem or (>= MsgId.CcArenaSkillChoiceSync and <= MsgId.CcArenaLvSync);
    }

    void SetOut(Liar liar)
    {
        int way = _chance.Next(3);
        liar.Client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = way == 0 ? Cove : World.Options.LobbyScene });
        Listen(liar);
        if (way == 0)
            return;
        liar.Client.Call(way == 1 ? MsgId.CbChaosArenaMatch : MsgId.CbDomeMatchReq, new NoneReq());
        Listen(liar);
        Pass(TimeSpan.FromSeconds(4));
        liar.Client.Call(way == 1 ? MsgId.CbChaosArenaEnterPrepareRoom : MsgId.CbEnterDomeRoomReq, new CB_EnterChaosArenaPrepareRoomReq { Enter = true });
        Listen(liar);
        Pass(TimeSpan.FromSeconds(8));
    }

    Hero? HeroOf(Oxnyl.Server.Role role) => OnServer(() => World.Feature<Battles>().HeroOf(role));

    void Pass(TimeSpan time) => World.Hurry(time, time / 4);

    void Tell(Liar liar, Request request)
    {
        var (message, lie) = Any(request.Lies).Tell(liar.Known, _chance, Any([0, 0.3, 0.3, 1]));
        long monster = OnServer(() => Any([0, .. World.Roles.Find(liar.Client.RoleGuid)!.Room?.Monsters.Keys ?? []]));
        Try(liar, $"{request.Id} {new string([.. message.ToString()!.Take(300)])}", () =>
        {
            if (request.IsOfMonster || _chance.Next(4) > 0)
                liar.Client.Call(request.IsOfMonster ? monster : liar.Client.RoleGuid, request.Id, message);
            else
                liar.Client.Ask(request.Id, message);
            if (request.Answers.Add(Listen(liar)))
                request.Lies.Add(lie);
        });
    }

    /// <summary>Takes what he has been sent, and says of what kind it was. Now and then he goes on talking while his scene loads.</summary>
    string Listen(Liar liar)
    {
        var heard = liar.Client.Settle();
        liar.Known.Learn("itemguid", heard.All<CC_DropItemSync>(MsgId.CcDropItemSync).ConvertAll(push => push.DropItem.Guid));
        heard.FindAll(message => message.EntityId == 0).ForEach(push => liar.Known.Hear(push.Id, 0, push.Body));
        string kind = string.Join(' ', heard.Select(message => $"{message.Id}{Code(message.Body)}").Distinct().Take(4));
        liar.IsLoading |= heard.Exists(message => message.Id == MsgId.CbPshEnterRoomResult);
        if (liar.IsLoading && _chance.Next(3) > 0)
        {
            liar.IsLoading = false;
            liar.Client.ReportLoaded();
            Listen(liar);
        }
        return kind;

        // A reply that can refuse has the code as its first field.
        static string Code(ByteString body) => body is [8, ..] && NoneResp.Parser.ParseFrom(body).Ret is > 100 and < 2000 and var code ? $":{code}" : "";
    }

    void Try(Liar liar, string what, Action act)
    {
        try
        {
            act();
        }
        catch (Exception e) when (e is EndOfStreamException or SocketException)
        {
            if (_log.IsEmpty)
                _log.Enqueue($"the connection ended: {e.Message}");
            Check(what);
            Connect(liar);
        }
        Check(what);
    }

    void Check(string what)
    {
        while (_log.TryDequeue(out string? line))
            _failures.TryAdd(line, what);
        lock (World.Sync)
        {
            foreach (var role in World.Roles.All)
            {
                if (Enum.GetValues<ZqCurrencyType>().Any(currency => currency <= ZqCurrencyType.VipExp && role[currency] is < 0 or > Belongings.Most))
                    _failures.TryAdd("a purse holds what cannot be", what);
                if (!float.IsFinite(role.Position.X + role.Position.Y + role.Position.Z + role.Direction))
                    _failures.TryAdd("a role stands nowhere", what);
            }
        }
    }

    sealed record Liar(string Device, Hearsay Known)
    {
        public RawClient Client { get; set; } = null!;

        public bool IsLoading { get; set; }
    }

    sealed record Request(MsgId Id, bool IsOfMonster, List<Lie> Lies)
    {
        public HashSet<string> Answers { get; } = [];
    }
}
