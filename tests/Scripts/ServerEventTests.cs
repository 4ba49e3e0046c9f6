/*
 * Runs Lua snippets in a live client and checks what passes between scripts and C#. Events raised
 * in C# must reach script listeners whole, events and message bytes sent from scripts must arrive
 * typed, and tables must turn into messages. Each test has its own client, which the constructor
 * brings to the lobby and Dispose ends. Results come back through script globals that the tests
 * read with Scripts.Get.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Scripts;

/// <summary>What scripts hear of the servers, and what they can hand to them.</summary>
public sealed class ServerEventTests : IDisposable
{
    const int Settings = 3031;

    readonly ClientFixture _game = new();

    public ServerEventTests() => _game.EnterLobby();

    static ScriptHost Scripts => NylLuaMgr.Instance.luaEnv;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Listeners_get_typed_events_too_silence_nobody_and_end_with_their_view()
    {
        // The lobby loads this view ahead, and it is to be made anew.
        _game.RunUntil(() => NylUiMgr.Instance.GetViewTransform(Settings) != null);
        // Showing the preloaded view would not run OnInit again, and the override below would
        // register no listeners.
        NylUiMgr.Instance.RemoveFromStage(Settings);
        Scripts.Run("""
            heard = ''
            local view = require 'view/SettingsView'
            local init = view.OnInit
            function view:OnInit()
                -- Once: the lobby may load this view ahead again.
                view.OnInit = init
                init(self)
                self:Hear('ChangeMonsterAi', function() error('broken') end)
                self:Hear('ChangeMonsterAi', function(_, ...) heard = heard .. select('#', ...) .. tostring(select(3, ...)) .. ' ' end)
                self:Hear('MyMoneyChange', function(_, avatar, currency) heard = heard .. currency.Name .. avatar.GambleGold .. ' ' end)
            end
            function view:OnShow() self:Every(0.05, function() ticks = (ticks or 0) + 1 end) end
            """, "test");
        NylUiMgr.Instance.Show(Settings);
        // The global is nil until the timer first fires, hence the nullable type. A second tick
        // shows that it repeats.
        _game.RunUntil(() => Scripts.Get<int?>("ticks") > 1);

        // The null in the middle must keep its place, so the script counts 3 arguments. The third
        // is a long that a double would round.
        EntityDeal.Instance.Implementation(EntityEventType.ChangeMonsterAi, null, 1, null!, long.MaxValue);
        // Taking all but 7 leaves 7 gold. Once the lobby shows it, the push has been handled and
        // the script's note can be read.
        _game.OnServer((world, role) => world.Belongings.Take(role, world.Belongings.Money(ZqCurrencyType.GambleGold, role.Gold - 7)));
        _game.RunUntil(() => _game.TextOf(1031, "Gold/Amount") == "7");
        Assert.Equal($"3{long.MaxValue} GambleGold7 ", Scripts.Get<string>("heard"));
        Assert.Contains("broken", Assert.Single(_game.Errors));

        NylUiMgr.Instance.RemoveFromStage(Settings);
        // Read after the removal, so an equal count 30 frames later means the timer ended with its
        // view.
        int ticks = Scripts.Get<int>("ticks");
        _game.RunFrames(30);
        Assert.Equal(ticks, Scripts.Get<int>("ticks"));
        Assert.False(EntityDeal.Instance.IsHeard(EntityEventType.ChangeMonsterAi));
    }

    [Fact]
    public void Scripts_raise_events_with_a_list_and_hand_messages_to_their_handlers()
    {
        using var used = new Raised(EventTriggerType.UseItem);
        using var heard = new HeardEvents(EntityEventType.TitleFinished);
        Scripts.Set("body", new CC_TitleFinished { UidList = { 7, 8 } }.ToByteArray());
        Scripts.Run("""
            CS.NylEventTrigger.Diepatch(CS.EventTriggerType.UseItem, 5, 'x')
            CS.NylEventTrigger.Diepatch(CS.EventTriggerType.UseItem, { 5, 'x' })
            CS.NylEventTrigger.Diepatch(CS.EventTriggerType.UseItem.Value, { 5, 'x' })
            CS.Gate.Instance.PlayerAvatar:HandleTitleFinished(body)
            """, "test");
        // Loose arguments, a table, and the enum given by its Value must all arrive as the same
        // two arguments.
        Assert.Equal(3, used.Count);
        Assert.All(used, args => Assert.Equal([5L, "x"], args));
        Assert.Equal("TitleFinished [2]", heard.Take());
    }

    [Fact]
    public void Scripts_build_messages_from_tables_and_find_no_way_to_sockets_or_files()
    {
        Scripts.Set("take", (Action<Google.Protobuf.Collections.RepeatedField<long>, Map<string, int>>)((list, map) =>
            Scripts.Set("taken", $"{list.Sum()} {map["7"]} {map["b"]}")));
        Scripts.Run("""
            team = CS.PbTeamForPlayerInfo()
            team.TeamMates = { 5 }
            team.TeamMates = { 9007199254740993, 2 }
            place = CS.PbVector3(1, 2, 3)
            take({ 4, 5 }, { [7] = 1, b = 2 })
            """, "test");
        // The second assignment replaces the 5 instead of adding to it. The large number is 2^53 +
        // 1, which a double cannot hold.
        Assert.Equal([9007199254740993, 2], Scripts.Get<PbTeamForPlayerInfo>("team")!.TeamMates);
        Assert.Equal(new Vector3(1, 2, 3), Scripts.Get<Vector3>("place"));
        // The list sums to 4 + 5 = 9, and the numeric key 7 has become the string "7".
        Assert.Equal("9 1 2", Scripts.Get<string>("taken"));
        // One run for each name, so that each has to fail by itself.
        foreach (string name in (ReadOnlySpan<string>)["ClientNetCore", "ClientNetAdapter", "CircularData", "NylHttpDownLoad", "Util_Zip", "BundleFile", "RecordFile"])
            Assert.Throws<ScriptException>(() => Scripts.Run($"return CS.{name}", "test"));
    }
}
