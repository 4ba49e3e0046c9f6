using System.Numerics;
using Oxnyl.Engine;
using RoleBagType = Q7GameMessage.RoleBagType;

namespace Oxnyl.Client;

/// <summary>What a unit tells the servers of a fight. Each client reports only what its own player does or suffers.</summary>
public partial class NylNetAgent
{
    /// <summary>How many of an item the player has in his bag.</summary>
    public int GetItemCount(int itemId) => AvatarAgent?.SelfbagInfo?.GetItemCountByItemID(itemId, RoleBagType.BagNormal) ?? 0;

    /// <summary>The unit of the player's soul mate in his team, if it is here.</summary>
    public NylUnit? GetSoulPartners() =>
        AvatarAgent?.SimpleTeamData?.SoulMates.TryGetValue(agentId, out long guid) == true ? NylFactoryMgr.GetUnitByGuid(guid).OrNone() : null;

    public void OnCastSkill(int skillId, NylUnit? target, Vector3 dir, bool unRide)
    {
        var targetAgent = target.OrNone()?.GetCustomComponent<NylNetAgent>();
        if (!IsMaster || AvatarAgent == null || (target.Exists() && targetAgent == null))
            return;
        OnUpdatePosition();
        AvatarAgent.CastSkill(skillId, targetAgent?.AgentId ?? 0, dir.X, dir.Y, dir.Z);
    }

    /// <summary>This unit has been hit. The servers reckon the damage.</summary>
    public void OnSyncDamage(NylUnit? attackUnit, int skillId, int damage, int realDamage, int seed)
    {
        if ((IsMaster || !Own.IsPlayer) && NylGameCore.Instance?.GuideMgr.IsUnlockDamage(skillId) != true)
            AvatarAgent?.MakeDamage(AgentOf(attackUnit)?.AgentId ?? 0, agentId, skillId, 0, damage, realDamage, seed);
    }

    /// <summary>Asks for a buff on this unit.</summary>
    public void OnSyncAddBuff(int buffId, NylUnit? addUnit)
    {
        var adder = AgentOf(addUnit);
        if (IsMaster || (!Own.IsPlayer && adder is { IsMaster: true }))
            AvatarAgent?.AddBuffReq(adder?.AgentId ?? 0, buffId);
    }

    public void OnSyncRemoveBuff(long buffGuid)
    {
        if (IsMaster || IsControlMonster)
            AvatarAgent?.RemoveBuffReq(buffGuid);
    }

    /// <summary>Kept for scripts: nobody rides.</summary>
    [ForOthers]
    public void UnRideDress() { }

    static NylNetAgent? AgentOf(NylUnit? unit) => unit?.GetCustomComponent<NylNetAgent>();
}
