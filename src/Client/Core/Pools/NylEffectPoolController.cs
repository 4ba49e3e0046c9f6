/*
 * Switches an effect on and off through its visuals, particles, animators and sound source,
 * without switching the scene object itself. These parts are gathered once on creation, and their
 * drawing orders are recorded then. Changing the orders raises a flag, and hiding the effect
 * writes the recorded orders back. A visual added below the object later is not reached.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows and hides an effect by its parts: what is seen, what flies, moves and sounds.</summary>
public sealed class NylEffectPoolController : Component
{
    /// <summary>Effects whose place in the drawing order may be changed for as long as they are shown.</summary>
    const string MovableTag = ZqTags.EffectL0;

    /// <summary>
    /// The order that each part had when it was first recorded.
    /// </summary>
    readonly Dictionary<Component, int> EffLayerMap = [];
    List<Visual> mRenders = [];
    List<Animator> mAnimators = [];
    List<Particles> mParticleSystems = [];
    List<Canvas> canvass = [];
    SoundSource? source;
    bool isChangeLayer;

    /// <summary>The state set last.</summary>
    public bool Active { get; private set; }

    [ForOthers]
    public Transform mTransform => Transform;

    public void SetActive(bool active)
    {
        Active = active;
        foreach (var visual in mRenders)
            visual.Enabled = active;
        foreach (var particles in mParticleSystems)
        {
            // Cleared in both cases, so that particles of the last showing are gone before the
            // next one starts.
            particles.Clear();
            if (active)
                particles.Play();
            else
                particles.Stop();
        }
        foreach (var animator in mAnimators)
        {
            animator.Enabled = active;
            // Plays the current state from its start, so that a reused effect does not go on where
            // it was hidden.
            if (active)
                animator.Play(animator.CurrentState.Hash, 0, 0);
            animator.CullingMode = active ? AnimatorCulling.CullTransforms : AnimatorCulling.CullCompletely;
        }
        if (active)
            source.OrNone()?.Play();
        else
        {
            source.OrNone()?.Stop();
            LoadRendererLayer();
        }
    }

    /// <summary>
    /// Lasts only until the next SetActive, which sets the culling mode itself.
    /// </summary>
    public void SetCullingMode(AnimatorCulling mode)
    {
        foreach (var animator in mAnimators)
            animator.CullingMode = mode;
    }

    /// <summary>Puts all parts at one place in the drawing order until the effect is hidden.</summary>
    public void ChangeEffectLayer(int order) => ChangeOrders(order, 0);

    /// <summary>The same, but they keep their order among each other.</summary>
    public void ChangeEffectAddLayer(int delta) => ChangeOrders(delta, 1);

    public void SaveRendererLayer()
    {
        if (Object.Tag != MovableTag)
            return;
        canvass = Object.GetComponentsBelow<Canvas>();
        // TryAdd keeps the first record, so saving again while orders are changed does not lose
        // them.
        foreach (var visual in mRenders)
            EffLayerMap.TryAdd(visual, visual.SortingOrder);
        foreach (var canvas in canvass)
            EffLayerMap.TryAdd(canvas, canvas.Order);
    }

    public void LoadRendererLayer()
    {
        if (!isChangeLayer)
            return;
        isChangeLayer = false;
        foreach (var (part, order) in EffLayerMap)
        {
            if (part is Visual visual)
                visual.SortingOrder = order;
            else
                ((Canvas)part).Order = order;
        }
    }

    protected override void OnCreated()
    {
        source = Object.GetComponentBelow<SoundSource>();
        mRenders = Object.GetComponentsBelow<Visual>();
        mAnimators = Object.GetComponentsBelow<Animator>();
        mParticleSystems = Object.GetComponentsBelow<Particles>();
        SaveRendererLayer();
    }

    /// <summary>
    /// Each order becomes order + old * keep. With 100, parts at 3 and 5 both go to 100 when keep
    /// is 0, but to 103 and 105 when it is 1. Repeated calls with 1 add up until the orders are
    /// restored.
    /// </summary>
    void ChangeOrders(int order, int keep)
    {
        if (Object.Tag != MovableTag)
            return;
        isChangeLayer = true;
        foreach (var visual in mRenders)
            visual.SortingOrder = order + visual.SortingOrder * keep;
        foreach (var canvas in canvass)
            canvas.Order = order + canvas.Order * keep;
    }
}
