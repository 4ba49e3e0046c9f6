/*
 * Runs the table for long, or against a disturbed server, and checks that the client comes back to
 * the server's state. The trouble takes several forms: many visits in a row, transfers begun by
 * the server, a stalled line, movement that arrives after a fish's deletion, and messages filled
 * at random. Frames run inside an OnServer callback find the server occupied, while the fixture's
 * own Run moves both clocks together. AssertNoFishHangs is the check that several tests share: it
 * lets the server's clock stand and the client catch up until both know the same fish.
 */
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.GameWorld;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Fishing.TableFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>The real table, with its view and the server's own fish and players, in long play and in trouble.</summary>
public sealed class TableEnduranceTests
{
    static NylSceneMgr Scenes => NylGameCore.Instance!.SceneMgr;

    [Fact]
    public void Long_play_and_many_visits_leave_nothing_behind()
    {
        using var table = new TableFixture(Canyon, isLively: true);
        table.OnServer((world, seat) => world.Belongings.Give(seat.Role, new Goods(1001, 10_000_000)));
        // These visits fill what is kept for reuse before the first count. 90 is even and leads to
        // the Reef, 3 is odd and leads back to the Canyon, so both rooms have been seen.
        Visit(90);
        Visit(90);
        Visit(3);
        var before = InLobby();
        table.Enter(Canyon);

        Visit(120);
        for (int i = 0; i < 5; i++)
            Visit(i);
        before.AssertSame(InLobby());

        // Warnings and rising amounts run out first.
        Stock InLobby()
        {
            table.Leave();
            for (int second = 0; second < 30; second++)
                table.Game.World.RunFrame(1);
            // What the server still tells sets timers for the next frame. It is held up until they are through.
            table.Game.OnServer((_, _) => table.Game.RunFrames(60));
            return Stock.Take();
        }

        void Visit(int seconds)
        {
            NylLuaUtils.OnAutoAttack(true);
            for (int frame = 0; frame < seconds * 5; frame++)
            {
                table.Game.Server.World.Hurry(TimeSpan.FromSeconds(0.2));
                Thread.Sleep(1);
                table.Game.World.RunFrame(0.2f);
            }
            // Gold can be compared once fire has stopped and Settle has seen the last bullet and
            // answer. Short visits go without this and leave in mid fire.
            if (seconds > 60)
            {
                NylLuaUtils.OnAutoAttack(false);
                table.Settle();
                Assert.Equal(Money.Text(table.OnServer((_, seat) => seat.Role.Gold)), GoldText);
                AssertNoFishHangs(table);
            }
            table.Leave();
            table.Enter(seconds % 2 == 0 ? Reef : Canyon);
        }
    }

    /// <summary>So it is for the member of a team.</summary>
    [Fact]
    public void Who_is_sent_to_a_table_by_a_slow_server_or_on_his_way_elsewhere_gets_his_gun()
    {
        using var table = new TableFixture(isLively: true);
        // Frames between the client's change of scene and the next transfer. The odd ones, 3 and
        // 9, also keep the server busy for 60 frames, since frames % 2 * 60 is 0 for the rest.
        foreach (int frames in (int[])[0, 3, 9, 14, 22])
        {
            var left = Scenes.currentScene;
            Send(2001);
            table.RunUntil(() => Scenes.currentScene != left);
            table.Run(frames / 60f);
            Send(3001);
            table.RunUntil(() => Scenes.currentScene?.Scene == 3001);
            // The server is busy, and answers nothing.
            table.Game.OnServer((_, _) => table.Game.RunFrames(frames % 2 * 60));
            table.RunUntil(() => Stage.IsIn(3001) && Table?.FishingGunAgent.Any(gun => gun is { Oneself: true, FishingGun: > 0 }) == true);
            AssertNoFishHangs(table);
        }

        void Send(int scene) => table.Game.OnServer((world, role) => world.Rooms.Travel(role.Player!, scene));
    }

    [Fact]
    public void Two_seconds_after_a_stall_the_fish_are_where_the_server_has_them()
    {
        using var table = new TableFixture(isLively: true, hasLine: true);
        table.Run(10);
        table.Line!.IsStalled = true;
        table.Run(12);
        // Measured before the line is released, to show that the stall really parted the two;
        // otherwise a small distance afterwards would mean nothing.
        double stalled = Miss();
        table.Line.IsStalled = false;
        table.Game.AwaitAnswers();
        table.Run(2);
        double settled = Miss();
        Assert.True(stalled > 5 && settled < 1.5, $"The fish were {stalled} away, and then {settled}");

        // Without the one in twenty that is on its way in or out.
        double Miss()
        {
            var fish = table.OnServer((_, seat) => seat.Table.Pond.Fish.Where(fish => Pond.Shows(fish.Place)).Select(fish => (fish.Guid, fish.Place)).ToList());
            var misses = fish.Where(fish => Stage.Unit(fish.Guid) != null)
                .Select(fish => System.Numerics.Vector2.Distance(fish.Place, Stage.Ground(Stage.Unit(fish.Guid)!))).Order().ToList();
            // Takes the distance at 95 per cent of the ascending list: with 40 fish it is index
            // 38, and the one farther off is ignored. An empty list would throw.
            return misses[misses.Count * 19 / 20];
        }
    }

    [Fact]
    public void A_fish_on_the_way_to_its_end_is_not_set_going_again()
    {
        using var table = new TableFixture();
        var fish = table.AddFish(Clownfish, 0, 0);
        var replay = fish.GetCustomComponent<NylNetShadowMgr>()!;
        replay.SetNetShadowPosition(fish.NetPosition + new System.Numerics.Vector3(2, 0, 0), 90);
        replay.OnNetDelete();
        // The fish still has a way to go, so its deletion is put off and it must remain listed for
        // now.
        Assert.Contains(fish, NylFactoryMgr.AllUnits);

        replay.OnNetMoveAction(System.Numerics.Vector3.UnitX, 0);
        table.Run(4);

        Assert.DoesNotContain(fish, NylFactoryMgr.AllUnits);
    }

    [Fact]
    public void Nonsense_from_the_server_breaks_nothing()
    {
        using var table = new TableFixture(Canyon, isLively: true);
        var chance = new Random(2);
        (MsgId Id, IMessage Kind)[] calls =
        [
            (MsgId.CcCharacterRun, new CharacterRunResp()), (MsgId.CcCharacterCastSkill, new CastSkillResp()), (MsgId.CcGambleDataSync, new CC_GambleDataSync()),
            (MsgId.CcMonsterDeadAffectSync, new CC_MonsterDeadAffectSync()), (MsgId.CcDropItemSync, new CC_DropItemSync()),
            (MsgId.CcAddBuffSync, new CC_AddBuffSync()), (MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync()), (MsgId.CcMakeDamage, new MakeDamageResp()),
            (MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleResp()), (MsgId.CcPlayerChangeGun, new CC_PlayerChangeGunResp()),
            (MsgId.CcQueryGoldPoolInfo, new CC_QueryGoldPoolInfoResp()), (MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync()),
        ];
        (MsgId Id, IMessage Kind)[] pushes =
        [
            (MsgId.CcPshOnNpcEnterWorld, new NpcEnter()), (MsgId.CcMonsterDeadSync, new MonsterDeadSync()), (MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave()),
            (MsgId.CcWillCreateMonsterNotify, new CC_WillCreateMonsterNotify()), (MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync()),
            (MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter()),
        ];
        int[] numbers = [0, 0, 1, 2, 3, -1, int.MaxValue, int.MinValue, 1001, 2001, 3001, 1026, 2026, 2010, Clownfish, Leviathan, 397027, 201001];
        float[] lengths = [0, 1, -3, 5, 12, 14, 1e30f, float.NaN, float.PositiveInfinity];
        long[] guids = [];
        var named = new HashSet<long>();
        NylLuaUtils.OnAutoAttack(true);
        table.Run(4);
        for (int i = 0; i < 600; i++)
        {
            table.OnServer((_, seat) =>
            {
                var room = seat.Table.Room;
                // Drawn up anew each round, so that messages name living fish and seated guests
                // besides made-up ids. The set named keeps them for the clearing up after the
                // loop.
                guids = [0, -1, 77_777, long.MaxValue, .. room.Monsters.Keys.Take(6), .. room.Guests.Select(guest => guest.Guid)];
                named.UnionWith(guids);
                // Every third round, 200 of the 600, sends to the whole room, the others to one
                // id. One call in four is aimed at the player himself, except for the attribute
                // message, which goes to a drawn id. The is var patterns match whatever is drawn
                // and just give it a name.
                if (i % 3 == 0 && Any(pushes) is var push)
                    room.Push(push.Id, Made(push.Kind.Descriptor));
                else if (Any(calls) is var call)
                    room.PushTo(chance.Next(4) == 0 && call.Id != MsgId.CcCharacterAttrSync ? seat.Role.Guid : Any(guids), call.Id, Made(call.Kind.Descriptor));
            });
            table.RunFrame();
        }
        table.OnServer((world, seat) =>
        {
            // The client may have lost their guns, and would wait for the end of their last catches while the server's clock stands.
            world.Feature<TableGuests>().AreWelcome = false;
            seat.Table.Room.Guests.ToList().ForEach(world.Feature<FishingRooms>().Stand);
            foreach (long guid in named)
            {
                if (seat.Table.Pond.Fish.FirstOrDefault(fish => fish.Guid == guid) is { } fish)
                    seat.Table.Pond.Remove(fish);
                // Each id is reported dead even if the pond has no such fish, as a random NpcEnter
                // may have made the client show one that the server never had.
                seat.Table.Room.Push(MsgId.CcMonsterDeadSync, new MonsterDeadSync { Guid = guid, Postion = new(0, 0, 12) });
            }
        });
        NylLuaUtils.OnAutoAttack(false);
        table.Settle();
        table.Game.Lines.RemoveAll(line => line.EndsWith("的Npc无法找到对应的资源."));
        AssertNoFishHangs(table);
        // NaN and infinity are among the lengths sent, and one such value in the direction would
        // spread to whatever is reckoned from it.
        Assert.True(float.IsFinite(Gun.Direction.X));
        table.Leave();
        table.Run(2);
        Assert.Empty(Shown());

        T Any<T>(T[] all) => all[chance.Next(all.Length)];

        IMessage Made(MessageDescriptor kind)
        {
            var message = kind.Parser.ParseFrom([]);
            // The field ret keeps its default of 0, so that the message does not pass for a
            // refusal. Of the other fields about one in eight is left unset, so gaps are tried
            // too.
            foreach (var field in kind.Fields.InDeclarationOrder().Where(field => !field.IsMap && field.Name != "ret" && chance.Next(8) > 0))
            {
                // A repeated field gets none, one or two values, a plain one a single value. Value
                // returns null for types such as strings, which ends the loop and leaves the
                // default.
                for (int count = field.IsRepeated ? chance.Next(3) : 1; count > 0 && Value(field) is { } value; count--)
                {
                    if (field.IsRepeated)
                        ((System.Collections.IList)field.Accessor.GetValue(message)).Add(value);
                    else
                        field.Accessor.SetValue(message, value);
                }
            }
            return message;
        }

        object? Value(FieldDescriptor field) => field.FieldType switch
        {
            FieldType.Int32 => field.Name == "trigger_id" ? 0 : Any(numbers),
            FieldType.Int64 => Any(guids),
            FieldType.Float => Any(lengths),
            FieldType.Bool => chance.Next(4) > 0,
            FieldType.Message => Made(field.MessageType),
            _ => null,
        };
    }

    /// <summary>The server's clock stands meanwhile, so that the client can finish what it shows.</summary>
    static void AssertNoFishHangs(TableFixture table)
    {
        // Six seconds let the server get on with what is due. After that just the client's frames
        // run, through Game and not through the fixture, whose RunFrame would move the server's
        // clock as well.
        table.Game.Server.World.Hurry(TimeSpan.FromSeconds(6));
        long[] fish = table.OnServer((_, seat) => seat.Table.Room.Monsters.Keys.Order().ToArray());
        for (int i = 0; i < 1200 && !Swimming().SequenceEqual(fish); i++)
            table.Game.RunFrame();
        Assert.Equal(fish, Swimming());
        table.Game.RunUntil(() => Table!.FishAgentMap.Count == fish.Length);

        static IEnumerable<long> Swimming() => NylFactoryMgr.AllUnits.Where(unit => !unit.IsPlayer).Select(unit => unit.NetId).Order();
    }
}
