/*
 * Numbers a unit's states: those after State_Idle count up from 0, so State_Run is 1, and one
 * inserted between them shifts all later numbers.
 */
namespace Oxnyl.Client;

/// <summary>What <see cref="ZqUnitEventType.ChangeState"/> tells.</summary>
public enum ZqUnitState
{
    State_Active = -2,
    State_Unknown = -1,
    State_Idle = 0,
    State_Run, State_Attack, State_AttackTower, State_Skill, State_Defend, State_Hit, State_Die, State_Respawn, State_FadeAway, State_BackAway, State_Hurt,
    State_Roll, State_Dizzy, State_QTE, State_Vertigo, State_Purification, State_UseItem, State_IgnoreDamage, State_StopRun, State_PlayAction, State_Delete,
}
