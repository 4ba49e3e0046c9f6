using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Begins and ends the magic of a unit's buffs. Most magic is numbers, which the servers reckon: of that nothing is made here.</summary>
public sealed class NylMagicMgr : NylCustomBase
{
    /// <summary>The row that was asked for last.</summary>
    public Config_Magic? MagicDeploy { get; private set; }

    static NylMagicPool Pool => NylSingle.GetSingle<NylMagicPool>()!;

    /// <summary>For as long as its row says.</summary>
    public NylMagicEmpty? AddMagics(int magicId, int buffId, NylUnit? adder) => AddMagics(magicId, buffId, Config_Magic.GetData(magicId)?.Duration ?? 0, adder);

    /// <param name="duration">For how many milliseconds it is repeated; 0 is without end.</param>
    public NylMagicEmpty? AddMagics(int magicId, int buffId, float duration, NylUnit? adder)
    {
        if ((MagicDeploy = Config_Magic.GetData(magicId)) is not { } row || Pool.CreateEmpty(row.MagicState) is not { } magic)
            return null;
        magic.duration = duration;
        magic.OnInit(Own, adder, row, buffId);
        if (row.Interval < 0)
        {
            magic.OnEnter();
            return magic;
        }
        magic.Timer = Timers.AddIntsTimer(() =>
        {
            magic.OnEnter();
            return true;
        }, 1, row.Interval, (long)duration);
        return magic;
    }

    public void RemoveMagics(NylMagicEmpty? magic)
    {
        if (magic == null || !NylSingle.root.Exists() || NylGameCore.Instance == null)
            return;
        Timers.RemoveTimer(magic.Timer);
        magic.OnExit();
        magic.Timer = -1;
        Pool.PushEmpty(magic);
    }
}
