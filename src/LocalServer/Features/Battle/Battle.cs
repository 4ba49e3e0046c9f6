using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>Those who fight in one room, and what their blows do.</summary>
public sealed class Battle(Room room, GameWorld world)
{
    const float CriticalFactor = 1.6f, CriticalChance = 0.08f;

    /// <summary>So much defence halves a wound; so many points of criticals make every other blow one.</summary>
    const float Half = 200;

    /// <summary>The corners of the ground that the level lets anybody walk on.</summary>
    static readonly Vector2 _from = new(-3, -5), _to = new(66, 4.5f);

    /// <summary>Who has fallen, and by whose blow.</summary>
    public event Action<ICombatant, ICombatant>? Fallen;

    public Room Room { get; } = room;

    public GameWorld World { get; } = world;

    public List<Hero> Heroes { get; } = [];

    public List<Foe> Foes { get; } = [];

    /// <summary>Nobody strikes, and the monsters wait.</summary>
    public bool IsTruce { get; set; }

    public IEnumerable<ICombatant> All => Heroes.Concat<ICombatant>(Foes);

    public static bool AreEnemies(ICombatant one, ICombatant other) => one != other && (one.Camp != other.Camp || one.Camp == ZqCamp.Chaos);

    public static float Gap(ICombatant one, ICombatant other) => Vector2.Distance(one.Place, other.Place);

    /// <summary>The nearest place at which one can stand.</summary>
    public static Vector2 Within(Vector2 place) => Vector2.Clamp(place, _from, _to);

    public Foe Add(int monsterId, Vector2 place, float heading, int triggerId = 0, int index = 0)
    {
        var foe = new Foe(this, World.Tables.Row<Config_MonsterBasis>(monsterId)!, place, heading);
        (foe.Info.TriggerId, foe.Info.TriggerIndex, foe.Info.ControlEntity) = (triggerId, index, Room.Controller?.Role!.Guid ?? 0);
        Foes.Add(foe);
        Room.Add(foe);
        return foe;
    }

    public void Strike(ICombatant attacker, ICombatant target, Config_UnitsSkillBasis skill)
    {
        if (IsTruce || !target.IsAlive)
            return;
        var (own, other) = (attacker.Attributes, target.Attributes);
        bool isCritical = World.Chance.NextSingle() < CriticalChance + own.PhyCritical / (own.PhyCritical + Half);
        float force = (skill.SkillDamage + World.Chance.Next(own.MinAttack, own.MaxAttack + 1)) * World.Chance.Between(0.9f, 1.1f);
        int damage = Math.Max(1, (int)(force * (isCritical ? CriticalFactor : 1) * Half / (Half + other.PhyDefence)));
        other.Hp = Math.Max(0, other.Hp - damage);
        Room.PushTo(target.Guid, MsgId.CcRecvDamage, new MakeDamageResp
        {
            Attacker = attacker.Guid,
            Receiver = target.Guid,
            SkillId = skill.UID,
            Damage = damage,
            IsCritical = isCritical,
            AtkRetType = (int)ZqAtkRetType.Hit,
        });
        ShowLife(target);
        if (target.IsAlive)
            return;
        if (target is Foe foe)
            Remove(foe);
        (attacker as Hero)?.Kills += 1;
        Fallen?.Invoke(target, attacker);
    }

    public void ShowLife(ICombatant who) =>
        Room.PushTo(who.Guid, MsgId.CcCharacterAttrSync,
            new CC_CharacterAttrSync { Guid = who.Guid, AttrInfo = who.Attributes, AttrBaseInfo = who.Attributes });

    public void Tick(float seconds)
    {
        foreach (var hero in Heroes)
            hero.Tick(seconds);
        // A blow may take a monster out of the list.
        foreach (var foe in Foes.ToArray())
        {
            if (foe.IsAlive)
                foe.Tick(seconds);
        }
    }

    void Remove(Foe foe)
    {
        Foes.Remove(foe);
        Room.Remove(foe, tell: false);
        Room.Push(MsgId.CcMonsterDeadSync, new MonsterDeadSync { Guid = foe.Guid, Postion = Ground.InSpace(foe.Place), Dir = foe.Heading });
    }
}
