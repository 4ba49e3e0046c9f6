using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A monster's model has its animator on the child "Fish", and swims from the start.</summary>
public sealed class NylFishAnimatorMgr : NylAnimatorMgr
{
    /// <summary>A fish whose death is over in so many milliseconds has no time to wait until it is seen.</summary>
    const int QuickDeath = 100;

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        if (isReplaceAni || Own.IsPlayer || Animator is not { } animator)
            return;
        animator.CullingMode = Own.MonsterBasisData?.DeadTime > QuickDeath ? AnimatorCulling.CullTransforms : AnimatorCulling.AlwaysAnimate;
        animator.Play("Swim", 0, 0);
    }

    protected override Animator? FindAnimator(Transform model) =>
        (Own.IsPlayer ? null : model.Find("Fish")?.Object.GetComponent<Animator>()) ?? base.FindAnimator(model);
}
