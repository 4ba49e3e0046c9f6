using Oxnyl.Client;
using Oxnyl.Engine;

namespace Moonvale;

/// <summary>Puts all parts of an effect at one place in the drawing order.</summary>
public sealed class FxSetDepth : Component, IFrameStep
{
    /// <summary>The place of what has none of its own.</summary>
    const int Usual = 3000;

    int m_tmpDepth;

    [Setting]
    public int Depth { get; set; } = Usual + 1;

    /// <summary>Each part has an order of its own here in any case.</summary>
    [Setting]
    [ForOthers]
    public bool CloneMaterial { get; set; } = true;

    public void SetFxDepth(int depth)
    {
        foreach (var visual in Object.GetComponentsBelow<Visual>())
            visual.SortingOrder = depth - Usual;
    }

    public void OnFrame()
    {
        if (Depth == m_tmpDepth)
            return;
        SetFxDepth(Depth);
        m_tmpDepth = Depth;
    }
}
