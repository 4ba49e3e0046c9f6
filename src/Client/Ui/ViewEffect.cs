using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>An effect that belongs to a view. Without an object it only keeps the state in which the effect will arrive.</summary>
public sealed class ViewEffect(int effectId, bool active, Transform? transform = null)
{
    readonly Group? _group = transform?.Object.GetOrAddComponent<Group>();

    /// <summary>Whether it is to be seen while its view is shown.</summary>
    public bool Active { get; set; } = active;

    public int EffectId { get; } = effectId;

    public Transform? EffecTransform { get; } = transform;

    public NylEffectPoolController? Controller { get; } = transform?.Object.GetComponent<NylEffectPoolController>();

    internal void Show(bool visible)
    {
        if (!Controller.Exists() || !_group.Exists())
            return;
        Controller.SetActive(visible);
        (_group.Alpha, _group.IsTouchable) = (visible ? 1 : 0, false);
        Controller.SetCullingMode(AnimatorCulling.AlwaysAnimate);
    }
}
