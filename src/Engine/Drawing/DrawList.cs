namespace Oxnyl.Engine;

/// <summary>All that can be seen in this frame, lowest first. Touches go by the same list: what lies on top is what is hit.</summary>
sealed class DrawList
{
    readonly List<Entry> _entries = [];
    bool _isSorted;

    public ReadOnlySpan<Entry> Entries => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_entries);

    public void Collect(World world)
    {
        _entries.Clear();
        _isSorted = true;
        for (int i = 0; i < world.Scenes.All.Count; i++)
            Walk(world.Scenes.All[i]);
        Walk(world.Scenes.Lasting);
        if (!_isSorted)
            _entries.Sort(static (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Index.CompareTo(b.Index));
    }

    public void Add(Visual visual, in DrawContext context, int order)
    {
        if (_entries.Count > 0 && order < _entries[^1].Order)
            _isSorted = false;
        _entries.Add(new Entry(visual, order, _entries.Count, context));
    }

    void Walk(Scene scene)
    {
        var roots = scene.RootList;
        for (int i = 0; i < roots.Count; i++)
            Walk(roots[i], DrawContext.Root);
    }

    void Walk(SceneObject obj, DrawContext context)
    {
        if (!obj.IsActive)
            return;
        obj.VisitDrawing(ref context, this);
        // A view that is hidden by its group costs nothing.
        if (context is { Alpha: <= 0, IsTouchable: false })
            return;
        foreach (var child in obj.Transform.Children)
            Walk(child.Object, context);
    }

    public readonly record struct Entry(Visual Visual, int Order, int Index, DrawContext Context);
}
