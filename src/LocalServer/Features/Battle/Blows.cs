using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>
/// The players' casts and hits. A client only says whom it has hit: the hit counts when its cast was paid and is recent, has not hit him yet, and reaches
/// him. What is too early or too far is dropped without a word, as an honest client on a slow line says that too.
/// </summary>
public sealed class Blows : Feature
{
    /// <summary>Of a cooldown, and units of the world: what the line may make of an honest cast.</summary>
    const double Patience = 0.9;
    const float Slack = 1.5f;

    static readonly TimeSpan _flight = TimeSpan.FromSeconds(1.5);

    /// <summary>A cast may come so much too early, when the one before it was held up. The next has to make up for that.</summary>
    static readonly TimeSpan _credit = TimeSpan.FromSeconds(0.35);

    public Blows(GameWorld world)
        : base(world)
    {
        var battles = world.Feature<Battles>();
        battles.On<CastSkillReq>(MsgId.CcCharacterCastSkill, Cast);
        battles.On<MakeDamageReq>(MsgId.CcMakeDamage, (hero, hit) => Hit(hero, hero.Battle.Heroes.Find(other => other.Guid == hit.Receiver), hit.SkillId));
        Cell.OnMonster<Foe, MakeDamageReq>(MsgId.CcMakeDamage, (call, foe, hit) => Hit(battles.HeroOf(call.Role)!, foe, hit.SkillId));
        battles.On<CC_MakeTreatmentReq>(MsgId.CcMakeTreatment, Treat);
        // The client asks for the buff of a skill that it casts, and for its end; here the cast brings it and the clock ends it.
        battles.On<CC_AddBuffReq>(MsgId.CcAddBuff, (_, _) => { });
        battles.On<CC_RemoveBuffReq>(MsgId.CcRemoveBuffReq, (_, _) => { });
    }

    /// <param name="way">From the one who has cast to his target.</param>
    /// <param name="margin">By so much the target may stand outside the area.</param>
    static bool Reaches(Hero.Cast cast, Vector2 way, float margin)
    {
        var (area, distance) = (cast.Level.AoeRange, way.Length());
        float angle = MathF.Abs(MathF.IEEERemainder(Course.HeadingOf(way) - cast.Heading, 360));
        return distance <= cast.Level.SkillRange + margin && cast.Skill.AttackType switch
        {
            ZqSkillAttackType.FanRange => Beside(angle - area.Angle / 2f) <= margin,
            ZqSkillAttackType.Line => Beside(angle) <= area.Breadth / 2f + margin,
            _ => true,
        };

        // How far the target is from a ray that misses it by so many degrees.
        float Beside(float degrees) => distance * MathF.Sin(float.DegreesToRadians(Math.Clamp(degrees, 0, 90)));
    }

    void Cast(Hero hero, CastSkillReq request)
    {
        if (!hero.IsAlive || Tables.Row<Config_UnitsSkillBasis>(request.SkillId) is not { } level)
            return;
        var skill = Tables.Row<Config_UnitsSkill>(level.SkillId)!;
        // The blows of a combo share their slot: each follows the one before it once, and waits for its cooldown.
        var last = hero.Casts.Values.Where(cast => cast.Skill.SlotType == skill.SlotType).MaxBy(cast => cast.Ready);
        bool isKnown = hero.Skills.Exists(known => known.SkillId == level.UID)
            || (last?.Skill.NextSkill == level.UID && Clock.Now - last.Time < _flight + TimeSpan.FromMilliseconds(skill.OutTime));
        if (!isKnown || Clock.Now < last?.Ready - _credit)
            return;
        if (World.Feature<SkillFeature>().PayCast(hero.Role, level) is { } refusal)
        {
            hero.Role.Player!.ShowError(refusal);
            return;
        }
        var ready = (last?.Ready > Clock.Now ? last.Ready : Clock.Now).AddMilliseconds(level.SkillCd * Patience);
        hero.Casts[level.UID] = new Hero.Cast(level, skill, Clock.Now, ready, hero.Role.Direction);
        var direction = Vector3.IsKnown(request.Direction) ? request.Direction : null;
        hero.Battle.Room.PushTo(hero.Guid, MsgId.CcCharacterCastSkill,
            new CastSkillResp { EntityId = hero.Guid, TargetId = request.TargetId, SkillId = level.UID, Direction = direction });
        foreach (int buff in level.Buff ?? [])
            AddBuff(hero, Tables.Row<Config_Buff>(buff)!);
    }

    void AddBuff(Hero hero, Config_Buff buff)
    {
        var (room, guid) = (hero.Battle.Room, World.NewGuid());
        room.PushTo(hero.Guid, MsgId.CcAddBuffSync,
            new CC_AddBuffSync { BuffList = { new PbBuffInfo { BuffGuid = guid, AddGuid = hero.Guid, BuffId = buff.UID, DurTime = buff.Duration } } });
        Clock.After(TimeSpan.FromMilliseconds(buff.Duration), () =>
            room.PushTo(hero.Guid, MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync { BuffGuidList = { guid } }));
    }

    Hero.Cast? CastOf(Hero hero, int skillId, bool cures) =>
        hero.IsAlive && hero.Casts.GetValueOrDefault(skillId) is { } cast && Clock.Now - cast.Time <= _flight
        && cast.Skill.DamageType == ZqBattleDamgeType.Cure == cures ? cast : null;

    void Hit(Hero hero, ICombatant? target, int skillId)
    {
        if (target == null || !Battle.AreEnemies(hero, target) || CastOf(hero, skillId, cures: false) is not { } cast)
            return;
        bool hitsMany = cast.Skill.AttackType is ZqSkillAttackType.Area or ZqSkillAttackType.FanRange or ZqSkillAttackType.Line;
        if (Reaches(cast, target.Place - hero.Place, target.Radius + Slack) && (hitsMany || cast.Hit.Count == 0) && cast.Hit.Add(target.Guid))
            hero.Battle.Strike(hero, target, cast.Level);
    }

    void Treat(Hero hero, CC_MakeTreatmentReq request)
    {
        if (request.Receiver != hero.Guid || CastOf(hero, request.SkillId, cures: true) is not { } cast || !cast.Hit.Add(hero.Guid))
            return;
        int amount = Math.Min(cast.Level.SkillDamage, hero.Attributes.MaxHp - hero.Attributes.Hp);
        hero.Attributes.Hp += amount;
        hero.Battle.Room.PushTo(hero.Guid, MsgId.CcMakeTreatment,
            new CC_MakeTreatmentResp { Treater = hero.Guid, Receiver = hero.Guid, SkillId = request.SkillId, TreatValue = amount });
        hero.Battle.ShowLife(hero);
    }
}
