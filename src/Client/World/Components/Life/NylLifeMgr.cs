using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows that a unit is hit, frozen or dead. The servers decide all three; a hit by the player's own unit is reported to them.</summary>
public sealed partial class NylLifeMgr : NylCustomBase
{
    /// <summary>In milliseconds.</summary>
    const int FlashTime = 80, PlayerDeadTime = 5000, ShrinkDelay = 1000, ShrinkTime = 500;

    /// <summary>How much of the model's own colours a flash covers.</summary>
    const float FlashCover = 0.6f;

    static readonly Color hitColor = new(1, 0.58f, 0.58f);
    static readonly Color iceColor = new(0.55f, 0.86f, 1, 0.7f);
    static readonly object[] dies = [ZqUnitState.State_Die];

    readonly List<ModelVisual> skinnedMesh = [];
    readonly Func<bool> endFlash;
    Color tint;
    bool flash;
    bool isFrozen;
    int flashTimer;

    public NylLifeMgr()
    {
        onUpdateMultiple = OnUpdateMultiple;
        endFlash = () =>
        {
            flash = false;
            SetFlashColor(Color.White);
            return false;
        };
    }

    /// <summary>The death has begun.</summary>
    public bool IsDie { get; private set; }

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        flash = isFrozen = IsDie = false;
        tint = Color.White;
        GetMonsterMulConfig();
    }

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        if (Own.MonsterBasisData == null)
            return;
        skinnedMesh.Clear();
        Own.Object.GetComponentsBelow(into: skinnedMesh);
        // The unit may have come frozen.
        Paint();
        ShowAward();
    }

    /// <summary>The model goes on to the next unit as it was made.</summary>
    public override void Destroy()
    {
        Own.Hp = 0;
        Timers.RemoveTimer(flashTimer);
        (tint, isFrozen) = (Color.White, false);
        Paint();
        foreach (var visual in skinnedMesh)
            visual.IsDissolving = false;
        skinnedMesh.Clear();
        HideAward();
    }

    public override void OnBan(ZqEBanType code, BanChange change)
    {
        if (code == ZqEBanType.All && change != BanChange.Dropped)
            OnFlashFreeze(change == BanChange.Added);
    }

    public void DoHurt(NylUnit? attacker, int skillId)
    {
        OnFlashWhite();
        if (attacker?.GetCustomComponent<NylNetAgent>() is { IsMaster: true })
            Own.GetCustomComponent<NylNetAgent>()?.OnSyncDamage(attacker, skillId, 0, 0, 0);
    }

    /// <summary>A hit during the flash does not lengthen it.</summary>
    public void OnFlashWhite()
    {
        if (Own.IsPlayer || flash)
            return;
        flash = true;
        SetFlashColor(hitColor);
        flashTimer = Timers.AddIntsTimer(endFlash, FlashTime, 0, 0);
    }

    /// <summary>White leaves the model as it is.</summary>
    public void SetFlashColor(Color color)
    {
        tint = color;
        Paint();
    }

    public void OnFlashFreeze(bool isFreeze)
    {
        isFrozen = isFreeze;
        Paint();
    }

    /// <summary>The unit dies in sight, then goes back to its pool.</summary>
    public void DoDie()
    {
        if (IsDie || !Own.Exists())
            return;
        var unit = Own;
        if (unit.Hp > 0)
            unit.Hp = 0;
        IsDie = true;
        OnPlayDie();
        unit.GetCustomComponent<NylBuffMgr>()?.ClearBuff();
        unit.GetCustomComponent<NylSkillMgr>()?.StopSkill();
        NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, unit, dies);
        unit.Expression.UnLoad();
        OnMonsterDie();
        int deadTime = unit.IsPlayer ? PlayerDeadTime : unit.MonsterBasisData?.DeadTime ?? 0;
        if (deadTime > ShrinkDelay + ShrinkTime)
            unit.After(ShrinkDelay, Shrink);
        // Last: without a delay it ends this component inside the call.
        unit.After(deadTime, unit.ReturnToPool);
    }

    /// <summary>The entity of a monster is gone: without life it has died, else it has left.</summary>
    public void DeleteModel()
    {
        if (Own.GetCustomComponent<NylNetShadowMgr>() is not { } replay || Own.GetCustomComponent<NylNetAgent>()?.AvatarAgent is not { } avatar)
            return;
        replay.SetNetShadowPosition(ZqEngineTools.EntityToEngine(avatar.Position), avatar.Rotation.Y);
        if (Own.Hp < 1)
            replay.OnNetDie();
        else
            replay.OnNetDelete();
    }

    void Paint()
    {
        var color = tint != Color.White ? tint.WithAlpha(FlashCover) : isFrozen ? iceColor : Color.Clear;
        foreach (var visual in skinnedMesh)
            visual.FlashColor = color;
    }

    /// <summary>A death that is still being shown is not begun anew.</summary>
    void OnPlayDie()
    {
        var (unit, life) = (Own, Own.Life);
        string state = unit.IsPlayer ? "Die" : "Dead";
        Timers.AddIntsTimer(() =>
        {
            if (!unit.Lasts(life) || unit.IsAlive || unit.GetCustomComponent<NylAnimatorMgr>() is not { } animator)
                return false;
            if (animator.IsName(state, 0))
                return true;
            animator.PlayDie(state);
            return false;
        }, 0, 0, 0);
    }

    void OnMonsterDie()
    {
        OnFlashFreeze(false);
        if (Own.MonsterBasisData is not { } row)
            return;
        if (row.DissolveTime > 0)
            Own.After(row.DissolveTime, Dissolve);
        Own.Expression.Load(row.DieExpression, Vector3.Zero, false, ZqExpressionQueueType.None);
    }

    void Dissolve()
    {
        foreach (var visual in skinnedMesh)
        {
            visual.IsDissolving = true;
            if (Own.MonsterBasisData is { DissolveSpeed: > 0 } row)
                visual.DissolveSpeed = row.DissolveSpeed;
        }
    }

    void Shrink()
    {
        // A fish that is caught young is still growing.
        Own.Transform.KillTweens();
        Own.Transform.ScaleTo(0, ShrinkTime / 1000f).Ease(Ease.InOutBack);
    }
}
