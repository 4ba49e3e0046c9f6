using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What guides withhold until their turn: views, nodes of views, and the damage of skills.</summary>
public sealed partial class NylGuideMgr
{
    /// <summary>For scripts: the paths of the skills that guides are to open, by guide.</summary>
    public Map<int, string> UnlockPathMap { get; } = new(30);

    /// <summary>The views that stay shut, by guide.</summary>
    public Map<int, int> UnlockViewMap { get; } = new(30);

    /// <summary>The nodes that stay hidden, by guide or by function.</summary>
    public Dictionary<int, NylSelectView> UnlockViewNodeMap { get; } = new(30);

    public HashSet<int> UnlockSkillDamage { get; } = [];

    /// <summary>Whether a guide still keeps the view closed.</summary>
    public bool IsUnlockView(int viewId)
    {
        foreach (var (_, locked) in UnlockViewMap)
        {
            if (locked == viewId)
                return true;
        }
        return false;
    }

    /// <summary>Whether a guide still keeps the object hidden.</summary>
    public bool IsUnlockNode(SceneObject? node) => node.Exists() && UnlockViewNodeMap.Values.Any(locked => locked.NodeRoot == node);

    /// <summary>Whether a guide still withholds the damage of the skill.</summary>
    public bool IsUnlockDamage(int skillId) => UnlockSkillDamage.Contains(skillId);

    /// <summary>The functions that are open to the role. Only the first list counts.</summary>
    public void SetAvatarOpen(List<int>? completeData)
    {
        if (isOpenData)
            return;
        isOpenData = true;
        completeData?.ForEach(UnlockNode);
    }

    /// <summary>Also for a guide that ends without its action: nothing else would open what it has locked.</summary>
    internal void Unlock(NylGuideActionData? action)
    {
        switch (action)
        {
            case NylOpenView:
                UnlockViewMap.Remove(action.GuideId);
                break;
            case NylSelectView node when UnlockViewNodeMap.GetValueOrDefault(node.GuideId) == node:
                UnlockNode(node.GuideId);
                break;
            case NylOpenAction function:
                UnlockNode(function.FunctionId);
                break;
            case NylUnlockSkillDamage damage:
                UnlockSkillDamage.Remove(damage.SkillId);
                break;
        }
    }

    void Lock(ZqGuideActionType kind, NylGuideActionData? action)
    {
        switch (action)
        {
            case NylOpenView view:
                UnlockViewMap[view.GuideId] = view.ViewId;
                break;
            case NylSelectView node when kind == ZqGuideActionType.OpenViewNode:
                UnlockViewNodeMap[node.GuideId] = node;
                break;
            case NylOpenAction function:
                UnlockViewNodeMap[function.FunctionId] =
                    new NylSelectView { ViewId = ViewIds.Lobby, ViewPath = Config_Function.GetData(function.FunctionId)!.EnterPath };
                break;
            case NylUnlockSkillDamage damage:
                UnlockSkillDamage.Add(damage.SkillId);
                break;
            case NylUnlockSkill skill:
                UnlockPathMap[skill.GuideId] = skill.SkillView;
                break;
        }
    }

    void UnlockNode(int key)
    {
        if (UnlockViewNodeMap.Remove(key, out var locked))
            locked.NodeRoot.OrNone()?.IsActive = true;
    }

    void HideLockedNodes(int viewId, Transform viewRoot)
    {
        foreach (var locked in UnlockViewNodeMap.Values)
        {
            if (locked.ViewId != viewId || viewRoot.Find(locked.ViewPath) is not { } node)
                continue;
            locked.NodeRoot = node.Object;
            node.Object.IsActive = false;
        }
    }
}
