/*
 * Queues reported steps and plays one at a time: a new step starts playback only when nothing is
 * being played, and each step hands over through OnEndNetAction, which marks it complete and calls
 * OnExecuteNetAction again.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The replay of another player. Every step is played, in the order of the reports.</summary>
public sealed class NylMasterShadowMgr : NylShadowMgr
{
    public override void OnAddNetAction(NetShadowData step)
    {
        step.NetIndex = ++startIndex;
        NetShadowAction.Enqueue(step);
        if (executeAction.ExecuteState == ExecuteStateType.Complete)
            OnExecuteNetAction();
    }

    public override void OnExecuteNetAction()
    {
        // Dequeuing comes last, so an inactive unit keeps its steps, and the state stays Complete
        // for the next report to try again.
        if (!Own.Exists() || !Own.CheckActive || !NetShadowAction.TryDequeue(out var step))
            return;
        executeAction = step with { ExecuteState = ExecuteStateType.Execute };
        switch (step.State)
        {
            case ZqUnitState.State_Idle when Own.IsAlive:
                OnTrackingShadow(step.Angle, onEnd);
                break;
            case ZqUnitState.State_Idle:
                moveMgr.OnStopState();
                Own.SetNetPositionAndRotationNoSynce(shadowPosition, step.Angle);
                OnEndNetAction();
                break;
            case ZqUnitState.State_Run:
                Run(step.Direction);
                // The run itself goes on; waiting for it would block the stop queued behind it.
                OnEndNetAction();
                break;
            case ZqUnitState.State_Skill:
                var skill = Own.GetCustomComponent<NylSkillMgr>()?.SyncCastSkill(step.SkillId, step.Offset);
                Own.After(skill?.Deploy.BeforeDelay ?? 0, onEnd);
                break;
            case ZqUnitState.State_StopRun:
                moveMgr.OnStopMove(shadowRot.Y, shadowPosition, onEnd);
                break;
            default:
                // Deaths and removals land here too: they only pass the turn on, without which the
                // queue would stall.
                OnEndNetAction();
                break;
        }
    }
}
