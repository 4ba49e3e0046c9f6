using Oxnyl.Engine;

namespace Oxnyl.Client;

public enum ZqObjectState
{
    None,

    /// <summary>Known, and waiting for its load to start.</summary>
    Initial,
    Loading,
    Ready,
}

/// <summary>What the last request wants of a view.</summary>
public enum ZqHandleState
{
    None,
    Preload,
    Show,
    Hide,
}

/// <summary>What the view manager knows of a view, from the first request until its release.</summary>
public sealed class UINode
{
    readonly List<ClipMask> _clipMasks = [];
    readonly List<Canvas> _receivers = [];
    Group? _group;

    public UINode(int id, NylUiMgr.LoadCallback? callback, object?[] args)
    {
        ID = id;
        Args = args;
        this.callback = callback;
        State = ZqObjectState.Initial;
        if (Config_UI.GetData(id) is not { } row)
        {
            Log.Warning(id.ToString());
            return;
        }
        (Layer, Path, IsLuaView, IsMask, releaseType) = (row.UILayer, row.Path, row.bLuaView, row.bMask, row.ReleaseType);
    }

    public int ID { get; }

    public ZqUILayer Layer { get; }

    /// <summary>Where the template lies; empty for a view that the table does not list.</summary>
    public string Path { get; } = "";

    public bool IsLuaView { get; }

    public bool IsMask { get; }

    public ZqUIReleaseType releaseType { get; set; }

    public ZqObjectState State { get; set; }

    public ZqHandleState HandleState { get; set; }

    /// <summary>The copy of the template; none until it has arrived.</summary>
    public SceneObject? Obj { get; set; }

    /// <summary>From the latest request to show it.</summary>
    public object?[] Args { get; set; }

    /// <summary>Drives a native view.</summary>
    public ZqViewBase? View { get; set; }

    /// <summary>Called once the view is ready.</summary>
    public NylUiMgr.LoadCallback? callback { get; }

    /// <summary>Stays as it is, whatever happens on the stack.</summary>
    public bool isLock { get; set; }

    /// <summary>Above 0, the view is not ready yet although it has been loaded.</summary>
    public int retainCount { get; set; }

    /// <summary>The timer that will release the hidden view; 0 when none runs.</summary>
    public int releaseTimer { get; set; }

    /// <summary>Whether new effects of the view start visible.</summary>
    public bool ActiveEffect { get; set; } = true;

    public List<ViewEffect> controller { get; } = [];

    /// <summary>The scene that waits for the view to arrive.</summary>
    internal SceneTicket? Ticket { get; set; }

    public bool IsVisible => _group is { Alpha: > 0 };

    /// <summary>Finds what is switched together with the view.</summary>
    internal void Collect(SceneObject obj, bool withReceivers)
    {
        _group = obj.GetOrAddComponent<Group>();
        if (!withReceivers)
            return;
        obj.GetComponentsBelow(includeInactive: false, _clipMasks);
        obj.GetComponentsBelow(includeInactive: false, _receivers);
        _receivers.RemoveAll(static canvas => !canvas.ReceivesTouches);
    }

    /// <summary>The object itself stays active: a hidden view costs nothing to bring back.</summary>
    internal void SetVisible(bool visible)
    {
        if (!_group.Exists())
            return;
        // A view may be hidden while it still fades in.
        _group.KillTweens();
        (_group.Alpha, _group.IsTouchable) = (visible ? 1 : 0, visible);
        foreach (var mask in _clipMasks)
            mask.Enabled = visible;
        foreach (var receiver in _receivers)
            receiver.ReceivesTouches = visible;
        if (!visible)
            ReleaseKeyboard(_group.Transform);
    }

    /// <summary>Enter must not press a button of a view that is gone, such as the "yes" of a question that was just cancelled.</summary>
    static void ReleaseKeyboard(Transform root)
    {
        var pointer = World.Current.Pointer;
        var selected = pointer.Selected.OrNone()?.Transform;
        if (selected == root || ZqEngineTools.IsChild(root, selected))
            pointer.Select(null);
    }
}
