using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Where the gun points: at the pointer while it is down, where it was let go, or at the locked fish.</summary>
public sealed partial class NylFishingGunAgent
{
    const float LineWidth = 16;

    /// <summary>Below the edge of the window.</summary>
    static readonly Vector3 hiddenTag = new(0, -450, 0);

    /// <summary>The pointer while it is down on the table.</summary>
    PointerEvent? data;

    /// <summary>The aim without a pointer, seen from the gun's pivot: a window that changes its size does not move it.</summary>
    Vector2 fishingTargetPosition;

    Transform LockTag = null!;
    RectTransform? lockLineTransform;

    /// <summary>Fish this close to the gun are not locked.</summary>
    CircleArea? IgnoreArea;

    /// <summary>The gun follows one fish. For the others' seats: their last shot did.</summary>
    public bool AutoLockTarget { get; private set; }

    public NylUnit? lockFishing { get; private set; }

    bool comboDown => data != null;

    /// <summary>The pivot.</summary>
    Vector2 WeaponPosition => WeaponNode.Position.AsVector2();

    public void OnPointerDown(PointerEvent pointer)
    {
        if (Oneself)
            data = pointer;
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (!Oneself)
            return;
        data = null;
        if (AutoLockTarget)
            OnTouchFish(PointOf(pointer));
        else
            AimAt(PointOf(pointer));
    }

    public void OnWeaponLookAt()
    {
        var offset = AutoLockTarget || data == null ? fishingTargetPosition : FromPivot(PointOf(data));
        Turn(TableRules.Aim(offset, Direction * toward));
    }

    void InitAim()
    {
        fishingTargetPosition = Vector2.UnitY;
        Turn(Vector2.UnitY);
        (lockFishing, AutoLockTarget) = (null, false);
        lockLineTransform = WeaponNode.Find("lockLine") as RectTransform;
        ZqEngineTools.SetActive(lockLineTransform, false);
        IgnoreArea = BatteryNode.Find("IgnoreArea")?.Object.GetComponent<CircleArea>();
    }

    /// <param name="direction">As the seat's player sees it.</param>
    void Turn(Vector2 direction)
    {
        if (direction != Vector2.Zero)
            WeaponNode.LocalRotation = Angles.Between(Vector3.UnitY, new Vector3(direction, 0));
    }

    void AimAt(Vector2 point) => fishingTargetPosition = FromPivot(point);

    Vector2 FromPivot(Vector2 point) => (point - WeaponPosition) * toward;

    Vector2 PointOf(PointerEvent pointer) => ViewCamera.PixelsToWorld(pointer.Position).AsVector2();

    /// <summary>Of several fish under the pointer, the one that covers the others is meant.</summary>
    void OnTouchFish(Vector2 point)
    {
        NylUnit? touched = null;
        foreach (var (fish, agent) in FishAgentMap)
        {
            if (fish.IsAlive && fish.Depth > (touched?.Depth ?? -1) && agent.Border.PolygonIsContainPoint(point))
                touched = fish;
        }
        if (touched != null)
            NylEventTrigger.Diepatch(EventTriggerType.TouchTarget, touched);
    }

    void OnLockTarget(object?[] args)
    {
        if (!Oneself)
            return;
        bool isOn = (bool)args[0]!;
        if (isOn && Own!.IsForbidAttack)
        {
            NylEventTrigger.Diepatch(EventTriggerType.ForbidAttack);
            return;
        }
        AutoLockTarget = isOn;
        LockTag.PauseTweens();
        LockTag.LocalScale = Vector3.One;
        ZqEngineTools.SetActive(lockLineTransform, isOn);
        if (!isOn)
            HideLockTag();
    }

    void OnLockTouchTarget(object?[] args)
    {
        if (Oneself && AutoLockTarget)
            lockFishing = args[0] as NylUnit;
    }

    /// <summary>The lock stays on its fish for as long as it can, whatever swims by.</summary>
    void OnAutoLockEnemy()
    {
        if (!AutoLockTarget)
            return;
        if (lockFishing == null || !FishAgentMap.TryGetValue(lockFishing, out var agent) || !CanLock(lockFishing, agent))
            lockFishing = CalculateFishingTarget();
        if (lockFishing != null)
            AimAt(FishAgentMap[lockFishing].Point);
    }

    /// <summary>Of the fish that no panel hides, the one that may pay most; the first of equal ones.</summary>
    NylUnit? CalculateFishingTarget()
    {
        NylUnit? best = null;
        foreach (var (fish, agent) in FishAgentMap)
        {
            if ((best == null || MaxMultipleOf(fish) > MaxMultipleOf(best)) && CanLock(fish, agent) && !PondCover.Hides(agent.Point))
                best = fish;
        }
        return best;
    }

    static int MaxMultipleOf(NylUnit fish) => fish.MonsterBasisData?.MaxMultiple ?? 0;

    bool CanLock(NylUnit fish, FishAgentData agent)
    {
        var point = new Vector3(agent.Point, 0);
        return fish.Exists() && fish.IsAlive && IgnoreArea?.Contains(point) != true && Object.Rect!.ContainsWorld(point);
    }

    void OnUpdateLockTag()
    {
        if (!Oneself || !AutoLockTarget || lockFishing == null)
            return;
        if (!FishAgentMap.TryGetValue(lockFishing, out var agent))
        {
            HideLockTag();
            return;
        }
        LockTag.Position = new Vector3(agent.Point, 0);
        lockLineTransform?.Size = new Vector2(LineWidth, FromPivot(agent.Point).Length() * CanvasFit.UnitsPerWorldUnit);
    }

    void HideLockTag()
    {
        lockFishing = null;
        LockTag.LocalPosition = hiddenTag;
    }
}
