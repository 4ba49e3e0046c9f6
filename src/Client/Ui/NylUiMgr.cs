using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Opens, stacks, covers and closes the views that the interface table lists. A view is loaded when it is first asked for, shown and hidden by a
/// stack whose rules depend on its layer, and released some time after it was hidden.
/// </summary>
public sealed partial class NylUiMgr : NylSingleton<NylUiMgr>
{
    /// <summary>Drawn above everything else, whatever comes to lie in between.</summary>
    const int PopupOrder = 3000;

    /// <summary>Every view that is loading or loaded.</summary>
    readonly Map<int, UINode> dicUIs = new();

    /// <summary>The views in the order in which they were shown, the top one last.</summary>
    readonly List<int> lstUIs = [];

    readonly Dictionary<ZqUILayer, Transform> dicLayerRoots = [];

    bool ready;
    SceneObject? bgMask;
    IUIMgr? uiMgr;

    /// <summary>The root canvas.</summary>
    public Transform? CanvasTrans { get; private set; }

    /// <summary>The camera that shows all views.</summary>
    public Camera? ViewCamera { get; private set; }

    public SceneObject? loadingPanel { get; private set; }

    /// <summary>A view has appeared.</summary>
    public static Signal Shown { get; } = new();

    /// <summary>Whether any view is seen that darkens what is below.</summary>
    public bool HasDialog => lstUIs.Exists(id => Find(id) is { IsMask: true, IsVisible: true });

    /// <summary>While set, <see cref="Show"/> opens nothing.</summary>
    public bool LockNode { get; set; }

    /// <summary>Makes the roots of the layers under the canvas of the game's root object.</summary>
    public void OnInit(Transform root)
    {
        ready = true;
        LockNode = false;
        CanvasTrans = root.Find("Canvas") ?? throw new InvalidOperationException($"{root.Name} has no \"Canvas\" for the views");
        ViewCamera = CanvasTrans.Object.GetComponent<CanvasFit>()?.Camera ?? CanvasTrans.Object.GetComponentBelow<Camera>();
        loadingPanel = CanvasTrans.Find("Loading/LoadingPanel")?.Object;
        bgMask = loadingPanel?.Transform.Find("BgMask")?.Object;
        foreach (var layer in Enum.GetValues<ZqUILayer>())
        {
            var layerRoot = new SceneObject(layer.ToString(), CanvasTrans, rect: true);
            layerRoot.Rect!.Stretch();
            AddCanvas(layerRoot.Transform, layer);
            dicLayerRoots[layer] = layerRoot.Transform;
        }
    }

    /// <summary>Gives an object a canvas of its own in the interface.</summary>
    public Canvas AddCanvas(SceneObject obj, bool raycaster)
    {
        obj.Layer = UiLayer;
        var canvas = obj.GetOrAddComponent<Canvas>();
        canvas.ReceivesTouches = raycaster;
        return canvas;
    }

    /// <summary>The same for the root of a layer, which has its place in the order of all.</summary>
    public void AddCanvas(Transform root, ZqUILayer layer)
    {
        var canvas = AddCanvas(root.Object, layer != ZqUILayer.Follow);
        (canvas.OverridesOrder, canvas.Order) = (true, OrderOf(layer));
        // What follows the units must not swallow the touches that are meant for them.
        if (layer == ZqUILayer.Follow)
            root.Object.GetOrAddComponent<Group>().IsTouchable = false;
    }

    public bool GetViewActive(int id) => Find(id) is { IsVisible: true };

    /// <summary>Whether the view is loading or loaded.</summary>
    public bool GetViewSurvive(int id) => dicUIs.ContainsKey(id);

    public Transform? GetViewRoot(ZqUILayer layer) => dicLayerRoots.GetValueOrDefault(layer).OrNone();

    public Transform? GetViewTransform(int id) => Find(id)?.Obj.OrNone()?.Transform;

    [ForOthers]
    public T? GetView<T>(int id)
        where T : ZqViewBase => Find(id)?.View as T;

    /// <summary>Whether an update has brought the bundle of the view.</summary>
    [ForOthers]
    public bool CheckViewRoot(int id) =>
        Config_UI.GetData(id) is { } row && InstalledResources.Current.Has(BundleStore.BundleOf("Explorer/" + row.Path));

    /// <summary>The lowest window on the stack; without one, the view on top; 0 when nothing is shown.</summary>
    [ForOthers]
    public int GetActiveWindow()
    {
        int window = lstUIs.FindIndex(IsWindow);
        return window >= 0 ? lstUIs[window] : lstUIs.Count > 0 ? lstUIs[^1] : 0;
    }

    /// <summary>Whether the view is the only one that is wanted.</summary>
    public bool CheckOnlyView(int id)
    {
        if (Find(id) is not { HandleState: not ZqHandleState.Hide })
            return false;
        foreach (var (other, node) in dicUIs)
        {
            if (other != id && node.HandleState != ZqHandleState.Hide)
                return false;
        }
        return true;
    }

    /// <summary>The views that are released as their table row says; all others go soon after they were hidden. Callers may change it.</summary>
    [ForOthers]
    public List<int> GetRemoveFromStageIgnoreList() => stageIgnore;

    /// <summary>Takes the whole interface but the windows out of the picture, or brings it back.</summary>
    [ForOthers]
    public void TempOperateAllUi(bool show, int remainId)
    {
        int layer = show ? UiLayer : Layers.Number("MiniMap");
        foreach (var (kind, root) in dicLayerRoots)
        {
            if (kind != ZqUILayer.Window && root.Exists())
                ZqEngineTools.SetLayer(root.Object, layer, spareEffects: false);
        }
    }

    [ForOthers]
    public void TestPreLoadAllUi() { }

    /// <summary>The view that an object belongs to; 0 for none.</summary>
    internal int ViewOf(Transform part)
    {
        foreach (var (id, node) in dicUIs)
        {
            if (node.Obj.OrNone()?.Transform is { } root && (part == root || ZqEngineTools.IsChild(root, part)))
                return id;
        }
        return 0;
    }

    /// <summary>Whether a view that darkens what is below lies over this one.</summary>
    internal bool IsUnderDialog(int id)
    {
        if (Find(id) is not { } below)
            return false;
        int at = lstUIs.IndexOf(id);
        for (int i = 0; i < lstUIs.Count; i++)
        {
            if (Find(lstUIs[i]) is { IsMask: true, IsVisible: true } node && (node.Layer == below.Layer ? i > at : node.Layer > below.Layer))
                return true;
        }
        return false;
    }

    static int UiLayer => Layers.Number("UI");

    static int OrderOf(ZqUILayer layer) => layer == ZqUILayer.Popup ? PopupOrder : (int)layer * 10 - 90;

    UINode? Find(int id) => dicUIs.TryGetValue(id, out var node) ? node : null;

    bool IsWindow(int id) => Find(id) is { Layer: ZqUILayer.Window };
}
