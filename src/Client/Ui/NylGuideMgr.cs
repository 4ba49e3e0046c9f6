using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Leads new players step by step. There are no guides yet, so nothing is locked.</summary>
public sealed class NylGuideMgr
{
    /// <summary>Whether a guide still keeps the view closed.</summary>
    public bool IsUnlockView(int id) => false;

    /// <summary>Whether a guide still keeps the object hidden.</summary>
    public bool IsUnlockNode(SceneObject obj) => false;

    /// <summary>Whether a guide still withholds the damage of the skill.</summary>
    public bool IsUnlockDamage(int skillId) => false;

    public void OnLateUpdate() { }
}
