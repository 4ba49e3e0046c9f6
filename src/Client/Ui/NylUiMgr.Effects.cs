using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Effects and sounds that come and go with their views.</summary>
public sealed partial class NylUiMgr
{
    /// <summary>An adapted effect lies this far above the root of its view's layer, and below the next layer.</summary>
    const int EffectOrder = 5;

    readonly Map<int, SoundSource> viewAudioSources = new();

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>Puts an effect of the table into a view.</summary>
    /// <param name="viewId">The view.</param>
    /// <param name="effectPath">The effect's id.</param>
    /// <param name="effectNode">The path of the object below the view that carries it; the view itself when empty.</param>
    /// <param name="action">Called with the effect in its place.</param>
    /// <param name="adapt">Draws it above all of its view's layer.</param>
    public void OnLoadViewEffect(int viewId, int effectPath, string effectNode, Action<Transform>? action, bool adapt) =>
        Pools.Load<NylEffectPool, Transform>(effectPath, effect =>
        {
            if (!effect.Exists())
                return;
            var parent = Find(viewId)?.Obj.OrNone()?.Transform;
            if (!string.IsNullOrEmpty(effectNode))
                parent = parent?.Find(effectNode);
            if (Find(viewId) is not { } node || !parent.Exists())
            {
                // The view was released while the effect was on its way.
                Pools.Push<NylEffectPool>(effectPath, effect);
                return;
            }
            bool active = node.controller.Find(other => other.EffectId == effectPath)?.Active ?? node.ActiveEffect;
            var record = new ViewEffect(effectPath, active, effect);
            node.controller.Add(record);
            if (adapt)
            {
                foreach (var visual in effect.Object.GetComponentsBelow<Visual>())
                    visual.SortingOrder = EffectOrder;
            }
            effect.SetParent(parent, keepWorldPose: false);
            record.Show(active && node.HandleState == ZqHandleState.Show);
            action?.Invoke(effect);
        });

    /// <summary>Shows or hides all effects of a view.</summary>
    public void OnActiveViewEffect(int viewId, bool active)
    {
        if (Find(viewId) is { } node)
            OnActiveViewEffect(node, active);
    }

    /// <summary>Shows or hides one effect of a view, also one that is still to come.</summary>
    public void OnActiveViewEffect(int viewId, int effectPath, bool active)
    {
        if (Find(viewId) is not { } node)
            return;
        bool isKnown = false;
        foreach (var effect in node.controller)
        {
            if (effect.EffectId != effectPath)
                continue;
            isKnown = true;
            effect.Active = active;
            effect.Show(active);
        }
        if (!isKnown)
            node.controller.Add(new ViewEffect(effectPath, active));
    }

    /// <summary>Gives the effects of a view back to their pool.</summary>
    public void OnHideViewEffect(int viewId)
    {
        if (Find(viewId) is not { } node)
            return;
        foreach (var effect in node.controller)
        {
            effect.Active = false;
            if (effect.EffecTransform.Exists())
                Pools.Push<NylEffectPool>(effect.EffectId, effect.EffecTransform);
        }
        node.controller.Clear();
    }

    /// <summary>Keeps a sound ready for the views.</summary>
    [ForOthers]
    public void OnLoadViewAudio(int soundId) => Pools.Load<NylSoundPool, SoundSource>(soundId, source =>
    {
        if (!source.Exists())
            return;
        Pools.LoadPoolMgr<NylSoundPool>().OnStrippingAudio(soundId, source);
        viewAudioSources[soundId] = source;
    });

    [ForOthers]
    public void OnPlayViewAudio(int soundId)
    {
        if (viewAudioSources.TryGetValue(soundId, out var source) && source.Exists())
            source.Play();
    }

    static void OnActiveViewEffect(UINode node, bool active)
    {
        node.ActiveEffect = active;
        foreach (var effect in node.controller)
        {
            effect.Active = active;
            effect.Show(active);
        }
    }
}
