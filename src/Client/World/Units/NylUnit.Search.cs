using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Finding units by place. A search sees 30 colliders at most. Its result lies in a store that the next search overwrites: copy what is kept, and do
/// not search from inside a filter.
/// </summary>
public partial class NylUnit
{
    const int MostHits = 30;

    static readonly Collider[] hits = new Collider[MostHits];
    static readonly NylUnit?[] searchTarget = new NylUnit?[MostHits];
    static readonly Dictionary<ZqSpeciesType, List<NylUnit>> dic = new(10);

    /// <summary>True puts the candidate into the result.</summary>
    public delegate bool SearchFilter<in T>(T candidate);

    public delegate bool SearchTargetFilter(NylUnit candidate, ZqTargetType type, ZqRelationType relation);

    /// <summary>What <see cref="SearchAttackTarget(float)"/> found last.</summary>
    public Wrapper<NylUnit> nearestEnemy { get; } = new();

    static PhysicsSpace Physics => World.Current.Physics;

    /// <summary>The living units around a point, by their kind.</summary>
    public static Dictionary<ZqSpeciesType, List<NylUnit>> SearchCircleRange(
        Vector3 origin, float range, SearchTargetFilter? filter, ZqTargetType type, ZqRelationType relation)
    {
        dic.Clear();
        foreach (var unit in SearchCircleRange(origin, range, found => found.UnitRoleData != null && filter?.Invoke(found, type, relation) != false))
        {
            if (unit == null)
                break;
            if (!dic.TryGetValue(unit.UnitRoleData!.AttackType, out var kind))
                dic[unit.UnitRoleData.AttackType] = kind = [];
            kind.Add(unit);
        }
        return dic;
    }

    /// <summary>The living units around a point; the rest of the array is empty.</summary>
    public static NylUnit?[] SearchCircleRange(Vector3 origin, float range, SearchFilter<NylUnit>? filter) =>
        Gather(Physics.FindInSphere(origin, range, ZqLayerMask.Fighting, hits), filter, looksAbove: true);

    [ForOthers]
    public static NylUnit?[] SearchCircleRangePlayers(Vector3 origin, float range) =>
        Gather(Physics.FindInSphere(origin, range, ZqLayerMask.Player | ZqLayerMask.Role, hits), static unit => unit.IsPlayer, looksAbove: true);

    /// <param name="angle">From one edge of the fan to the other, in degrees.</param>
    public static NylUnit?[] SearchFanRange(Vector3 origin, Vector3 direction, float range, float angle, SearchFilter<NylUnit>? filter) =>
        SearchCircleRange(origin, range, unit => IsFanRange(origin, direction, angle, unit) && filter?.Invoke(unit) != false);

    /// <summary>The living units in a box that stands on the ground ahead of a point.</summary>
    public static NylUnit?[] SearchLineForward(Vector3 origin, Vector3 direction, float wide, float height, float range, SearchFilter<NylUnit>? filter)
    {
        var half = new Vector3(wide, height, range) / 2;
        var center = origin + new Vector3(0, half.Y, 0) + direction * half.Z;
        return Gather(Physics.FindInBox(center, half, Angles.Look(direction), ZqLayerMask.Fighting, hits), filter, looksAbove: false);
    }

    public static bool IsFanRange(Vector3 origin, Vector3 direction, float angle, NylUnit candidate) =>
        NylEngineCommon.AngleBetween(direction, candidate.netPosition - origin) <= angle / 2;

    /// <summary>The nearest enemy in the range.</summary>
    public NylUnit? SearchAttackTarget(float range)
    {
        nearestEnemy.content = null;
        // Asked in every frame of a fight, so it does without the garbage of filters.
        foreach (var unit in SearchCircleRange(range, null))
        {
            if (unit != null && EnemyFilter(unit) && (nearestEnemy.content == null || DistanceTo(unit) < DistanceTo(nearestEnemy.content)))
                nearestEnemy.content = unit;
        }
        return nearestEnemy.content;
    }

    public Dictionary<ZqSpeciesType, List<NylUnit>> SearchAttackTarget(float range, ZqTargetType type, ZqRelationType relation) =>
        SearchCircleRange(netPosition, range, EnemyFilter, type, relation);

    public NylUnit?[] SearchCircleRange(float range, SearchFilter<NylUnit>? filter) => SearchCircleRange(netPosition, range, filter);

    public NylUnit?[] SearchFanRange(float range, float angle, SearchFilter<NylUnit>? filter) =>
        SearchFanRange(netPosition, Transform.Forward, range, angle, filter);

    public bool IsEnemy(NylUnit candidate) => NylUnitTools.IsEnemy(candidate, Camp, ZqUnitSelectMask.NoSkill);

    public bool IsTarget(NylUnit candidate, ZqTargetType type, ZqRelationType relation) =>
        NylUnitTools.IsTarget(candidate, this, type, relation, ZqUnitSelectMask.NoSkill);

    public bool EnemyFilter(NylUnit candidate) => candidate != this && candidate.IsAlive && IsEnemy(candidate);

    [ForOthers]
    public bool EnemyExcludeBuildingFilter(NylUnit candidate) => EnemyFilter(candidate);

    public bool EnemyFilter(NylUnit candidate, ZqTargetType type, ZqRelationType relation) =>
        candidate != this && candidate.IsAlive && IsTarget(candidate, type, relation);

    /// <summary>A filter that keeps the nearest in the wrapper, and gathers none.</summary>
    [ForOthers]
    public SearchFilter<NylUnit> NearestFilter(SearchFilter<NylUnit>? filter, Wrapper<NylUnit> pick)
    {
        var nearest = Least(DistanceTo, filter, pick);
        return candidate => nearest(candidate) && false;
    }

    /// <summary>A filter that keeps the nearest in the wrapper, and gathers each that was the nearest so far.</summary>
    [ForOthers]
    public SearchFilter<NylUnit> NearestFilter(SearchTargetFilter? filter, Wrapper<NylUnit> pick, ZqTargetType type, ZqRelationType relation) =>
        Least(DistanceTo, Bind(filter, type, relation), pick);

    /// <summary>The same for the one most straight ahead.</summary>
    [ForOthers]
    public SearchFilter<NylUnit> NearestForwardFilter(SearchTargetFilter? filter, Wrapper<NylUnit> pick, ZqTargetType type, ZqRelationType relation)
    {
        var forward = (Netransform.OrNone() ?? Transform).Forward;
        return Least(unit => NylEngineCommon.AngleBetween(forward, unit.netPosition - netPosition), Bind(filter, type, relation), pick);
    }

    /// <summary>The same for the one with the least life.</summary>
    [ForOthers]
    public SearchFilter<NylUnit> LowestHealthFilter(SearchTargetFilter? filter, Wrapper<NylUnit> pick, ZqTargetType type, ZqRelationType relation) =>
        Least(static unit => unit.hp, Bind(filter, type, relation), pick);

    static SearchFilter<NylUnit>? Bind(SearchTargetFilter? filter, ZqTargetType type, ZqRelationType relation) =>
        filter == null ? null : candidate => filter(candidate, type, relation);

    /// <summary>Of equals the first stays.</summary>
    static SearchFilter<NylUnit> Least(Func<NylUnit, float> measure, SearchFilter<NylUnit>? filter, Wrapper<NylUnit> pick)
    {
        float least = float.MaxValue;
        return candidate =>
        {
            if (filter?.Invoke(candidate) == false)
                return false;
            float value = measure(candidate);
            if (value >= least)
                return false;
            (least, pick.content) = (value, candidate);
            return true;
        };
    }

    static NylUnit?[] Gather(int found, SearchFilter<NylUnit>? filter, bool looksAbove)
    {
        Array.Clear(searchTarget);
        int count = 0;
        foreach (var hit in hits.AsSpan(0, found))
        {
            var unit = looksAbove ? hit.Object.GetComponentAbove<NylUnit>() : hit.Object.GetComponent<NylUnit>();
            if (unit is { IsAlive: true } && filter?.Invoke(unit) != false)
                searchTarget[count++] = unit;
        }
        Array.Clear(hits);
        return searchTarget;
    }

    float DistanceTo(NylUnit other) => NylEngineCommon.GetHorizontalDis(Transform, other.Transform);
}
