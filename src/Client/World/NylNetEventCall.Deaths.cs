using System.Numerics;
using Google.Protobuf.Collections;
using Oxnyl.Engine;
using MonsterDeadAffectItem = Q7GameMessage.MonsterDeadAffectItem;

namespace Oxnyl.Client;

/// <summary>A dying fish may take others along: lightning strikes them, or a whirlpool draws them in. Each pays when its show is over.</summary>
public partial class NylNetEventCall
{
    /// <summary>Seconds from the lightning to the end of the fish.</summary>
    const float StrikeTime = 0.5f;

    /// <summary>The fish whirl above all others, and the whirlpool below them.</summary>
    const float WhirlDepth = 5, WhirlpoolDepth = 4;

    /// <summary>The fish in such a show.</summary>
    readonly HashSet<(NylUnit Fish, int Life)> carried = [];

    /// <summary>Lets a fish circle a point, and then draws it in.</summary>
    /// <param name="done">Called at the end, and also when the fish ends before.</param>
    public void OnSpiralRotate(int offset, NylUnit target, Vector3 center, Action done)
    {
        // Degrees and shares of the way in a second.
        const float angle = 300, speed = 2, Swallowed = 0.02f, LongestWay = 30;
        var transform = target.Transform;
        int life = target.Life;
        transform.KillTweens();
        target.RestNetPosition(NylEngineCommon.AtDepth(target.NetPosition with { Y = target.Depth }, WhirlDepth, offset));
        float distance = Vector3.Distance(target.NetPosition, center);
        // Servers may have it anywhere, even nowhere, and it must end all the same.
        float value = distance < LongestWay ? distance : LongestWay;
        Core.TimerMgr.AddTimer(() =>
        {
            float delta = World.Current.Time.Delta;
            value -= speed * delta;
            float radius = distance * Math.Clamp(value, 0, 1);
            if (target.Lasts(life))
                transform.LocalScale = new Vector3(Math.Min(radius, 1));
            if (!target.Lasts(life) || !(radius > Swallowed))
            {
                done();
                return false;
            }
            var turn = Angles.ToRotation(new Vector3(0, angle * delta, 0));
            target.RestNetPosition(center + Vector3.Transform(NylEngineCommon.Unit(transform.Position - center), turn) * radius);
            return true;
        }, 0, 0, 0);
    }

    void OnHandleMonsterDeadAffect(long killer, long deadGuid, int deadKind, RepeatedField<MonsterDeadAffectItem> affected)
    {
        var kind = (DeadKind)deadKind;
        if (UnitOf(deadGuid) is not { } dead || kind is not (DeadKind.Lightning or DeadKind.BlackHole))
            return;
        var center = NylEngineCommon.AtDepth(dead.NetPosition with { Y = dead.Depth }, WhirlDepth);
        for (int i = 0; i < affected.Count; i++)
        {
            if (UnitOf(affected[i].AffectedGuid) is not { IsPlayer: false } fish || fish == dead || !carried.Add((fish, fish.Life)))
                continue;
            fish.IsInterim = true;
            var end = Ending(killer, fish, affected[i].AffectedGold);
            if (kind == DeadKind.Lightning)
            {
                Strike(dead.Transform, fish.Transform, end);
                continue;
            }
            fish.AddBanType(ZqEBanType.Move);
            OnSpiralRotate(Core.SceneMgr.PositionOffset, fish, center, end);
        }
        if (kind == DeadKind.BlackHole)
        {
            var at = NylEngineCommon.AtDepth(center, WhirlpoolDepth);
            Pools.Load<NylEffectPool, Transform>(ZqResPath.BlackHoleEffect, effect => ZqEngineTools.SetAddPosition(effect, at));
        }
    }

    Action Ending(long killer, NylUnit fish, long gold)
    {
        int life = fish.Life;
        return () =>
        {
            carried.Remove((fish, life));
            if (!fish.Lasts(life) || fish.GetCustomComponent<NylLifeMgr>() is { IsDie: true })
                return;
            NylDropMgr.Instance.OnDropGold(killer, fish, gold);
            fish.GetCustomComponent<NylNetShadowMgr>()?.EndNow();
        };
    }

    static void Strike(Transform from, Transform to, Action end) => Pools.Load<NylEffectPool, Transform>(ZqResPath.LightningEffect, effect =>
    {
        var (start, goal) = (from.Position, to.Position);
        // By their places: the objects of both fish go on to others while the lightning still shows.
        effect.OrNone()?.Object.GetComponentBelow<LightningAnim>()?.SetPosition(start.X, start.Y, start.Z, goal.X, goal.Y, goal.Z);
        NylGameCore.Instance?.TimerMgr.After(StrikeTime, end);
    });
}
