/*
 * Runs one monster of a battle, driven by Tick: it moves, counts down its timers and, when it is
 * not busy, picks between standing, fighting and going home. FindEnemy settles the target, and
 * Fight then attacks through Use, waits, or walks to a post that PostAt chooses. An attack
 * outlives its tick, since Use leaves the swing and the landing to the world's clock, and both
 * look again at what has changed by then. Foes read each other's _enemy and _side to spread round
 * a target. Changes of movement and behaviour are pushed to the room as they happen.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>
/// A monster that fights. It makes for the nearest enemy in sight, uses the first of its skills that is ready and reaches him, and goes home when nobody
/// is left. It walks as the clients show it: straight on in the heading that they were last told.
/// </summary>
public sealed class Foe : Monster, ICombatant
{
    /// <summary>Clients are told of a new heading once it differs by so many degrees.</summary>
    const float TurnStep = 10;

    /// <summary>Seconds that a newcomer takes to look about.</summary>
    const float Waking = 1;

    /// <summary>So many can stand round one enemy.</summary>
    const int Sides = 6;

    readonly Battle _battle;
    readonly Vector2 _home;
    /// <summary>
    /// Order matters: Fight takes the first usable skill and treats the range of the last as the
    /// monster's reach, so the list may not be empty.
    /// </summary>
    readonly Config_UnitsSkillBasis[] _skills;
    /// <summary>
    /// Seconds left for the skill at the same index of _skills. Zero or less means ready, so a new
    /// monster has them all at hand.
    /// </summary>
    readonly float[] _cooling;
    ICombatant? _enemy;
    float _busy = Waking;
    bool _walks;

    /// <summary>The side of its enemy that it has taken.</summary>
    int _side = -1;

    public Foe(Battle battle, Config_MonsterBasis row, Vector2 place, float heading)
        : base(new PbNpcInfo { MonsterUid = row.UID, CampId = (int)row.Camp })
    {
        var tables = battle.World.Tables;
        (_battle, Row, _home, Place, Heading) = (battle, row, place, place, heading);
        Grade = tables.Rows<Config_MonsterAttrGroup>().First(grade => grade.AttrGroupId == row.AttrGroupId);
        var kind = tables.Row<Config_Roles>(Grade.AttrId)!;
        // Speeds are carried in thousandths of a unit per second; Tick divides by 1000 again.
        int speed = kind.RunSpeedInit * 1000;
        Info.AttrInfo = new PbAttrInfo { MaxHp = kind.HPInit, Hp = kind.HPInit, PhyDefence = kind.PhyDefenceInit, WalkSpd = speed, RunSpd = speed };
        _skills = [.. row.AllSkillID.Select(id => tables.Row<Config_UnitsSkillBasis>(id)!)];
        _cooling = new float[_skills.Length];
    }

    public Config_MonsterBasis Row { get; }

    public Config_MonsterAttrGroup Grade { get; }

    public PbAttrInfo Attributes => Info.AttrInfo;

    public ZqCamp Camp => Row.Camp;

    public Vector2 Place { get; private set; }

    public float Heading { get; private set; }

    /// <summary>
    /// Has a floor for thin rows: 0.4 counts as 0.7. Hides goes by the row's own value instead.
    /// </summary>
    public float Radius => Math.Max(0.7f, Row.Radius);

    public bool IsAlive => Attributes.Hp > 0;

    /// <summary>
    /// Refreshes and returns the one Info that also holds Attributes, so the wounds in it are
    /// current and a caller must not treat it as a private copy.
    /// </summary>
    public override PbNpcInfo Describe()
    {
        (Info.Positon, Info.Rotaion) = (Ground.InSpace(Place), new Vector3 { Y = Heading });
        return Info;
    }

    public CharacterRunResp Movement() =>
        new() { EntityId = Guid, Run = _walks, Direction = Ground.InSpace(Course.Direction(Heading)), Postion = Ground.InSpace(Place) };

    public void Behave(BhvID behaviour, IMessage? arguments = null) => _battle.Room.PushTo(Guid, MsgId.CcMonsterAibehavior,
        new MonsterAIBehavior { BehaviorId = (int)behaviour, BehaviorArgs = arguments?.ToByteString() ?? ByteString.Empty });

    public void Tick(float seconds)
    {
        // Moves before deciding, so that the choices below start from the new place. A WalkSpd of
        // 3000 over 0.1 seconds makes 0.3 units.
        if (_walks)
            Place = Battle.Within(Place + Course.Direction(Heading) * (Attributes.WalkSpd / 1000f * seconds));
        // Stands before the busy check because skills cool during a warning or a swing too.
        for (int i = 0; i < _cooling.Length; i++)
            _cooling[i] -= seconds;
        if ((_busy -= seconds) > 0)
            return;
        // The message about going home is sent only when Walk sets out from standing. Within one
        // unit of home counts as there, which spares it from circling a point that its steps
        // overshoot.
        if (_battle.IsTruce)
            Stop();
        else if (FindEnemy() is { } enemy)
            Fight(enemy);
        else if (Vector2.Distance(Place, _home) < 1)
            Stop();
        else if (Walk(_home))
            Behave(BhvID.BhvGoBornLocation);
    }

    ICombatant? FindEnemy()
    {
        // The present enemy is measured by the chase range, others by the search range. With 15
        // and 8, one at a gap of 12 is kept but would not be newly noticed. A nearer one in sight
        // still takes over, and with nobody left the result is null.
        var nearest = _battle.All.Where(other => other.IsAlive && Battle.AreEnemies(this, other)
            && Battle.Gap(this, other) <= (other == _enemy ? Row.ChaseEnemyRang : Row.SearchEnemyRang)).MinBy(other => Battle.Gap(this, other));
        if (nearest != _enemy)
            Behave(BhvID.BhvFindEnemy, new BhvArg_FindEnemy { HasEnemy = nearest != null, EnemyEntityId = nearest?.Guid ?? 0 });
        return _enemy = nearest;
    }

    void Fight(ICombatant enemy)
    {
        float gap = Battle.Gap(this, enemy), reach = _skills[^1].SkillRange;
        // Gives the index of the first skill that is both cooled and in range, or -1.
        int ready = Enumerable.Range(0, _skills.Length).FirstOrDefault(i => _cooling[i] <= 0 && gap <= _skills[i].SkillRange, -1);
        // Chosen even when a skill is ready, because this also renews _side, which the other foes
        // count.
        var post = PostAt(enemy, reach - 0.3f);
        // In a crowd it goes round to a side of its own.
        bool isCrowded = Vector2.Distance(Place, post) > 0.5f
            && _battle.Foes.Exists(other => other != this && other != enemy && Battle.Gap(this, other) < 1.3f);
        // Attacking comes before finding a better place. While skills cool it holds its ground
        // only if it is in reach, not crowded and not covering a captain.
        if (ready >= 0)
            Use(ready, enemy);
        else if (gap <= reach && !isCrowded && !Hides(Place, enemy))
            Stop();
        else if (Walk(post))
            Behave(BhvID.BhvGoToEnemy, new BhvArg_GoToEnemy { Range = reach, TargetPos = Ground.InSpace(enemy.Place) });
    }

    /// <summary>Players look from the near edge: a large monster between them and their captain would cover him.</summary>
    bool Hides(Vector2 place, ICombatant enemy) => Row.Radius >= 1 && enemy is Hero && place.Y < enemy.Place.Y - 0.8f;

    Vector2 PostAt(ICombatant enemy, float distance)
    {
        // Tuples compare from left to right: a side that does not hide the enemy wins, then the
        // one with the fewest takers, then the nearest. Past six foes, sides are shared evenly by
        // that count.
        _side = Enumerable.Range(0, Sides).MinBy(side => (Hides(Post(side), enemy), Takers(side), Vector2.Distance(Place, Post(side))));
        return Post(_side);

        // Leaves itself out, or its own claim would drive it from side to side.
        int Takers(int side) => _battle.Foes.Count(other => other != this && other._enemy == enemy && other._side == side);

        // Sides start at 30 degrees and lie 60 apart, so side 2 is at 150.
        Vector2 Post(int side) => Battle.Within(enemy.Place + Course.Direction(30 + side * 360f / Sides) * distance);
    }

    /// <summary>
    /// Cooldown and busy time both start here, with the warning included: a warning of 1.5 seconds
    /// and a duration of 800 milliseconds keep it busy for 2.3 seconds.
    /// </summary>
    void Use(int number, ICombatant enemy)
    {
        var (level, clock) = (_skills[number], _battle.World.Clock);
        var skill = _battle.World.Tables.Row<Config_UnitsSkill>(level.SkillId)!;
        // Set before Stop, whose movement message carries the heading.
        Heading = Course.HeadingOf(enemy.Place - Place);
        Stop();
        (_cooling[number], _busy) = (level.SkillCd / 1000f, skill.WarningTime + skill.Duration / 1000f);
        if (skill.WarningTime <= 0)
        {
            Swing();
            return;
        }
        Behave(BhvID.BhvWarningWaitTime, new BhvArg_WarningWaitTime { SkillSlotType = (int)skill.SlotType, SkillUid = level.UID, TargetGuid = enemy.Guid });
        clock.After(TimeSpan.FromSeconds(skill.WarningTime), Swing);

        void Swing()
        {
            // It may have died during the warning.
            if (!IsAlive)
                return;
            Behave(BhvID.BhvUseSkillWait, new BhvArg_UseSkillWait
            {
                SkillSlotType = (int)skill.SlotType,
                SkillUid = level.UID,
                Wait = skill.Duration / 1000f,
                TargetGuid = enemy.Guid,
            });
            clock.After(TimeSpan.FromMilliseconds(skill.BeforeDelay), Land);
        }

        // Who has stepped back in time is missed.
        void Land()
        {
            // Without an area attack only the chosen enemy can be hit. The list is copied so that
            // the loop does not hang on the battle's collection while Strike runs.
            foreach (var other in _battle.All.Where(other => skill.AttackType == ZqSkillAttackType.Area || other == enemy).ToList())
            {
                // Measured at the landing, not at the start. With a range of 2, a hero of radius
                // 0.5 is hit at a gap of 2.5 and missed at 2.6.
                if (IsAlive && Battle.AreEnemies(this, other) && Battle.Gap(this, other) <= level.SkillRange + other.Radius)
                    _battle.Strike(this, other, level);
            }
        }
    }

    /// <summary>Makes for a place. True when it was standing.</summary>
    bool Walk(Vector2 goal)
    {
        var (wanted, stood) = (Course.HeadingOf(goal - Place), !_walks);
        // The remainder takes the short way round the circle: 358 against 4 differs by 6, so it
        // keeps its course. Heading then stays as it was too, or the place kept here would drift
        // from what clients draw.
        if (stood || MathF.Abs(MathF.IEEERemainder(wanted - Heading, 360)) >= TurnStep)
        {
            (Heading, _walks) = (wanted, true);
            _battle.Room.PushTo(Guid, MsgId.CcCharacterRun, Movement());
        }
        return stood;
    }

    void Stop()
    {
        // Tick may call this again and again; only the first call after walking sends anything.
        if (!_walks)
            return;
        // Cleared first, since Movement reads it.
        _walks = false;
        _battle.Room.PushTo(Guid, MsgId.CcCharacterRun, Movement());
        Behave(BhvID.BhvStop);
    }
}
