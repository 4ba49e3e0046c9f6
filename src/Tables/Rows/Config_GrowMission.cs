/*
 * Chains missions through PreTask and NextTask, each with one reward and a list of conditions to
 * complete it.
 */
namespace Oxnyl.Client;

/// <summary>The missions that a player grows with, one after the other.</summary>
[Table(26)]
public sealed class Config_GrowMission : ConfigRow<Config_GrowMission>
{
    public int ID, PreTask, NextTask, RewardID, RewardNum;
    public ClassCompleteCondition CompleteCondition;
    /// <summary>
    /// Text, while the ids in Config_Guide are numbers, so the two cannot be compared without
    /// converting one.
    /// </summary>
    public string GuideID;

    public sealed class ClassCompleteCondition
    {
        public ClassCondition[] Condition;

        public sealed class ClassCondition
        {
            public GrowMissionConditionType ConditionType;
            /// <summary>
            /// Strings whatever the condition's type, so amounts among them need parsing.
            /// </summary>
            public string[] ConditionParam;
        }
    }
}

public enum GrowMissionConditionType
{
    None, CatchFish, Attack, ClientFinish, ConsumeGold, UseProp,
}
