/*
 * Carries a view from request to stack. ShowEx and PreLoadUI register a node in dicUIs and queue
 * it; AsyncLoadData drains the queue into Load, OnLoaded builds the object, and a timer repeats
 * LoadViewComplete until nothing retains the view. Releases and callbacks can come in between, so
 * the later steps check IsCurrent first.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed partial class NylUiMgr
{
    readonly Queue<UINode> queLoadedUIs = new();
    SceneTicket? _ticket;

    public delegate void LoadCallback();

    /// <summary>Opens a view, or brings it to the top.</summary>
    public void Show(int id, params object?[] args)
    {
        if (!LockNode)
            ShowEx(id, null, args);
    }

    /// <summary>The same also while opening is locked. The callback is called once the view is there, but not when it is already on its way.</summary>
    public void ShowEx(int id, LoadCallback? callback, params object?[] args)
    {
        if (Guide.IsUnlockView(id))
            return;
        if (Find(id) is not { } node)
            EnqueueAsyncQue(new UINode(id, callback, args) { HandleState = ZqHandleState.Show });
        else if (node.State == ZqObjectState.Ready)
        {
            // Set before ShowNode, because a script view is handed node.Args in its OnShow.
            node.Args = args;
            callback?.Invoke();
            // The callback may have released it.
            if (IsCurrent(node))
                ShowNode(node);
        }
        else
            (node.Args, node.HandleState) = (args, ZqHandleState.Show);
        // Called for known views too, so that nodes queued while the root did not exist get loaded
        // now.
        AsyncLoadData();
    }

    /// <summary>Loads a view without showing it.</summary>
    public void PreLoadUI(int id)
    {
        if (dicUIs.ContainsKey(id))
            return;
        EnqueueAsyncQue(new UINode(id, null, []) { State = ZqObjectState.Loading, HandleState = ZqHandleState.Preload });
        AsyncLoadData();
    }

    [ForOthers]
    public void AddRetainCount(int id) => ChangeRetainCount(id, 1);

    [ForOthers]
    public void MinusRetainCount(int id) => ChangeRetainCount(id, -1);

    void ChangeRetainCount(int id, int change)
    {
        // Counts only until the view is Ready, and stops at 0: a surplus decrement leaves 0, so
        // the next increment still gives 1 and holds the view back.
        if (Find(id) is { State: not ZqObjectState.Ready } node)
            node.retainCount = Math.Max(0, node.retainCount + change);
    }

    void EnqueueAsyncQue(UINode node)
    {
        queLoadedUIs.Enqueue(node);
        // Registered before loading starts, so a second request finds this node instead of queuing
        // another.
        dicUIs[node.ID] = node;
    }

    void AsyncLoadData()
    {
        if (!NylSingle.root.Exists() || queLoadedUIs.Count == 0)
            return;
        if (NylSingle.GetSingle<NylSceneMgr>()?.currentScene is { IsEnter: false } scene)
        {
            // One ticket serves the scene until it is used; a used one, or one for another scene,
            // is replaced.
            if (_ticket is not { IsUsed: false } || _ticket.Scene != scene)
                _ticket = new SceneTicket(scene);
            foreach (var node in queLoadedUIs)
                _ticket.Add(node);
        }
        // Load may drop a node and open the tip view, which queues and drains here again.
        // Dequeuing one by one allows that; enumerating the queue would throw.
        while (queLoadedUIs.TryDequeue(out var node))
            Load(node);
    }

    void Load(UINode node)
    {
        node.State = ZqObjectState.Loading;
        if (node.Path.Length == 0)
            Drop(node);
        else
            Explorer.LoadNoSync<SceneObject>(node.Path, template => OnLoaded(node, template), node.releaseType != ZqUIReleaseType.NoRelease);
    }

    /// <summary>The template may arrive after its view was released, or asked for anew.</summary>
    void OnLoaded(UINode node, SceneObject? template)
    {
        if (!IsCurrent(node) || !dicLayerRoots.TryGetValue(node.Layer, out var root))
        {
            Settle(node);
            // A newer node under the same id may still need the template, so it is unloaded only
            // when the id has no entry.
            if (!dicUIs.ContainsKey(node.ID))
                Explorer.UnLoad(node.Path);
            return;
        }
        if (!template.Exists())
        {
            Log.Error($"未找到相应UI预制：{node.ID}");
            Drop(node);
            return;
        }
        var obj = template.Copy(root);
        node.Obj = obj;
        (obj.Transform.LocalPosition, obj.Transform.LocalScale) = (Vector3.Zero, Vector3.One);
        if (obj.Rect is { } rect)
            (rect.OffsetMin, rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        ZqEngineTools.SetLayer(obj, UiLayer, spareEffects: true);
        AddMask(node, obj);
        if (!InitView(node, obj))
        {
            // Without its script nothing would close it again.
            UnLoadNode(node);
            // UnLoadNode does not settle the ticket; Drop does, and opens the tip if the view was
            // meant to be shown.
            Drop(node);
            return;
        }
        node.SetVisible(false);
        // Turns Preload into Hide; otherwise CheckOnlyView would go on counting the view as
        // wanted.
        if (node.HandleState != ZqHandleState.Show)
            node.HandleState = ZqHandleState.Hide;
        Timers.AddIntsTimer(() => LoadViewComplete(node), 0, 0, 0);
    }

    /// <summary>The mask darkens what is below; a window without one still swallows the touches meant for it.</summary>
    void AddMask(UINode node, SceneObject obj)
    {
        SceneObject mask;
        if (node.IsMask && bgMask.Exists())
        {
            mask = bgMask.Copy(obj.Transform);
            mask.IsActive = true;
        }
        else if (node.IsMask || node.Layer == ZqUILayer.Window)
        {
            mask = new SceneObject("", obj.Transform, rect: true);
            mask.AddComponent<TouchArea>();
        }
        else
            return;
        mask.Name = "mask";
        mask.Layer = UiLayer;
        mask.Rect!.Stretch();
        // As first child it is drawn behind the view's own content.
        mask.Transform.SetAsFirst();
    }

    /// <summary>False when its script has failed.</summary>
    bool InitView(UINode node, SceneObject obj)
    {
        if (node.IsLuaView)
        {
            if (!Tell(node, static (scripts, node, _) => scripts.OnInit(node.ID, node.Obj!.Transform)))
                return false;
        }
        else
        {
            node.View = obj.GetComponent<ZqViewBase>();
            // Only logged: the method still returns true, so the view can be shown without its
            // component.
            if (node.View == null)
                Log.Error("未找到相应的界面组件");
            else
                node.View.OnInit();
        }
        node.Collect(obj, withReceivers: node.IsLuaView || node.View != null);
        return true;
    }

    /// <summary>Runs every frame while something still holds the view back.</summary>
    bool LoadViewComplete(UINode node)
    {
        if (!IsCurrent(node))
        {
            Settle(node);
            return false;
        }
        if (node.retainCount > 0)
            return true;
        // Ready before the callback, so that a Show or Hide made there acts on the loaded view at
        // once. After a Hide, HandleState is Hide and the view goes to freeUIs below.
        node.State = ZqObjectState.Ready;
        node.callback?.Invoke();
        // The callback may have hidden or released it.
        if (IsCurrent(node))
        {
            if (node.HandleState == ZqHandleState.Show)
                ShowNode(node);
            else
                freeUIs.Add(node.ID);
        }
        Settle(node);
        return false;
    }

    /// <summary>Gives up on a view that cannot be loaded. It may be asked for again.</summary>
    void Drop(UINode node)
    {
        // Removed first, so a later request starts with a new node.
        dicUIs.Remove(node.ID);
        Settle(node);
        // The tip is excluded, or its own failure would ask for it again without end.
        if (node.HandleState == ZqHandleState.Show && node.ID != ViewIds.Tip)
            Show(ViewIds.Tip, "This screen cannot be opened. The game's files may be damaged.");
    }

    static void Settle(UINode node)
    {
        // The field is cleared before settling, so a node settled by ClearNode and again by a late
        // OnLoaded counts once.
        var ticket = node.Ticket;
        node.Ticket = null;
        ticket?.Settle();
    }

    /// <summary>
    /// Compares nodes, not ids: if view 7 is released and asked for again, the old node fails
    /// although 7 has an entry.
    /// </summary>
    bool IsCurrent(UINode node) => Find(node.ID) == node;

    static NylExplorerMgr Explorer => NylSingle.GetSingle<NylExplorerMgr>()!;

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    static NylGuideMgr Guide => NylSingle.GetSingle<NylGuideMgr>()!;
}
