/*
 * Holds one row of the table that tells, by event type, what using an item does, along with two
 * parameters, an interval and up to three scene types.
 */
namespace Oxnyl.Client;

/// <summary>What happens when an item is used.</summary>
[Table(7)]
public sealed class Config_UseItemEvent : ConfigRow<Config_UseItemEvent>
{
    public int ID;
    public string PlayAction;
    public int UseInterval, AstarId;
    public ZqItemEventType ItemEventType;
    public int Param, Param2;
    public ClassForbidScene ForbidScene;

    public sealed class ClassForbidScene
    {
        public ZqSceneType OneScene, TwoScene, ThreeScene;
    }
}

/// <summary>
/// The members have no explicit numbers, so DropItem is 0 and AddBuff is 2; one put in between
/// renumbers those behind it.
/// </summary>
public enum ZqItemEventType
{
    DropItem, TriggerOff, AddBuff, ObtainHero, OpenView, RandomEvent, GiftGroup, AddExp, UseTitledeed, Common, GetSuit, GetRune, CompoundItem, GetFurniture,
    GetSkill, AddPlantMaxNum, SelfSpecialEffect, SightSpecialEffect, ServerSpecialEffect, AddExpByPercent, AddArenaBloodCell, AddExpByLevel, AddTickForTLZD,
    AddTickForWJSL, AddCustomUnitChip, ShootArrow, EquivalentGiftGroup,
}
