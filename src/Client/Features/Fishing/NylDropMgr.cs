using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Tells the table and the guide what the servers have given a player for a fish.</summary>
public sealed class NylDropMgr : NylSingleton<NylDropMgr>
{
    public override void OnInit()
    {
        base.OnInit();
        EntityEventDispatcher.Instance.AddListener(EntityEventType.SyncDropItem, OnSyncDropItem);
    }

    public void OnSyncDropItem(Avatar avatar, PbDropItemInfo drop)
    {
        if (!NylFishingScene.IsCurrent)
            return;
        NylEventTrigger.Diepatch(EventTriggerType.RecycleProps, drop.ItemId);
        if (UnitOf(avatar.ID) is not { } killer || UnitOf(drop.SrcGuid) is not { } fish)
            return;
        NylEventTrigger.Diepatch(EventTriggerType.BeKill, avatar, fish);
        DropItems(drop.ItemId, drop.ItemCount, killer, fish);
    }

    /// <summary>A shot has caught a fish.</summary>
    public void OnDropGold(Avatar avatar, long fishGuid, long gold) => DropGold(avatar, UnitOf(avatar.ID), UnitOf(fishGuid), gold);

    /// <summary>Another fish's death has taken this one along.</summary>
    public void OnDropGold(long killerGuid, NylUnit? fish, long gold) => DropGold(UnitOf(killerGuid), UnitOf(killerGuid), fish.OrNone(), gold);

    public void DropItems(int itemId, long count, NylUnit killer, NylUnit fish)
    {
        if (NylFishingScene.IsCurrent && Config_Props.GetData(itemId) is { } item)
            NylEventTrigger.Diepatch(EventTriggerType.FishingSuccessful, killer, fish, item, count);
    }

    static NylUnit? UnitOf(long guid) => NylFactoryMgr.GetUnitByGuid(guid).OrNone();

    /// <param name="named">The killer as <see cref="EventTriggerType.BeKill"/> names him.</param>
    void DropGold(object? named, NylUnit? killer, NylUnit? fish, long gold)
    {
        if (killer == null || fish == null)
            return;
        // A great fish's end shakes the picture only for him who has caught it.
        fish.BeKillTarget = killer;
        NylEventTrigger.Diepatch(EventTriggerType.BeKill, named, fish);
        DropItems(fish.MonsterBasisData?.DropGold ?? 0, gold, killer, fish);
    }
}
