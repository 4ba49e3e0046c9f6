using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The buffs on a unit. They belong to the servers: this client asks for them and for their end, and shows what comes.</summary>
public sealed partial class NylBuffMgr : NylCustomBase
{
    readonly List<NylBuffEmpty> BuffInts = [];

    /// <summary>For each id the buff that was made last. It stays when the buff ends.</summary>
    readonly Map<int, NylBuffEmpty> BuffMap = new();

    readonly CheckBuffBackCall onChangeState;

    /// <summary>The unit's number when it began to listen. It gets another when it is bound to its entity.</summary>
    long listenedId;

    public NylBuffMgr() => onChangeState = OnRemoveRules;

    /// <summary>In the order of their coming.</summary>
    [ForOthers]
    public List<NylBuffEmpty> BuffList => BuffInts;

    /// <summary>Expressions can be shown.</summary>
    public bool IsReset { get; private set; }

    static bool IsAlone => NylGameCore.Instance?.NetMgr.IsConnectedToInternet == true;

    static NylBattlePool Pool => NylSingle.GetSingle<NylBattlePool>()!;

    NylNetAgent? Agent => Own.GetCustomComponent<NylNetAgent>();

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        IsReset = false;
        Listen();
    }

    public override void OnBound(NylNetAgent agent) => Listen();

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        IsReset = true;
        Listen();
        foreach (var buff in BuffInts)
            buff.LoadExpression();
    }

    public override void Destroy()
    {
        NylUnitTools.RemoveEvent(listenedId, ZqUnitEventType.ChangeState, onChangeState);
        ClearBuff();
        BuffMap.Clear();
        StopTimers();
    }

    /// <summary>The servers add a buff, or renew the one of this guid.</summary>
    public void SyncAcitveBuff(long guid, int buffId, float duration, IReadOnlyList<CBuffMagicInfo> magics, NylUnit? adder) =>
        OnActiveBuff(guid, buffId, duration, adder)?.CreateMagic(magics, adder);

    public void SyncAcitveBuff(long guid, int buffId, float duration, IReadOnlyList<PbBuffMagicInfo> magics, NylUnit? adder) =>
        OnActiveBuff(guid, buffId, duration, adder)?.CreateMagic(magics, adder);

    /// <returns>The buff, if it is new.</returns>
    public NylBuffEmpty? OnActiveBuff(long guid, int buffId, float duration, NylUnit? adder)
    {
        if (guid < 1 || buffId < 1)
            return null;
        if (Find(guid) != null)
        {
            SyncResetBuff(guid, duration);
            return null;
        }
        var buff = BuffMap[buffId] = Pool.CreateEmptyBuff(buffId);
        buff.OnInt(buffId, Own, adder, this);
        buff.existTime = duration;
        BuffInts.Add(buff);
        buff.AcitveBuff(guid, adder);
        return buff;
    }

    public void SyncResetBuff(long guid, float duration) => Find(guid)?.OnReset(duration);

    public void SyncRemoveBuff(long guid)
    {
        if (Find(guid) is not { } buff)
            return;
        NylEventTrigger.Diepatch(EventTriggerType.BuffRmv, Own, buff);
        buff.Remove();
        BuffInts.Remove(buff);
        Pool.PushEmptyBuff(buff);
    }

    public void AddBuff(int[]? buffIds, NylUnit? adder)
    {
        foreach (int id in buffIds ?? [])
            AddBuff(id, adder);
    }

    /// <param name="adder">The unit itself when none is given.</param>
    public void AddBuff(int buffId, NylUnit? adder)
    {
        if (Config_Buff.GetData(buffId) is not { } row)
            return;
        adder = adder.OrNone() ?? Own;
        if (IsAlone)
        {
            AddAlone(row, adder);
            return;
        }
        IsReset |= Agent is { IsMaster: true };
        // Only the servers weaken a player.
        if (!Own.IsPlayer || row.DeBuff == ZqDeBuffType.None)
            Agent?.OnSyncAddBuff(buffId, adder);
    }

    public void RemoveBuff(int[]? buffIds, NylUnit? adder)
    {
        foreach (int id in buffIds ?? [])
            RemoveBuff(id, adder);
    }

    /// <summary>Ends the buffs of this id that the adder has brought, or all of them if they are shared.</summary>
    public void RemoveBuff(int buffId, NylUnit? adder) => RemoveAll(buffId, adder.OrNone() ?? Own);

    public void RemoveBuff(NylBuffEmpty buff) => RemoveAll(buff.Id, buff.AdditionMaster);

    /// <summary>Asks the servers to end a buff; false without servers.</summary>
    public bool CancelBuff(long guid)
    {
        if (!IsAlone)
            Agent?.OnSyncRemoveBuff(guid);
        return !IsAlone;
    }

    public void ClearBuff()
    {
        for (int i = 0; i < BuffInts.Count; i++)
            BuffInts[i].Remove();
        BuffInts.Clear();
        NylEventTrigger.Diepatch(EventTriggerType.BuffClear, Own);
    }

    /// <summary>Whether the unit has, or has had, a buff of this id.</summary>
    public bool GetBuffIsActive(int buffId) => BuffMap.ContainsKey(buffId);

    /// <summary>The buffs that belong together with this one. The caller disposes of the list.</summary>
    public TempList<NylBuffEmpty> FindBuff(NylBuffEmpty buff) =>
        buff.BuffDeploy is { } row ? Alike(row, row.MutexBuff, buff.AdditionMaster) : TempList<NylBuffEmpty>.Alloc();

    /// <summary>Units without an entity share their events.</summary>
    public void OnRemoveRules(NylUnit unit, object?[] args)
    {
        if (unit == Own && args is [ZqUnitState state, ..])
            RemoveRules(state);
    }

    /// <summary>Ends the buffs that do not outlast what the unit does now.</summary>
    public void RemoveRules(ZqUnitState state)
    {
        using var removeList = TempList<NylBuffEmpty>.Alloc();
        foreach (var buff in BuffInts)
        {
            if (BuffRemoveRules(buff, state))
                removeList.Add(buff);
        }
        foreach (var buff in removeList)
            NylEventTrigger.Diepatch(EventTriggerType.BreakBuff, buff.Id);
        foreach (var buff in removeList)
            RemoveBuff(buff);
    }

    public static bool BuffRemoveRules(NylBuffEmpty buff, ZqUnitState state) => buff.BuffDeploy?.RemoveRules is { } rules && state switch
    {
        ZqUnitState.State_Run => rules.Move,
        ZqUnitState.State_Attack => rules.DoAttack,
        ZqUnitState.State_Skill => rules.UseSkill,
        ZqUnitState.State_Die => rules.Die,
        ZqUnitState.State_Hurt => rules.DoHit,
        ZqUnitState.State_Vertigo => rules.Vertigo,
        ZqUnitState.State_Purification => rules.Purification,
        ZqUnitState.State_UseItem => rules.UseItem,
        ZqUnitState.State_IgnoreDamage => rules.IgnoreDamage,
        _ => false,
    };

    void Listen()
    {
        NylUnitTools.RemoveEvent(listenedId, ZqUnitEventType.ChangeState, onChangeState);
        listenedId = Own.NetId;
        NylUnitTools.AddListener(Own, ZqUnitEventType.ChangeState, onChangeState);
    }

    NylBuffEmpty? Find(long guid)
    {
        foreach (var buff in BuffInts)
        {
            if (buff.Guid == guid)
                return buff;
        }
        return null;
    }

    /// <summary>The buffs of the row or, if it has a group, of the given one; unless the row is shared, only those of one adder.</summary>
    TempList<NylBuffEmpty> Alike(Config_Buff row, int? group, NylUnit? adder)
    {
        var found = TempList<NylBuffEmpty>.Alloc();
        foreach (var buff in BuffInts)
        {
            if (IsKin(buff, row, group) && (row.ShareSuperposition || buff.AdditionMaster == adder))
                found.Add(buff);
        }
        return found;
    }

    static bool IsKin(NylBuffEmpty buff, Config_Buff row, int? group) =>
        buff.BuffDeploy is { } other && (other.UID == row.UID || (row.Group > 0 && other.Group == group));

    void RemoveAll(int buffId, NylUnit? adder)
    {
        if (!BuffMap.ContainsKey(buffId) || Config_Buff.GetData(buffId) is not { } row)
            return;
        using var matches = Alike(row, null, adder);
        foreach (var buff in matches)
        {
            if (!CancelBuff(buff.Guid))
                Expire(buff);
        }
    }
}
