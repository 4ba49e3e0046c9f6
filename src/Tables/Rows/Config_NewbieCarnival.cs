/*
 * Describes tasks, each with its text, a target for progress and a reward made up of any number of
 * items.
 */
namespace Oxnyl.Client;

/// <summary>The tasks of the carnival for new players.</summary>
[Table(59)]
public sealed class Config_NewbieCarnival : ConfigRow<Config_NewbieCarnival>
{
    public int ID, TaskIndex, NextIndex, TaskType, TaskIndexEx;
    public string TaskName, TaskDes;
    /// <summary>
    /// CopyType is a plain int here, while Config_ManleyTask and Config_TreasurePot use
    /// ZqUICopyType, so comparing them takes a cast.
    /// </summary>
    public int TaskProgress, TransferCopy, CopyType;
    public ClassReward Reward;

    public sealed class ClassReward
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            [IdOf<Config_Props>] public int ItemId;
            public int ItemNum;
        }
    }
}
