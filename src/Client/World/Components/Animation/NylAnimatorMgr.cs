using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Leads the animator of a unit's model. Models differ in what they can do, and may be late: what cannot be shown is passed over.</summary>
public class NylAnimatorMgr : NylCustomBase
{
    /// <summary>After how many milliseconds a new model takes up the first action.</summary>
    const int Settling = 50;

    readonly HashSet<string> parameterName = [];
    Animator? ani;

    /// <summary>The trigger that was set last.</summary>
    string trigger = "";

    /// <summary>The first action that was asked of the unit, perhaps before it had a model.</summary>
    string firstName = "";
    float speed = 1;

    public Animator? Animator => ani.OrNone();

    /// <summary>The unit has an animator of its own choice, whatever model it gets.</summary>
    protected bool isReplaceAni { get; private set; }

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        (ani, isReplaceAni, firstName, trigger, speed) = (null, false, "", "", 1);
        SetParameter();
    }

    public override void OnReset(Transform model)
    {
        if (isReplaceAni)
            return;
        base.OnReset(model);
        Take(FindAnimator(model));
        Animator?.CullingMode = Own.IsPlayer ? AnimatorCulling.AlwaysAnimate : AnimatorCulling.CullTransforms;
        if (Own.IsPlayer)
            SetBool("Fight", true);
        if (firstName.Length > 0)
            Own.After(Settling, () => PlayAction(firstName));
    }

    /// <summary>The model goes on to the next unit swimming.</summary>
    public override void Destroy()
    {
        SetAnimatorSpeed(1);
        if (!Own.IsPlayer)
            Animator?.Play("Swim", 0, 0);
        ani = null;
    }

    public override void OnBan(ZqEBanType code, BanChange change)
    {
        if (code == ZqEBanType.All)
            SetAnimatorSpeed(change == BanChange.Added ? 0 : 1);
    }

    [ForOthers]
    public void OnReplaceAni(Transform model)
    {
        isReplaceAni = true;
        base.OnReset(model);
        Take(model.Object.GetComponent<Animator>());
    }

    public void SetParameter()
    {
        parameterName.Clear();
        if (Animator != null)
            parameterName.UnionWith(Animator.Parameters);
    }

    public void SetBool(string name, bool value)
    {
        if (!CanSet(name) || ani!.GetBool(name) == value)
            return;
        DropTrigger();
        ani.SetBool(name, value);
    }

    [ForOthers]
    public void SetTrigger(string name)
    {
        if (!CanSet(name))
            return;
        DropTrigger();
        ani!.SetTrigger(trigger = name);
    }

    /// <summary>Sets a switch without any test.</summary>
    [ForOthers]
    public void SetRun(string name, bool value) => Animator?.SetBool(name, value);

    /// <param name="normalizedTime">Where the state begins, from 0 to 1. Without it a state that plays already goes on.</param>
    public void PlayAction(string? name, int layer = 0, float normalizedTime = float.NegativeInfinity)
    {
        if (string.IsNullOrEmpty(name))
            return;
        if (firstName.Length == 0)
            firstName = name;
        if (!Own.IsAlive)
            return;
        DropTrigger();
        Animator?.Play(name, layer, normalizedTime);
    }

    /// <summary>The one thing that a dead unit shows.</summary>
    public void PlayDie(string name)
    {
        DropTrigger();
        Animator?.Play(name, 0, 0);
    }

    public void SetAnimatorSpeed(float value)
    {
        speed = value;
        Animator?.Speed = value;
    }

    public AnimatorState GetAnimatorStateInfo(int layer) => Animator?.CurrentState ?? default;

    public bool IsTag(string tag, int layer) => !string.IsNullOrEmpty(tag) && GetAnimatorStateInfo(layer).IsTag(tag);

    public bool IsName(string name, int layer) => !string.IsNullOrEmpty(name) && GetAnimatorStateInfo(layer).IsName(name);

    [ForOthers]
    public bool IsInTransition(int layer) => Animator is { IsInTransition: true };

    [ForOthers]
    public bool IsInTransition(int layer, string tag) => IsInTransition(layer) && ani!.NextState.IsTag(tag);

    [ForOthers]
    public bool NoIsInTransitionAndTag(int layer, string tag) => Animator is { IsInTransition: false } && !IsTag(tag, layer);

    [ForOthers]
    public bool IsInTransitionAndTag(int layer, string tag) => Animator is { IsInTransition: false } && IsTag(tag, layer);

    [ForOthers]
    public bool NoIsInTransitionAndIsName(int layer, string name) => Animator is { IsInTransition: false } && !IsName(name, layer);

    protected virtual Animator? FindAnimator(Transform model) => model.Object.GetComponent<Animator>();

    void Take(Animator? animator)
    {
        ani = animator;
        SetParameter();
        // The unit may have come frozen.
        SetAnimatorSpeed(speed);
    }

    bool CanSet(string name) => Animator != null && parameterName.Contains(name) && Own.IsAlive;

    void DropTrigger()
    {
        if (trigger.Length > 0)
            Animator?.ResetTrigger(trigger);
        trigger = "";
    }
}
