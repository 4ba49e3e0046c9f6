using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Moves all that is drawn below its object in the order of drawing, when it is told to.</summary>
public sealed class NetRendererOrder : Component
{
    [Setting] public int sortingOrder = -69;

    [ForOthers]
    public void OnSortingOrder()
    {
        foreach (var visual in Object.GetComponentsBelow<Visual>())
            visual.SortingOrder += sortingOrder;
    }
}
