using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed partial class NylUiMgr
{
    public void Hide(int id)
    {
        if (Find(id) is not { } node)
            return;
        node.HandleState = ZqHandleState.Hide;
        if (node.State == ZqObjectState.Ready)
            HideNode(node);
    }

    /// <summary>Tells the guide that a view is hidden.</summary>
    public void OnHideView(int id) => Guide.OnViewHide(id);

    [ForOthers]
    public void HideActiveWindow()
    {
        int window = lstUIs.FindIndex(IsWindow);
        if (window >= 0)
            HideNode(Find(lstUIs[window])!);
    }

    /// <summary>Shows or hides a view where it stands. A view hidden so stays hidden, whatever happens on the stack, until it is shown so.</summary>
    [ForOthers]
    public void SimpleActive(int id, bool status)
    {
        if (FindStacked(id) is not { } node)
        {
            Log.Error($"The id of UI is illegal :{id}");
            return;
        }
        node.isLock = false;
        ShowOrHideView(node, status);
        node.isLock = !status;
    }

    /// <summary>The same until the stack next changes it.</summary>
    [ForOthers]
    public void SimpleActiveUnLock(int id, bool status)
    {
        if (FindStacked(id) is { } node)
            ShowOrHideView(node, status);
    }

    /// <summary>Shows all stacked views, or hides all but one.</summary>
    [ForOthers]
    public void OnTempAvtive(bool show, int remainID) => SwitchStack(show, remainID, downToWindow: false);

    /// <summary>The same down to the topmost window.</summary>
    [ForOthers]
    public void TempOperateUI(bool show, int remainID) => SwitchStack(show, remainID, downToWindow: true);

    void SwitchStack(bool show, int remainID, bool downToWindow)
    {
        for (int i = lstUIs.Count - 1; i >= 0; i--)
        {
            if (Find(lstUIs[i]) is not { } node || (!show && node.ID == remainID))
                continue;
            ShowOrHideView(node, show);
            if (downToWindow && node.Layer == ZqUILayer.Window)
                return;
        }
    }

    void ShowNode(UINode node)
    {
        bool isTop = lstUIs.Count > 0 && lstUIs[^1] == node.ID;
        if (!isTop)
        {
            lstUIs.Remove(node.ID);
            if (node.Layer == ZqUILayer.Window)
                CoverBelow(node);
            lstUIs.Add(node.ID);
            freeUIs.Remove(node.ID);
        }
        ActiveView(node, true, node.ID);
        if (isTop)
            return;
        ChangeNodeReleaseType(node);
        if (node.releaseType == ZqUIReleaseType.HideRelease)
            StopRelease(node);
    }

    /// <summary>A window covers what is stacked, down to the next window. Views that react may change the stack meanwhile.</summary>
    void CoverBelow(UINode window)
    {
        int[] below = [.. lstUIs];
        for (int i = below.Length - 1; i >= 0; i--)
        {
            if (FindStacked(below[i]) is not { } node || !IsCovered(node.Layer))
                continue;
            ActiveView(node, false, window.ID);
            if (node.Layer == ZqUILayer.Window)
                return;
        }
    }

    void HideNode(UINode node)
    {
        int at = lstUIs.IndexOf(node.ID);
        if (at < 0)
            return;
        node.HandleState = ZqHandleState.Hide;
        if (node.Layer == ZqUILayer.Popup && at > 0 && Find(lstUIs[at - 1]) is { Layer: ZqUILayer.Popup } beneath)
            ActiveView(beneath, true, node.ID);
        if (node.Layer == ZqUILayer.Window)
        {
            int[] above = [.. lstUIs.Skip(at + 1)];
            for (int i = above.Length - 1; i >= 0; i--)
            {
                if (Find(above[i]) is { Layer: ZqUILayer.View })
                    Hide(above[i]);
            }
        }
        int[] below = [.. lstUIs.TakeWhile(id => id != node.ID)];
        freeUIs.Add(node.ID);
        lstUIs.Remove(node.ID);
        // Its script may show it again at once.
        ActiveView(node, false, node.ID);
        if (node.Layer == ZqUILayer.Window && !lstUIs.Contains(node.ID))
            Uncover(below, node);
        ChangeNodeReleaseType(node);
        if (node.releaseType == ZqUIReleaseType.HideRelease && IsCurrent(node) && !lstUIs.Contains(node.ID))
            StartRelease(node);
    }

    /// <summary>Brings back the nearest window below, and what it was covered together with, from the bottom up.</summary>
    void Uncover(int[] below, UINode window)
    {
        int start = Math.Max(0, Array.FindLastIndex(below, IsWindow));
        for (int i = start; i < below.Length; i++)
        {
            if (FindStacked(below[i]) is { } node && IsCovered(node.Layer))
                ActiveView(node, true, window.ID);
        }
    }

    /// <summary>Every showing and hiding that scripts, views and the guide hear of.</summary>
    void ActiveView(UINode node, bool status, int preID)
    {
        if (!node.Obj.Exists() || node.isLock)
            return;
        SetHandleState(node, status);
        if (!status)
            OnHideView(node.ID);
        // The guide may have released it.
        if (!node.Obj.Exists())
            return;
        OnActiveNode(node, status);
        if (!status)
        {
            if (node.IsLuaView)
                Tell(node, static (scripts, node, _) => scripts.OnHide(node.ID));
            else
                node.View.OrNone()?.OnHide();
            return;
        }
        if (node.IsLuaView)
            Tell(node, static (scripts, node, preID) => scripts.OnShow(node.ID, preID, node.Args), preID);
        else
            node.View.OrNone()?.OnShow();
        // The script may have closed and released its view at once.
        if (!node.Obj.Exists())
            return;
        if (node.IsLuaView && node.Obj.GetComponent<Animator>() is { CurrentState.Hash: not 0 } animator)
            animator.Play(animator.CurrentState.Hash, 0, 0);
        if (node.IsLuaView && node.Layer == ZqUILayer.View)
            node.Obj.Transform.SetAsLast();
        Guide.OnHideViewNode(node.ID, node.Obj.Transform);
        Shown.Raise();
    }

    void ShowOrHideView(UINode node, bool status)
    {
        if (node.isLock)
            return;
        OnActiveNode(node, status);
        SetHandleState(node, status);
    }

    static void OnActiveNode(UINode node, bool status)
    {
        node.SetVisible(status);
        OnActiveViewEffect(node, status);
    }

    /// <summary>A view that is only covered is still wanted.</summary>
    static void SetHandleState(UINode node, bool status) =>
        node.HandleState = status || node.HandleState == ZqHandleState.Show ? ZqHandleState.Show : ZqHandleState.Hide;

    static bool IsCovered(ZqUILayer layer) => layer is ZqUILayer.Bottom or ZqUILayer.Dynamic or ZqUILayer.View or ZqUILayer.Window;

    UINode? FindStacked(int id) => lstUIs.Contains(id) ? Find(id) : null;
}
