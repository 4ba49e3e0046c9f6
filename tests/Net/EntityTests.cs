/*
 * Checks how the client's entities follow what the server sends, and how the player's choice of
 * role and typed orders travel the other way. A push goes out from the server's Player under the
 * world's lock, is followed by a time mark, and is handled while the test waits for that mark;
 * only then is the state behind Gate.Instance read. Gate and the event buses are shared by the
 * process, so callbacks set on EntityDeal are removed again within the test.
 */
using Google.Protobuf;
using Google.Protobuf.Collections;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

/// <summary>What the pushes of a room do to the entities.</summary>
public sealed class EntityTests() : ConnectedTests(new() { GameMasters = ["mine"] })
{
    [Fact]
    public void A_monster_that_is_pushed_again_is_the_same_and_only_what_came_changes()
    {
        Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter
        {
            NpcInfo = new()
            {
                Guid = 5,
                MonsterUid = 9,
                Positon = new() { X = 1 },
                AttrInfo = new() { Hp = 30 },
                ShieldHpData = new() { ShieldHp = 4 },
                EquipSkills = { new PbEquipSkillInfo { SkillId = 1 } },
                BuffData = { new PbBuffInfo { BuffGuid = 77, MagicList = { new PbBuffMagicInfo { MagicId = 8 } } } },
                BanDebuffData = { new PbBanDebuffUnitInfo { DebuffType = 2, DebuffValue = 1 }, new PbBanDebuffUnitInfo { DebuffType = 3 } },
            },
        });
        var monster = Find(5);
        Assert.Equal((1, 30, 4), (monster.Position.X, monster.AttrInfo.Hp, monster.ShieldHp));
        Assert.Equal(8, Assert.Single(monster.BuffData[77].MaigcList).MagicId);
        // Type 2 came with a value of 1 and counts as banned; type 3 came without one, which reads
        // as 0, and is left out.
        Assert.Equal((true, false), (monster.BanDebuff.ContainsKey(2), monster.BanDebuff.ContainsKey(3)));

        // Position, attributes and shield are absent here and keep their old values. A repeated
        // field cannot tell absent from empty, so the lists are replaced: skill 2 takes the place
        // of skill 1, and the missing buffs clear those held.
        Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = new() { Guid = 5, EquipSkills = { new PbEquipSkillInfo { SkillId = 2 } } } });
        Assert.Same(monster, Find(5));
        Assert.Equal((1, 30, 4), (monster.Position.X, monster.AttrInfo.Hp, monster.ShieldHp));
        Assert.Equal([new EquipSkillInfo(2, 0)], monster.EquipSkills);
        Assert.Empty(monster.BuffData);
    }

    [Fact]
    public void What_the_server_changes_of_a_role_is_kept_and_told()
    {
        var self = Gate.Instance.PlayerAvatar!;
        var typed = EntityEventDispatcher.Instance;
        var seen = new List<string>();
        EntityDeal.Instance.AddCall(EntityEventType.AvatarChangeProperty, (entity, _) => seen.Add($"properties of {entity!.ID}"));
        EntityDeal.Instance.AddCall(EntityEventType.MyFightScoreChange, (_, args) => seen.Add($"score {args[0]} to {args[1]}"));
        // Typed listeners are called only if their parameters match the dispatched arguments, so
        // these signatures are part of what is checked.
        typed.AddListener(EntityEventType.AvatarBanOperate, (Avatar _, int type, bool isBanned) => seen.Add($"ban {type} {isBanned}"));
        typed.AddListener(EntityEventType.AvatarAddBuff, (Avatar _, RepeatedField<PbBuffInfo> buffs) => seen.Add($"{buffs.Count} buffs"));
        typed.AddListener(EntityEventType.AvatarRemoveBuff, (Avatar _, RepeatedField<long> buffs) => seen.Add($"no {string.Join(' ', buffs)}"));

        PushToSelf(MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = new() { Hp = 7 } });
        Assert.Equal(7, self.AttrInfo.Hp);
        // Both pushes of attributes are told, but the shield after them changes without any of the
        // events heard here.
        PushToSelf(MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = new() { Hp = 8 }, AttrBaseInfo = new() { Hp = 9 } });
        PushToSelf(MsgId.CcShieldHpSync, new CC_ShieldHpSync { ShieldHpData = new() { ShieldHp = 3 } });
        PushToSelf(MsgId.CcPlayerFightValue, new CC_PlayerFightValueSync { Value = 50, ShowChange = true });
        // The score is still 50, so no second change is told, yet the new equipment value has to
        // be stored.
        PushToSelf(MsgId.CcPlayerFightValue, new CC_PlayerFightValueSync { Value = 50, EquipValue = 20, ShowChange = true });
        // 3 sets the ban and -1 lifts it; the lifted one is kept as 0, not as -1.
        foreach (int value in new[] { 3, -1 })
        {
            PushToSelf(MsgId.CcBanOperateDataSync, new CC_BanOperateDataSync
            {
                BanOperateData = { new PbBanOpearteUnitInfo { BanType = 5, BanValue = value } },
            });
        }
        // The same guid comes twice, so the second buff replaces the first instead of standing
        // beside it, and each is told.
        foreach (int id in new[] { 1, 2 })
            PushToSelf(MsgId.CcAddBuffSync, new CC_AddBuffSync { BuffList = { new PbBuffInfo { BuffGuid = 77, BuffId = id } } });
        Assert.Equal(2, Assert.Single(self.BuffData).Value.BuffId);
        // Guid 76 is unknown and must do no harm; the event names both guids as they were sent.
        PushToSelf(MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync { BuffGuidList = { 76, 77 } });

        Assert.Equal((8, 9, 3, 20, 0, 0), (self.AttrInfo.Hp, self.AttrBaseInfo.Hp, self.ShieldHp, self.Equipvalue, self.BanOperate[5], self.BuffData.Count));
        string properties = $"properties of {self.ID}";
        Assert.Equal([properties, properties, "score 100 to 50", "ban 5 True", "ban 5 False", "1 buffs", "1 buffs", "no 76 77"], seen);
        EntityDeal.Instance.RemoveCall(EntityEventType.AvatarChangeProperty);
        EntityDeal.Instance.RemoveCall(EntityEventType.MyFightScoreChange);
    }

    [Fact]
    public void The_dead_leave_and_their_avatars_serve_again()
    {
        Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = new() { Guid = 5, CampId = 3 } });
        var monster = Find(5);
        Push(MsgId.CcMonsterDeadSync, new MonsterDeadSync { Guid = 5 });
        Assert.Null(Gate.Instance.FindEntity(5));
        Assert.Contains("lost 5", Client.Seen);
        // An avatar is cleared when it is given back, or the next entity to use it would inherit
        // the camp.
        Assert.Equal(0, monster.CampId);

        // Free avatars are handed out in the order of their return.
        for (int id = 100; id < 200 && !ReferenceEquals(monster, Gate.Instance.FindEntity(id - 1)); id++)
            Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = new() { Guid = id } });
        // The loop ended when the entity pushed last was this very object. Its type and its place
        // in the world must have been set anew, since both belonged to the dead monster before.
        Assert.Equal(ZqAvatarType.Monster, monster.AvatarType);
        Assert.True(monster.InWorld);
    }

    [Fact]
    public void The_player_is_whom_the_servers_name_and_never_without_his_avatar()
    {
        long own = Gate.Instance.PlayerEntityID;
        // Neither an arriving monster nor a death that carries the player's own id may replace or
        // remove his avatar.
        Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = new() { Guid = own } });
        Push(MsgId.CcMonsterDeadSync, new MonsterDeadSync { Guid = own });
        AssertIs(own);
        // From here the servers name other ids, and the player has to follow each of them at once.
        Push(MsgId.CbBaseRoleFullDataSync, new BC_BaseRoleFullInfo { BaseRoleInfo = new() { Guid = 20_000_000_001 } });
        AssertIs(20_000_000_001);
        Push(MsgId.CcPlayerEnterRoomResult,
            new PlayerEnterRoomResult { SelfRoleInfo = new() { Guid = 20_000_000_002 }, SelfPlayerInfo = new() { Guid = 20_000_000_002 } });
        AssertIs(20_000_000_002);

        // A missing avatar makes both values null, so it fails the comparison instead of throwing.
        static void AssertIs(long guid) => Assert.Equal((guid, ZqAvatarType.Self), (Gate.Instance.PlayerAvatar?.Guid, Gate.Instance.PlayerAvatar?.AvatarType));
    }

    [Fact]
    public void The_player_may_select_another_role_and_keeps_his_own_when_it_is_refused()
    {
        long own = Gate.Instance.PlayerEntityID;
        Gate.Instance.Account!.SelectAvatar(20_000_000_002);
        Gate.Instance.Account.SelectAvatar(20_000_000_003);
        // The choice holds before any answer has come.
        Assert.Equal(20_000_000_003, Gate.Instance.PlayerEntityID);
        // The time request is sent after both selections, so its answer shows that their refusals
        // have been handled.
        Gate.Instance.ClientRtt(7);
        Client.Await("time 7");
        // The player returns to the last role that was accepted, not to the first selection, which
        // was refused as well.
        Assert.Equal(own, Gate.Instance.PlayerEntityID);
    }

    // 0 accepts and 102 refuses. With 0 then 102 the second choice falls back to the first,
    // 20,000,000,002; with 102 then 0 the late refusal of the first must not undo the second,
    // 20,000,000,003.
    [Theory]
    [InlineData(0, 0, 20_000_000_003)]
    [InlineData(0, 102, 20_000_000_002)]
    [InlineData(102, 0, 20_000_000_003)]
    public void Of_two_roles_that_were_selected_at_once_the_player_is_the_last_that_was_accepted(int first, int second, long expected)
    {
        var account = Gate.Instance.Account!;
        account.SelectAvatar(20_000_000_002);
        account.SelectAvatar(20_000_000_003);
        // Only Ret is set, so an answer can be matched to its selection by order alone. Handing
        // both in directly makes the outcome independent of the server.
        account.Receive(MsgId.CbSelectRole, new Account_SelectRoleRep { Ret = first });
        account.Receive(MsgId.CbSelectRole, new Account_SelectRoleRep { Ret = second });
        Assert.Equal(expected, Gate.Instance.PlayerEntityID);
    }

    [Fact]
    public void A_players_avatar_that_serves_again_is_a_players_again()
    {
        var seen = new HashSet<Avatar>();
        // Has no condition of its own: it ends when an avatar turns up for the second time. Each
        // player leaves before the next one comes, so that his avatar is free again.
        for (long id = 20_000_000_000; ; id++)
        {
            Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = new() { Guid = id } });
            var player = Find(id);
            Assert.Equal((ZqAvatarType.Player, true, id), (player.AvatarType, player.m_IsPlayer, player.m_Guid));
            if (!seen.Add(player))
                break;
            // Stops the test with a failure if 64 avatars have passed and none has come back.
            Assert.InRange(seen.Count, 1, 64);
            Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = id });
        }
    }

    [Fact]
    public void Each_attribute_of_a_record_lands_in_the_field_of_its_name()
    {
        var (record, set) = (new PbAttrInfo(), new CharacterProperty());
        // Each field is given its own number as its value, so two attributes that were swapped in
        // the conversion show up as wrong numbers.
        var kept = PbAttrInfo.Descriptor.Fields.InFieldNumberOrder().Take(27).ToList();
        kept.ForEach(field => field.Accessor.SetValue(record, field.FieldNumber));
        set.ConvertFromPbInfo(record, new Avatar(), false);
        // The target is found by name, "m_" and the property's name, so renaming a field on either
        // side breaks this test.
        Assert.All(kept, field => Assert.Equal(field.FieldNumber, typeof(CharacterProperty).GetField($"m_{field.PropertyName}")!.GetValue(set)));
    }

    [Fact]
    public void Only_the_own_avatar_stays_when_a_room_is_loaded()
    {
        Push(MsgId.CcCountCharacterEnterSync, new CountCharacterEnterSync
        {
            PlayerInfos = { Enumerable.Range(0, 8).Select(i => new PbPlayerInfo { Guid = 20_000_000_000 + i }) },
            NpcInfos = { new PbNpcInfo { Guid = 5 }, new PbNpcInfo { Guid = 6 } },
        });
        // Eight players, two monsters and the own avatar.
        Assert.Equal(11, Gate.Instance.Entities.Count);
        var chosen = Gate.Instance.GetHighEffectGuids();
        // Of the eight players only five are chosen; three are left to move up.
        Assert.Equal(5, chosen.Distinct().Count(id => id >= 20_000_000_000));
        Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = chosen[1] });
        var next = Gate.Instance.GetHighEffectGuids();
        // The four that remain keep their order, and the place that became free goes to one of the
        // three who were left out.
        Assert.Equal([chosen[0], chosen[2], chosen[3], chosen[4]], next[..4]);
        Assert.InRange(Assert.Single(next.Except(chosen)), 20_000_000_000, 20_000_000_007);

        // Clears out everyone else, but the own avatar has to stay, still in the world.
        Push(MsgId.CcPlayerLoadCompletedSync, new PlayerLoadCompletedSync());
        Assert.Single(Gate.Instance.Entities);
        Assert.True(Gate.Instance.PlayerAvatar!.InWorld);
    }

    // Blanks around an order and between its parts are dropped, so "  /setattr \t 100 " arrives as
    // "/setattr 100". An order must stand first and match in case; null means that the line is no
    // order and reaches neither server.
    [Theory]
    [InlineData("  /setattr \t 100 ", "cell /setattr 100")]
    [InlineData("/homelevel 3 x", "base /homelevel 3 x")]
    [InlineData("/SETATTR 100", null)]
    [InlineData("hello /setattr", null)]
    [InlineData(" ", null)]
    public void A_chat_line_that_begins_with_an_order_goes_to_the_server_that_takes_it(string line, string? order)
    {
        string? taken = null;
        lock (World.Sync)
        {
            // Both servers get a handler that notes its own name, so an order sent to the wrong
            // one is seen too.
            World.Cell.OnIn<CBC_PbGMCmd>(_ => true, MsgId.CcGmcmdReq, (_, m) => taken = $"cell {string.Join(' ', m.ParamList)}");
            World.Base.OnIn<CBC_PbGMCmd>(_ => true, MsgId.CbGmcmdReq, (_, m) => taken = $"base {string.Join(' ', m.ParamList)}");
        }
        Assert.Equal(order != null, GmCmdManager.CheckGMCmd(line));
        // The answer to this request comes after the order has been handled. Without it, "taken"
        // could be read too early, and a line wrongly sent as an order would go unnoticed.
        Gate.Instance.ClientRtt(1);
        Client.Await("time 1");
        Assert.Equal(order, taken);
    }

    [Fact]
    public void A_command_of_the_scripts_comes_back_to_the_role_that_sent_it()
    {
        // Sends id and data back as they came and adds a result of 5, so that each argument of the
        // event can be traced to its source.
        lock (World.Sync)
            World.Cell.OnIn<ExtendCmdReq>(_ => true, MsgId.CcEntityExtendCmd, (call, m) =>
                call.Reply(new ExtendCmdResp { Ret = 5, CmdId = m.CmdId, CmdData = m.CmdData }));
        object[]? answer = null;
        EntityDeal.Instance.AddCall(EntityEventType.AvatarExtendCmdTask, (entity, args) => answer = [entity!, .. args]);
        Gate.Instance.PlayerAvatar!.OnCellExtend(12, "data");
        // The answer is only handled while the client is pumped, so the wait has to do that
        // itself.
        Wait.Until(() => answer != null, Client.Pump);
        // Removed before the comparison, so that a failing one does not leave the callback behind.
        EntityDeal.Instance.RemoveCall(EntityEventType.AvatarExtendCmdTask);
        Assert.Equal([Gate.Instance.PlayerAvatar, 5, 12, "data"], answer);
    }

    // An unknown id gives null here, which shows at the caller's first use of it.
    static Avatar Find(long id) => (Avatar)Gate.Instance.FindEntity(id)!;

    void Push(MsgId id, IMessage message) => Await(() => Player.Push(id, message));

    // Addresses the push to the player's own role, for messages that do not say themselves whom
    // they concern.
    void PushToSelf(MsgId id, IMessage message) => Await(() => Player.PushTo(Player.Role!.Guid, id, message));

    /// <summary>Has the server send something, and waits until the client has handled it.</summary>
    void Await(Action send)
    {
        // The count of what was seen grows with each mark that arrives, so marks differ from one
        // another: with 4 entries the wait is for "time 4". The client is not pumped until Await,
        // so the count sent below is the same.
        string done = $"time {Client.Seen.Count}";
        // Both are sent under one lock, the mark last, so once the mark is seen the message before
        // it has been handled.
        lock (World.Sync)
        {
            send();
            Player.Push(MsgId.CcTestRtt, new CellTestRTTRep { Timestamp = Client.Seen.Count });
        }
        Client.Await(done);
    }
}
