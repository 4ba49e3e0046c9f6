using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What a bullet hits is what it touches in the window. What comes of a hit is up to the servers.</summary>
public sealed partial class NylFishingGunAgent
{
    const int HitSound = 8004017;

    /// <summary>A bullet this near to its locked fish has hit it.</summary>
    const float LockReach = 1.5f;

    /// <summary>How far a bomb reaches, along the ground.</summary>
    const float BlastReach = 2.5f;

    /// <summary>A bullet that ends at its first fish.</summary>
    NylUnit? HitFishUnder(NylFishingBallistic bullet)
    {
        if (CalculateOverlapPoint(bullet, through: false) is not { NetTarget: { } fish } hit)
            return null;
        bullet.Unlock();
        battleHashSet.Remove(bullet);
        OnGenerateDamage(fish);
        bullet.IgnoreTarget.Add(fish.NetId);
        FishingShooting.OnGenerateNets(bullet, AutoLockTarget ? hit.NetsPosition : bullet.Position, push: true, optimize: false);
        return fish;
    }

    void OnThroughBallistic(NylFishingBallistic bullet)
    {
        if (CalculateOverlapPoint(bullet, through: true).NetTarget is not { } fish)
            return;
        OnGenerateDamage(fish);
        bullet.IgnoreTarget.Add(fish.NetId);
        FishingShooting.OnGenerateNets(bullet, bullet.Position, push: false, optimize: false);
    }

    void OnBombBallistic(NylFishingBallistic bullet)
    {
        if (HitFishUnder(bullet) is { } fish)
            OnSpurtingHit(fish);
    }

    void OnLaserBallistic(NylFishingBallistic laser)
    {
        foreach (var (fish, agent) in FishAgentMap)
        {
            if (CanHit(laser, fish, agent) && laser.OnHarm(agent.Border))
            {
                laser.IgnoreTarget.Add(fish.NetId);
                OnGenerateDamage(fish);
            }
        }
    }

    void OnSpurtingHit(NylUnit hit)
    {
        var middle = OnCalculatePosition(hit);
        foreach (var (fish, _) in FishAgentMap)
        {
            if (fish != hit && fish.IsAlive && Vector3.Distance(OnCalculatePosition(fish), middle) <= BlastReach)
                OnGenerateDamage(fish);
        }
    }

    /// <summary>Where the servers have a fish, which the client lifts along the line of sight.</summary>
    static Vector3 OnCalculatePosition(NylUnit fish) => NylEngineCommon.AtDepth(fish.NetPosition with { Y = fish.Depth }, 0);

    /// <summary>A bullet that follows a fish passes through all others.</summary>
    NylFishingShooting.NetsAgentData CalculateOverlapPoint(NylFishingBallistic bullet, bool through)
    {
        if (OnPushBallistic(bullet))
            return default;
        var (from, to) = (bullet.LastPosition.AsVector2(), bullet.Position.AsVector2());
        if (!through && bullet.lockFishing is { IsAlive: true } locked && FishAgentMap.TryGetValue(locked, out var target))
            return CalculateTargetPoint(target, from, to) ? new(locked, target.mTransform) : default;
        foreach (var (fish, agent) in FishAgentMap)
        {
            if (agent.Border.Touches(from, to) && CanHit(bullet, fish, agent))
                return new(fish, agent.mTransform);
        }
        return default;
    }

    static bool CalculateTargetPoint(FishAgentData locked, Vector2 from, Vector2 to) =>
        TableRules.Passes(from, to, locked.Point, LockReach) || locked.Border.Touches(from, to);

    static bool CanHit(NylFishingBallistic bullet, NylUnit fish, FishAgentData agent) =>
        agent.IsInArea && fish.IsAlive && !bullet.IgnoreTarget.Contains(fish.NetId);

    /// <summary>Ends a bullet that has left the window.</summary>
    bool OnPushBallistic(NylFishingBallistic bullet)
    {
        if (FishingShooting.Sight.Shows(bullet.Position.AsVector2()))
            return false;
        OnRemoveBallistic(bullet);
        return true;
    }

    void OnGenerateDamage(NylUnit fish)
    {
        FishingShooting.PlayOnce(HitSound);
        fish.GetCustomComponent<NylLifeMgr>()?.DoHurt(Own!, NormalSkill?.id ?? 0);
        OnHitChat(fish);
    }
}
