/*
 * Feeds single fight messages to the client and checks which event, if any, each one raises, and
 * with what arguments. The first test goes through a table of cases with stage.Hear, which gives
 * the event's arguments as text, or null if the event was not raised. The second works the other
 * way and compares the damage requests that the player's avatar has sent.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.GameWorld.Stage;

namespace Oxnyl.Tests.GameWorld;

/// <summary>The messages of a fight that no unit takes: they go on to whoever listens.</summary>
public sealed class CombatMessageTests(Stage stage) : IClassFixture<Stage>
{
    [Fact]
    public void Each_message_raises_its_event_where_it_is_meant_to()
    {
        // Cases are addressed to the player's own unit, to a fish, or to 0. The same drop message
        // is heard as the player's for 0 and for himself, but not for the fish.
        long self = Master.NetId, fish = stage.Add(Record(Small));
        var drop = new CC_DropItemDisappear { ItemGuid = 3, PickPlayerGuid = 4 };
        (long To, MsgId Id, IMessage Message, EntityEventType Event, string? Arguments)[] cases =
        [
            (fish, MsgId.CcRecvDamage, new MakeDamageResp { Ret = 9, Attacker = 1, SkillId = 2, Damage = 3, DmgEffect = 4, IsSlay = true, AtkRetType = 2 },
                EntityEventType.AvatarDamager, $"{fish} {new Avatar.DamageNetData(1, 2, 3, 4, false, true, (ZqAtkRetType)2)}"),
            (fish, MsgId.CcMakeTreatment, new CC_MakeTreatmentResp { Treater = 1, SkillId = 2, TreatValue = 3 }, EntityEventType.AvatarTreat, $"{fish} 1 2 3"),
            (0, MsgId.CcDropItemDisappear, drop, EntityEventType.SyncDropItemDisappear, $"{self} 3 4"),
            (self, MsgId.CcDropItemDisappear, drop, EntityEventType.SyncDropItemDisappear, $"{self} 3 4"),
            (fish, MsgId.CcDropItemDisappear, drop, EntityEventType.SyncDropItemDisappear, null),
            (0, MsgId.CcDropItemSync, new CC_DropItemSync(), EntityEventType.SyncDropItem, null),
            (0, MsgId.CcOffTriggersSync, new CC_OffTiggersSync { TriggerIds = { 5 } }, EntityEventType.WaitingTiggersOff, "[ 5 ]"),
            (self, MsgId.CbRoomBattleEndResultSync, new CB_RoomBattleEndResultSync(), EntityEventType.TeamSettleSync, "[ ]"),
            (self, MsgId.CbRoomBattleEndResultSync, new CB_RoomBattleEndResultSync { RetCode = 9 }, EntityEventType.TeamSettleSync, null),
            (fish, MsgId.CcCharacterRun, new CharacterRunResp { Run = true, Direction = At(1, 0) }, EntityEventType.AvatarMove, null),
            (fish, MsgId.CcCharacterRun, new CharacterRunResp { Run = true, Direction = At(1, 0), Postion = At(float.NaN, 0) }, EntityEventType.AvatarMove, null),
            (fish, MsgId.CcCharacterRun, new CharacterRunResp { Direction = At(0, float.PositiveInfinity), Postion = At(1, 0) }, EntityEventType.AvatarStopMove, null),
            (fish, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(float.NaN, 0) }, EntityEventType.AvatarPosition, null),
            (fish, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(1, 0), Dir = float.NaN }, EntityEventType.AvatarPosition, null),
            (fish, MsgId.CcShieldHpSync, new CC_ShieldHpSync(), EntityEventType.AvatarChangeProperty, null),
            (fish, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrBaseInfo = new() }, EntityEventType.AvatarChangeProperty, null),
        ];
        // The message's id stands on both sides so that a failure names the case.
        foreach (var (to, id, message, type, arguments) in cases)
            Assert.Equal((id, arguments), (id, stage.Hear(type, to, id, message)));
    }

    [Fact]
    public void A_request_carries_nothing_of_the_one_before()
    {
        var self = Gate.Instance.PlayerAvatar!;
        // The first call sets both flags and the second, another overload, sets neither, so a
        // leftover would show in the second request. The fourth number is the damage in the first
        // call but the damage type in the second.
        self.MakeDamage(1, 2, 3, 4, isCritical: true, isSlay: true);
        self.MakeDamage(1, 2, 3, 4, 5, 6, 7);
        Assert.Equal(
            [
                new() { Attacker = 1, Receiver = 2, SkillId = 3, Damage = 4, IsCritical = true, IsSlay = true },
                new() { Attacker = 1, Receiver = 2, SkillId = 3, DamageType = 4, Damage = 5, RealDamage = 6, Seed = 7 },
            ],
            stage.Sent<MakeDamageReq>());
    }
}
