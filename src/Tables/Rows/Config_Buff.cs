namespace Oxnyl.Client;

/// <summary>Timed states of units. Times are in milliseconds.</summary>
[Table(112)]
public sealed class Config_Buff : ConfigRow<Config_Buff>
{
    public int ID;
    public string Name;
    public int Group;
    [PathOf(PathKind.Picture)] public string Icon;
    public string Des;
    public ZqBuffType BuffType;
    public int Delay;

    /// <summary>0 lasts until the buff is removed.</summary>
    public int Duration;
    public bool IsGuide, IsHorseGuide;
    [IdOf<Config_Magic>] public int[] Magic;
    [IdOf<Config_Expression>] public int Expression;

    /// <summary>The buff acts on a roll from 0 to this, of 0 to 99. Without it, always.</summary>
    public int Probability;
    public ZqDeBuffType DeBuff;
    public ClassRemoveRules RemoveRules;

    /// <summary>How many of its kind a unit holds at once.</summary>
    public int SuperpositionCount;
    public int MutexBuff;
    public bool ShareSuperposition;
    [IdOf<Config_Buff>] public int SuperpositionTrigger;

    /// <summary>The cue waits in the queue for buffs, which drops the oldest when full.</summary>
    public bool ExpressionCover;
    public bool DeathGivePlayer;

    public sealed class ClassRemoveRules
    {
        public bool Die, DoHit, Vertigo, Move, Purification, UseSkill, UseItem, DoAttack, ExitAttack, changeScene, IgnoreDamage;
    }
}

public enum ZqBuffType
{
    Replace, Superposition, None, NoBuff, RefreshSuperposition,
}

public enum ZqDeBuffType
{
    None, Vertigo, Calcination, Bleeding, Slowing, Silent, BreakDefense, BlowBack, BlowUp,
}
