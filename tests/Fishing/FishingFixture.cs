using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Role = Oxnyl.Server.Role;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Tests.Fishing;

/// <summary>A server whose clock stands and whose chance is seeded, with players at its tables who are nothing but their packets.</summary>
sealed class FishingFixture : ServerFixture
{
    public const int Reef = 2001, Canyon = 3001, Shot = 1001, Clownfish = 1027;

    public FishingFixture(bool hasGuests = false)
        : base(new() { Seed = 5, StoppedAt = new DateTimeOffset(2030, 1, 1, 8, 0, 0, TimeSpan.Zero) }) =>
        World.Feature<TableGuests>().AreWelcome = hasGuests;

    /// <summary>A new player in the lobby, of a level for every room.</summary>
    public RawClient Enter()
    {
        var client = Keep(RawClient.Enter(Server, $"angler {ClientCount}"));
        client.Settle();
        RoleOf(client).Level = 10;
        return client;
    }

    /// <summary>A new player at a table. What he was told on the way is in <paramref name="heard"/>.</summary>
    public RawClient Sit(out Heard heard, int scene = Reef)
    {
        var client = Enter();
        client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = scene });
        client.Settle();
        client.ReportLoaded();
        heard = client.Settle();
        return client;
    }

    public RawClient Sit(int scene = Reef) => Sit(out _, scene);

    public Role RoleOf(RawClient client) => World.Roles.Find(client.RoleGuid)!;

    public Seat SeatOf(RawClient client) => RoleOf(client).Of<Angler>().Seat!;

    public void Wait(double seconds) => World.Hurry(TimeSpan.FromSeconds(seconds));

    /// <summary>Puts a fish that hardly moves near the middle of his pond.</summary>
    /// <param name="pays">How many bets, if not what its kind does.</param>
    public Fish Add(RawClient client, int kind = Clownfish, float x = 0, int pays = 0)
    {
        var table = SeatOf(client).Table;
        var species = Species.Of(kind, table.Rules.UID, World.Tables);
        lock (World.Sync)
            return table.Pond.Add(pays > 0 ? new Species(species.Row, pays, pays) : species, new Course(Pond.Middle + new Vector2(x, 0), 90), 0.001f);
    }

    /// <summary>Shoots and hits until the fish is caught, and gives what was said with the last hit.</summary>
    public Heard Catch(RawClient client, Fish fish)
    {
        RoleOf(client).Gold += 1_000_000;
        for (int volley = 0; volley < 2000; volley++)
        {
            lock (World.Sync)
            {
                // Paid bullets without the wait between shots: the pond stays as it is.
                for (int i = 0; i < 50; i++)
                    SeatOf(client).Magazine.Load(SeatOf(client).Stake, spreads: false, World.Clock.Now);
            }
            for (int i = 0; i < 50; i++)
                Hit(client, fish);
            var heard = client.Settle();
            if (!RoleOf(client).Room!.Monsters.ContainsKey(fish.Guid))
                return heard;
        }
        throw new InvalidOperationException($"{fish.Species.Row.MonsterName} cannot be caught");
    }

    public static void Shoot(RawClient client, int skill = Shot) =>
        client.Call(MsgId.CcCharacterCastSkill, new CastSkillReq { SkillId = skill, Direction = new Vector3(0.6f, 0.8f, 0) });

    public static void Hit(RawClient client, Fish fish, long? attacker = null) =>
        client.Call(fish.Guid, MsgId.CcMakeDamage, new MakeDamageReq { Attacker = attacker ?? client.RoleGuid, Receiver = fish.Guid, SkillId = Shot });
}
