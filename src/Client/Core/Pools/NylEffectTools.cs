using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What an effect does by itself each time that it leaves the pool. It stands on the effect's root.</summary>
public abstract class NylEffectTools : Component, IFrameStep
{
    /// <summary>Set while it works every frame.</summary>
    public bool IsReset { get; protected set; }

    public virtual void OnReset(int effect, Transform? slot) { }

    public virtual void OnCustomDisable() => IsReset = false;

    public virtual void OnUpdate() { }

    public void OnFrame()
    {
        if (IsReset)
            OnUpdate();
    }
}
