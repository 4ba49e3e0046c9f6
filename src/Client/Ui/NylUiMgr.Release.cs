using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed partial class NylUiMgr
{
    /// <summary>Seconds from the hiding of a view to its release: who comes back at once finds it as it was.</summary>
    const double releaseDelay = 2;

    readonly List<int> stageIgnore = [1031, 420031, 2031, 41031, 52031];

    /// <summary>Loaded views that are not on the stack.</summary>
    readonly HashSet<int> freeUIs = [];

    /// <summary>Takes all views off the stack and releases those that need not stay.</summary>
    public void Clear()
    {
        while (lstUIs.Count > 0)
        {
            int id = lstUIs[0];
            if (Find(id) is { } node)
            {
                ActiveView(node, false, id);
                freeUIs.Add(id);
            }
            lstUIs.Remove(id);
        }
        UnloadFree();
    }

    /// <summary>Destroys all views: the player leaves the game for the choice of roles.</summary>
    public void ClearNode()
    {
        lstUIs.Clear();
        foreach (var node in dicUIs.Select(static entry => entry.Value).ToArray())
        {
            OnHideViewEffect(node.ID);
            StopRelease(node);
            Tell(node, static (scripts, node, _) => scripts.UnloadFree(node.ID));
            node.Obj.Destroy();
            Explorer.UnLoad(node.Path);
            Settle(node);
        }
        dicUIs.Clear();
        freeUIs.Clear();
    }

    /// <summary>The game ends; the engine destroys the objects.</summary>
    public void OnDestroy()
    {
        dicUIs.Clear();
        freeUIs.Clear();
        dicLayerRoots.Clear();
        lstUIs.Clear();
        queLoadedUIs.Clear();
        var scripts = uiMgr;
        uiMgr = null;
        scripts?.OnDestroy();
    }

    /// <summary>Hides a view and releases it at once.</summary>
    [ForOthers]
    public void RemoveFromStage(int id)
    {
        if (Find(id) is not { } node)
            return;
        HideNode(node);
        UnLoadNode(node);
    }

    void UnloadFree()
    {
        foreach (int id in freeUIs.ToArray())
        {
            if (Find(id) is { } node)
                ChangeSceneReleaseUI(node);
        }
    }

    void ChangeSceneReleaseUI(UINode node)
    {
        ChangeNodeReleaseType(node);
        if (node.releaseType != ZqUIReleaseType.NoRelease)
            UnLoadNode(node);
    }

    void StartRelease(UINode node)
    {
        StopRelease(node);
        node.releaseTimer = Timers.AddTimer(() => HideReleaseUI(node), releaseDelay, 0, 0);
    }

    static void StopRelease(UINode node)
    {
        if (node.releaseTimer > 0)
            Timers.RemoveTimer(node.releaseTimer);
        node.releaseTimer = 0;
    }

    bool HideReleaseUI(UINode node)
    {
        node.releaseTimer = 0;
        ChangeNodeReleaseType(node);
        if (freeUIs.Contains(node.ID) && node.releaseType == ZqUIReleaseType.HideRelease)
            UnLoadNode(node);
        return false;
    }

    void UnLoadNode(UINode node)
    {
        OnHideViewEffect(node.ID);
        StopRelease(node);
        dicUIs.Remove(node.ID);
        freeUIs.Remove(node.ID);
        Tell(node, static (scripts, node, _) => scripts.UnloadFree(node.ID));
        node.Obj.DestroyNow();
        Explorer.MustUnLoad(node.Path);
        NylLuaMgr.Instance.OnFullLuaGc();
    }

    void ChangeNodeReleaseType(UINode node)
    {
        if (!stageIgnore.Contains(node.ID))
            node.releaseType = ZqUIReleaseType.HideRelease;
    }
}
