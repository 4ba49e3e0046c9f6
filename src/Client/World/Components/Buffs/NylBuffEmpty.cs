using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;
using PbBuffMagicInfo = Q7GameMessage.PbBuffMagicInfo;

namespace Oxnyl.Client;

/// <summary>One buff on one unit: how it shows, and the magic that it brings.</summary>
public sealed class NylBuffEmpty
{
    NylBuffMgr? buffMgr;

    /// <summary>Of <see cref="Config_Buff"/>.</summary>
    public int Id { get; private set; }

    public Config_Buff? BuffDeploy { get; private set; }

    /// <summary>The servers' number of it; without servers its id.</summary>
    public long Guid { get; private set; }

    /// <summary>Who carries it.</summary>
    public NylUnit master { get; private set; } = null!;

    /// <summary>Who has added it.</summary>
    public NylUnit? AdditionMaster { get; private set; }

    /// <summary>When it began or was renewed, in seconds of the game; 0 while it does not act.</summary>
    public float Acitve { get; set; }

    /// <summary>How long it lasts from then on, in milliseconds.</summary>
    public float existTime { get; set; }

    /// <summary>Its expression; -1 while none is shown.</summary>
    public int Index { get; private set; } = -1;

    public List<NylMagicEmpty> Magics { get; } = [];

    public NylMagicMgr? Magic => master.GetCustomComponent<NylMagicMgr>();

    public NylExpressionMgr ExpressionMgr => master.Expression;

    static float Now => (float)World.Current.Time.Now;

    public void OnInt(int id, NylUnit own, NylUnit? adder, NylBuffMgr manager)
    {
        (Id, master, AdditionMaster, buffMgr, BuffDeploy) = (id, own, adder, manager, Config_Buff.GetData(id));
        (Guid, existTime, Acitve, Index) = (0, 0, 0, -1);
        Magics.Clear();
    }

    /// <summary>Without servers: the buff's delay is over, and chance decides whether it acts.</summary>
    public void AddBuff(NylUnit? adder)
    {
        if (!master.Exists() || BuffDeploy is not { } row || !(master.IsAlive || master.isRebornBuff))
            return;
        if (row.Probability > 0 && Random.Shared.Next(100) > row.Probability)
            return;
        if (row.DeBuff == ZqDeBuffType.None || Random.Shared.Next(100) >= master.GetBeDebuffType(row.DeBuff))
            AcitveBuff(row.UID, adder);
    }

    public void AcitveBuff(long guid, NylUnit? adder)
    {
        (Guid, AdditionMaster, Acitve) = (guid, adder, Now);
        LoadExpression();
        master.GetCustomComponent<NylAnimatorMgr>()?.SetBool("BreakBuff", false);
        NylEventTrigger.Diepatch(EventTriggerType.BuffAdd, master, this);
    }

    /// <summary>Of buffs that belong together only the first shows.</summary>
    public void LoadExpression()
    {
        if (buffMgr is not { IsReset: true } || BuffDeploy is not { } row || Index != -1)
            return;
        using var alike = buffMgr.FindBuff(this);
        if (alike.TrueForAll(buff => buff.Index == -1))
            Index = ExpressionMgr.Load(row.Expression, Vector3.Zero, false, row.ExpressionCover ? ZqExpressionQueueType.Buff : ZqExpressionQueueType.None);
    }

    /// <summary>The servers have renewed it.</summary>
    public void OnReset(float duration)
    {
        RestExp();
        (Acitve, existTime) = (Now, duration);
        foreach (var magic in Magics)
            magic.OnRest();
    }

    /// <summary>An expression that shows goes on; one that is missing begins.</summary>
    public void RestExp() => LoadExpression();

    public void Remove()
    {
        Acitve = 0;
        foreach (var magic in Magics)
            Magic?.RemoveMagics(magic);
        Magics.Clear();
        master.GetCustomComponent<NylAnimatorMgr>()?.SetBool("BreakBuff", true);
        AdditionMaster = null;
        if (Index > 0)
            ExpressionMgr.UnLoad(Index);
        Index = -1;
    }

    /// <param name="duration">In milliseconds, as the servers give it.</param>
    public void CreateMagic(int magicId, float duration, NylUnit? adder)
    {
        if (magicId > 0 && BuffDeploy != null)
            Keep(Magic?.AddMagics(magicId, BuffDeploy.UID, duration, adder));
    }

    public void CreateMagic(IReadOnlyList<CBuffMagicInfo> magics, NylUnit? adder)
    {
        for (int i = 0; i < magics.Count; i++)
            CreateMagic(magics[i].MagicId, magics[i].DurTime, adder);
    }

    public void CreateMagic(IReadOnlyList<PbBuffMagicInfo> magics, NylUnit? adder)
    {
        for (int i = 0; i < magics.Count; i++)
            CreateMagic(magics[i].MagicId, magics[i].DurTime, adder);
    }

    /// <summary>With the times of their rows.</summary>
    public void CreateMagic(int[] magicIds, NylUnit? adder)
    {
        foreach (int id in magicIds)
        {
            if (id > 0 && BuffDeploy != null)
                Keep(Magic?.AddMagics(id, BuffDeploy.UID, adder));
        }
    }

    void Keep(NylMagicEmpty? magic)
    {
        if (magic != null)
            Magics.Add(magic);
    }
}
