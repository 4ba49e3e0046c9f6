/*
 * Gives the battle tests a server with a stopped clock and short verbs for what a captain does.
 * Walk, Cast and Hit only send packets, so the server judges them; Put, AddCrab and Fell change
 * the world directly under its lock and skip the rules. Enter comes first, and what was sent is
 * handled and heard through the client's Settle.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;

namespace Oxnyl.Tests.Adventure;

/// <summary>A server whose clock stands, with captains who are nothing but their packets.</summary>
sealed class BattleFixture() : ServerFixture(new() { Seed = 3, StoppedAt = new DateTimeOffset(2030, 1, 1, 8, 0, 0, TimeSpan.Zero) })
{
    // Scenes, monsters and skills are numbered separately, so Cove and Thrust may share 280001.
    public const int Cove = 280001, Crab = 280027, King = 282027, Thrust = 280001, Harpoon = 220001, Whirlpool = 222001, Balm = 283001;
    public const int Breaker = 221001, Lance = 285001;

    public static void Walk(RawClient client, float x, float z = 0) =>
        client.Call(MsgId.CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new Vector3(x, 0, z) });

    public static void Cast(RawClient client, int skill) => client.Call(MsgId.CcCharacterCastSkill, new CastSkillReq { SkillId = skill });

    // A hit on a foe is addressed to the foe, one on a captain to the sender. The claimed damage
    // is absurd on purpose, so a server that believed it would fail the tests.
    public static void Hit(RawClient client, ICombatant target, int skill) => client.Call(target is Foe ? target.Guid : client.RoleGuid,
        MsgId.CcMakeDamage, new MakeDamageReq { Attacker = client.RoleGuid, Receiver = target.Guid, SkillId = skill, Damage = 1_000_000 });

    /// <param name="scene">The lobby for none.</param>
    public RawClient Enter(int scene = 0)
    {
        // Names count up from "captain 0", and a test can log in again by that name.
        var client = Keep(RawClient.Enter(Server, $"captain {ClientCount}"));
        if (scene > 0)
            client.Travel(scene);
        client.Settle();
        return client;
    }

    // Call this only for a client that is in a battle, since a missing hero is not checked for.
    public Hero HeroOf(RawClient client) => World.Feature<Battles>().HeroOf(World.Roles.Find(client.RoleGuid)!)!;

    /// <summary>Spares him the walk.</summary>
    public void Put(RawClient client, float x, float z = 0)
    {
        lock (World.Sync)
            HeroOf(client).Place = new(x, z);
    }

    public void Wait(double seconds) => World.Hurry(TimeSpan.FromSeconds(seconds));

    public Foe AddCrab(RawClient client, float x)
    {
        lock (World.Sync)
            return HeroOf(client).Battle.Add(Crab, new(x, 0), 0);
    }

    /// <summary>Ends them by a blow that no player has.</summary>
    public void Fell(ICombatant attacker, Battle battle, params IEnumerable<ICombatant> targets)
    {
        lock (World.Sync)
        {
            // The list is copied first because callers pass the battle's own Foes, which may
            // change as they fall.
            foreach (var target in targets.ToList())
                battle.Strike(attacker, target, new Oxnyl.Client.Config_UnitsSkillBasis { SkillDamage = 100_000 });
        }
    }
}
