using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Buffs in a game without servers: here the unit keeps their times, and decides how they pile up.</summary>
public partial class NylBuffMgr
{
    /// <summary>The timers that begin and end each buff.</summary>
    readonly Map<NylBuffEmpty, (int Start, int End)> BuffTimer = new();

    void AddAlone(Config_Buff row, NylUnit adder)
    {
        // One that the servers have brought goes back to the pool, and may be another unit's by now.
        if (BuffMap.TryGetValue(row.UID, out var known) && known.master == Own)
            RefreshBuffTimer(known, adder);
        else
            OnInitBuffTimer(BuffMap[row.UID] = NewBuff(row, adder), adder);
    }

    NylBuffEmpty NewBuff(Config_Buff row, NylUnit adder)
    {
        var buff = new NylBuffEmpty();
        buff.OnInt(row.UID, Own, adder, this);
        return buff;
    }

    void OnInitBuffTimer(NylBuffEmpty buff, NylUnit adder)
    {
        var row = buff.BuffDeploy!;
        int piled = 0;
        if (row.SuperpositionCount > 0)
        {
            using var pile = Alike(row, row.Group, adder);
            piled = pile.Count;
            if (piled >= row.SuperpositionCount)
                return;
        }
        BuffInts.Add(buff);
        buff.existTime = Math.Max(row.Duration, 0);
        int start = Own.After(row.Delay, () => buff.AddBuff(adder));
        BuffTimer[buff] = (start, row.Duration > 0 ? Own.After(row.Delay + row.Duration, () => Expire(buff)) : -1);
        if (row.SuperpositionTrigger > 0 && piled + 1 >= row.SuperpositionCount)
            AddBuff(row.SuperpositionTrigger, adder);
    }

    /// <summary>The unit gets a buff that it has, or has had.</summary>
    void RefreshBuffTimer(NylBuffEmpty buff, NylUnit adder)
    {
        var row = buff.BuffDeploy!;
        if (row.MutexBuff > 0 && BuffInts.Exists(other => other.BuffDeploy?.Group == row.MutexBuff || other.Id == row.MutexBuff))
            return;
        switch (row.BuffType)
        {
            case ZqBuffType.Superposition when row.Duration <= 0:
                break;
            case ZqBuffType.Replace or ZqBuffType.Superposition when !BuffInts.Contains(buff):
                StopTimers(buff);
                OnInitBuffTimer(buff, adder);
                break;
            case ZqBuffType.Replace:
                ResetTimer(buff, row.Duration);
                break;
            case ZqBuffType.Superposition:
                // One that still waits for its delay has used none of its time.
                float used = buff.Acitve > 0 ? (float)(World.Current.Time.Now - buff.Acitve) * 1000 : 0;
                ResetTimer(buff, row.Duration + buff.existTime - used);
                break;
            case ZqBuffType.NoBuff when !BuffInts.Exists(other => IsKin(other, row, row.Group)):
                OnInitBuffTimer(buff, adder);
                break;
            case ZqBuffType.RefreshSuperposition:
                using (var pile = Alike(row, row.MutexBuff, adder))
                    pile.ForEach(other => ResetTimer(other, other.BuffDeploy!.Duration));
                goto case ZqBuffType.None;
            case ZqBuffType.None:
                OnInitBuffTimer(NewBuff(row, adder), adder);
                break;
        }
    }

    /// <summary>The buff ends so many milliseconds from now. One without an end keeps none.</summary>
    void ResetTimer(NylBuffEmpty buff, float duration)
    {
        if (buff.BuffDeploy!.Duration <= 0 || !BuffTimer.TryGetValue(buff, out var timers))
            return;
        Timers.RemoveTimer(timers.End);
        buff.RestExp();
        (buff.existTime, buff.Acitve) = (duration, (float)World.Current.Time.Now);
        BuffTimer[buff] = (timers.Start, Own.After((long)duration, () => Expire(buff)));
    }

    void Expire(NylBuffEmpty buff)
    {
        StopTimers(buff);
        buff.Remove();
        BuffInts.Remove(buff);
        NylEventTrigger.Diepatch(EventTriggerType.BuffRmv, Own, buff);
    }

    void StopTimers(NylBuffEmpty buff)
    {
        if (!BuffTimer.TryGetValue(buff, out var timers))
            return;
        BuffTimer.Remove(buff);
        Timers.RemoveTimer(timers.Start);
        Timers.RemoveTimer(timers.End);
    }

    void StopTimers()
    {
        for (BuffTimer.Begin(); BuffTimer.Next();)
            StopTimers(BuffTimer.Key);
    }
}
