using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The replay of a monster. A reported place or end counts at once, and makes the steps before it void.</summary>
public sealed class NylNetShadowMgr : NylShadowMgr
{
    /// <summary>Milliseconds that a monster has for the way to its end.</summary>
    const int LastWay = 3000;

    /// <summary>The monster's death has been reported, and is about to be shown.</summary>
    public bool IsDying => executeAction.State == ZqUnitState.State_Die;

    /// <summary>Its entity is gone, and has not come back.</summary>
    bool IsLeaving => executeAction.IsEnd && Own.GetCustomComponent<NylNetAgent>()?.AvatarAgent == null;

    /// <summary>The monster has swum on while its model was on the way.</summary>
    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        if (!Own.isRest && moveMgr is { IsSync: true } move)
            Run(move.SyncDir);
    }

    public override void OnAddNetAction(NetShadowData step)
    {
        // Such a step is of another entity with the same id, whose end would never reach this unit.
        if (!step.IsEnd && IsLeaving)
            return;
        step.NetIndex = ++startIndex;
        if (step.IsEnd)
        {
            End(step);
            return;
        }
        NetShadowAction.Enqueue(step);
        if (step.State is ZqUnitState.State_Idle or ZqUnitState.State_StopRun)
        {
            (executeAction.ExecuteState, executeAction.NetIndex) = (ExecuteStateType.Special, startIndex);
            OnTrackingShadow(step.Angle, onNext);
        }
        else if (executeAction.ExecuteState == ExecuteStateType.Complete)
            OnExecuteNetAction();
    }

    public override void OnExecuteNetAction()
    {
        while (Own.CheckActive && NetShadowAction.TryDequeue(out var step))
        {
            executeAction.ExecuteState = ExecuteStateType.Complete;
            if (step.State == ZqUnitState.State_Skill || step.NetIndex < executeAction.NetIndex)
                continue;
            executeAction = step with { ExecuteState = ExecuteStateType.Execute };
            if (step.State == ZqUnitState.State_Run)
            {
                Run(step.Direction);
                executeAction.ExecuteState = ExecuteStateType.Complete;
                continue;
            }
            if (step.State == ZqUnitState.State_Idle)
                OnTrackingShadow(step.Angle, onEnd);
            else
                moveMgr.OnStopMove(shadowRot.Y, shadowPosition, onEnd);
            return;
        }
    }

    /// <summary>Shows the death, or lets the monster vanish, where it is now.</summary>
    public void EndNow()
    {
        aStar.DropPath();
        NetShadowAction.Clear();
        Own.GetCustomComponent<NylNetAgent>()?.SetAvatar(null);
        if (Own.Hp < 1 || IsDying)
            OnMasterDie();
        else
            OnMasterDelete();
    }

    void End(NetShadowData step)
    {
        NetShadowAction.Clear();
        aStar.DropPath();
        executeAction = step;
        Own.GetCustomComponent<NylNetAgent>()?.SetAvatar(null);
        moveMgr.Speed = NylMoveMgr.DefaultSpeed;
        Own.CleanBanType();
        Own.GetCustomComponent<NylBuffMgr>()?.ClearBuff();
        OnTrackingShadow(shadowRot, step.State == ZqUnitState.State_Die ? OnMasterDie : OnMasterDelete);
        // The place may be out of reach, or something may hold the monster up; and no further word will come of it.
        if (Own.CheckActive && aStar.StartSearchPath)
        {
            Own.After(LastWay, () =>
            {
                if (startIndex == step.NetIndex && Own.GetCustomComponent<NylLifeMgr>() is not { IsDie: true })
                    EndNow();
            });
        }
    }

    void OnMasterDie()
    {
        NylFactoryMgr.RemoveComponentsSort(Own);
        Own.GetCustomComponent<NylLifeMgr>()?.DoDie();
    }

    void OnMasterDelete()
    {
        // The entity has come back meanwhile.
        if (NetShadowAction.Count > 0)
        {
            OnNextNetAction();
            return;
        }
        NylFactoryMgr.RemoveComponentsSort(Own);
        Own.ReturnToPool();
    }
}
