/*
 * Chains tasks through PreTask and NextTask, and gives each one action and a list of conditions.
 * Both parts pair a type from an enum with string parameters, so code that wants a number must
 * parse it.
 */
namespace Oxnyl.Client;

/// <summary>The tasks of the carnival, one after the other.</summary>
[Table(13)]
public sealed class Config_Carnival : ConfigRow<Config_Carnival>
{
    /// <summary>
    /// Plain numbers without IdOf, so the links between tasks are not declared as ids of this
    /// table.
    /// </summary>
    public int ID, PreTask, NextTask, Reward;
    public ClassTaskAction TaskAction;
    public ClassCompleteCondition CompleteCondition;
    public int CarnivalDes;

    public sealed class ClassTaskAction
    {
        public NetCarnivalActionType ActionType;
        public string[] ActionParam;
    }

    public sealed class ClassCompleteCondition
    {
        /// <summary>
        /// A list, while the task has a single action.
        /// </summary>
        public ClassCondition[] Condition;

        public sealed class ClassCondition
        {
            public NetCarnivalConditionType ConditionType;
            public string[] ConditionParam;
        }
    }
}

public enum NetCarnivalActionType
{
    None, OpenView, AutoGotoCopy, AutoClick,
}

public enum NetCarnivalConditionType
{
    None, GameShare, GameShareBuyPrivilege, VipLv, GoldConsumptionById, GoldConsumptionByType, BuyTreasurePot, UpgradingSkill, ExchangeWing, DrawEnvelope,
    GameShareDrawEnvelope, GoldObtainById, GoldObtainByType, GameShareExchangeEnvelope,
}
