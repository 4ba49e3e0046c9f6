using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What monsters leave behind, and the dice for it.</summary>
public partial class Avatar
{
    public void PickDropItem(long guid) => CellCall<CC_PickDropItemReq>(MsgId.CcPickDropItem, m => m.ItemGuid = guid);

    public void DiceForDropItem(long guid) => CellCall<CC_DiceForDropItemReq>(MsgId.CcDiceForDropItem, m => m.ItemGuid = guid);

    /// <summary>The servers tell of drops as a push, or as a call to a player: gate and avatar listen alike.</summary>
    internal static void RegisterDropMsg(MsgDispatcher messages, Func<Avatar?> receiver)
    {
        var typed = EntityEventDispatcher.Instance;
        messages.On<CC_DropItemSync>(MsgId.CcDropItemSync, HandleDropItemSync);
        messages.On<CC_DropItemDisappear>(MsgId.CcDropItemDisappear, HandleDropItemDisappearSync);
        messages.On<CC_DiceForDropItemSync>(MsgId.CcDiceForDropItemSync, dice => Gate.Instance.HandleDiceDropItemSync(dice));
        messages.On<CC_DiceForDropItemResultSync>(MsgId.CcDiceForDropItemResultSync, result => Gate.Instance.HandleDiceForDropItemResultSync(result));

        void HandleDropItemSync(CC_DropItemSync push)
        {
            if (push.DropItem != null)
                typed.Dispatch(EntityEventType.SyncDropItem, receiver(), push.DropItem);
        }

        void HandleDropItemDisappearSync(CC_DropItemDisappear push) =>
            typed.Dispatch(EntityEventType.SyncDropItemDisappear, receiver(), push.ItemGuid, push.PickPlayerGuid);
    }
}
