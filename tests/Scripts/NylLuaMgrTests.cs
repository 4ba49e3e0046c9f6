/*
 * Checks the client's script manager from C#: a test puts Lua text into a dictionary or hands it
 * to luaEnv, lets it run and compares globals, log lines or changed objects. The constructor
 * points the static log output and script reader at collections of the test, and Dispose ends the
 * manager and puts both back. These statics outlive a test, so a change left behind would reach
 * the next one. Three tests start the manager with OnInit, which loads the Game script; the others
 * run code on luaEnv without it.
 */
using System.Text;
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Scripts;

public sealed class NylLuaMgrTests : IDisposable
{
    readonly World _world = new();
    readonly NylLuaMgr _manager = NylLuaMgr.Instance;
    readonly Dictionary<string, string> _scripts = [];
    readonly List<string> _asked = [];
    readonly List<string> _log = [];
    /// <summary>
    /// Read by a field initialiser, so before the constructor body replaces it; taken later, it
    /// would hold the test's own logger and Dispose would restore nothing.
    /// </summary>
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly Func<string, byte[]?> _readScript = NylLuaMgr.ReadScript;

    public NylLuaMgrTests()
    {
        Log.Output = (_, line) => _log.Add(line);
        NylLuaMgr.ReadScript = name =>
        {
            _asked.Add(name);
            return _scripts.TryGetValue(name, out var text) ? Encoding.UTF8.GetBytes(text) : null;
        };
        NylEventTrigger.OnInit();
    }

    public void Dispose()
    {
        // The manager ends while the test's logger and reader are still in place, so what scripts
        // print on the way out stays in the list. After a test that has ended it already, this is
        // a second call.
        _manager.OnDestroy();
        NylLuaMgr.ReadScript = _readScript;
        _world.Dispose();
        Log.Output = _output;
    }

    [Fact]
    public void The_game_object_lives_from_start_to_end()
    {
        _scripts["Game"] = """
            Game = { New = function() return {
                OnInit = function(self, isDebug) print('init', isDebug) end,
                OnDestroy = function(self) print('end') end,
            } end }
            """;
        _manager.OnInit();
        Assert.InRange(_manager.GetMemroy, 1, 10_000);
        _manager.OnDestroy();
        Assert.Equal(["init\tfalse", "end"], _log);
        Assert.Equal(0, _manager.GetMemroy);
    }

    /// <summary>
    /// New is absent in one case and returns nothing in the other; both must give this one line and
    /// no exception.
    /// </summary>
    [Theory]
    [InlineData("Game = {}")]
    [InlineData("Game = { New = function() end }")]
    public void A_missing_game_object_is_logged_and_the_start_goes_on(string script)
    {
        _scripts["Game"] = script;
        _manager.OnInit();
        Assert.Equal(["Game.New path is illegal!!!"], _log);
    }

    [Fact]
    public void A_script_is_read_once_until_the_cache_is_emptied()
    {
        // Clearing package.loaded makes the second require look for A again, so only the manager's
        // own cache can keep the reader from being asked twice.
        _scripts["Game"] = "require 'A' package.loaded.A = nil require 'A' package.loaded.A = nil";
        _scripts["A"] = "version = 1";
        _manager.OnInit();
        Assert.Equal(["Game", "A"], _asked);

        _scripts["A"] = "version = 2";
        _manager.UnAsset();
        _manager.luaEnv.Run("package.loaded.A = nil require 'A'", "test");
        Assert.Equal(2, _manager.luaEnv.Get<int>("version"));
    }

    [Fact]
    public void Scripts_know_every_class_of_the_list()
    {
        Assert.Empty(_manager.luaEnv.Classes.Missing);
        var pane = new SceneObject("pane", null, rect: true);
        _manager.luaEnv.Set("pane", pane);
        _manager.luaEnv.Run("CS.NylLuaUtils.AddComponent(pane, CS.NylEmptyRaycast)", "test");
        Assert.NotNull(pane.GetComponent<TouchArea>());
    }

    [Fact]
    public void Scripts_hear_and_raise_the_game_s_events()
    {
        _manager.luaEnv.Run("""
            local type = CS.EventTriggerType.StartGame
            heard = ''
            local function listener(args) heard = heard .. #args .. tostring(args[0]) .. tostring(args[1]) end
            CS.NylEventTrigger.AddListener(type, listener)
            CS.NylEventTrigger.Diepatch(type, 5, nil)
            CS.NylEventTrigger.RemoveEvent(type, listener)
            CS.NylEventTrigger.Diepatch(type, 6, nil)
            """, "test");
        // The listener gets a C# array: its length 2 counts the null, and its indexes start at 0,
        // so 2, 5 and nil are joined. The raise with 6 comes after the removal and adds nothing.
        Assert.Equal("25nil", _manager.luaEnv.Get<string>("heard"));
    }

    [Fact]
    public void Scripts_read_messages_and_tables()
    {
        var chat = new PbChatContentInfo { Links = { new PbChatLinkInfo { LinkData = ByteString.CopyFrom(1, 0, 255) }, new PbChatLinkInfo() } };
        // 2 to the power of 53 plus 1 has no exact double, so a detour through floating point
        // would change the last digit.
        var team = new PbTeamForPlayerInfo { TeamMates = { 9007199254740993, 2 } };
        Config_FishGun.SetData(7, new Config_FishGun { UID = 7 });
        _manager.luaEnv.Run("""
            function read(chat, team)
                local text = ''
                for i, link in ipairs(chat.Links) do text = text .. i .. ':' .. #link.LinkData .. ' ' end
                for _, mate in pairs(team.TeamMates) do text = text .. mate .. ' ' end
                chat.Links[1].LinkData = 'ab'
                return text .. CS.Config_FishGun.GetData(7).UID
            end
            """, "test");
        // Repeated fields count from 0 for ipairs, and the second link, whose data was not set,
        // has length 0.
        Assert.Equal("0:3 1:0 9007199254740993 2 7", _manager.luaEnv.Get<Func<object, object, string>>("read")!(chat, team));
        Assert.Equal("ab", chat.Links[1].LinkData.ToStringUtf8());
        // The table is static, so row 7 would otherwise stay for later tests.
        Config_FishGun.CleanData();
    }

    /// <summary>
    /// Sizes and merging follow Protobuf: State 3 takes two bytes and CardSn 'a' three, hence 5,
    /// and 0 after Reset, which leaves the clone alone. MergeFrom copies just the fields that are
    /// set in the other record, so State becomes 4 and CardSn stays 'a'.
    /// </summary>
    [Theory]
    [InlineData("tostring(record)", """{ "state": 3, "cardSn": "a" }""")]
    [InlineData("CS.MailBox().MbType.Name .. tostring(CS.NoneReq())", "MbtInvalid{ }")]
    [InlineData("local box = CS.MailBox() box.MbType = CS.MailBoxType.MbtCell return box:ToString()", """{ "mbType": "MBT_Cell" }""")]
    [InlineData("CS.RedpacketConvertRecordItem.Descriptor.FullName", "oxnyl.common.RedpacketConvertRecordItem")]
    [InlineData("CS.RedpacketConvertRecordItem.Descriptor.Fields:InDeclarationOrder()[1].Name", "redpacket_consume")]
    [InlineData("tostring(pcall(function() return CS.Role.Descriptor.ClrType.Assembly end))", "false")]
    [InlineData("tostring(CS.RedpacketConvertRecordItem.Parser:ParseFrom('\\8\\5').State)", "5")]
    [InlineData("local copy = record:Clone() record:Reset() return copy:CalculateSize() .. ' ' .. record:CalculateSize()", "5 0")]
    [InlineData("local other = CS.RedpacketConvertRecordItem() other.State = 4 record:MergeFrom(other) return record.State .. record.CardSn", "4a")]
    public void Scripts_print_copy_and_describe_records(string code, string result)
    {
        _manager.luaEnv.Set("record", new RedpacketConvertRecordItem { State = 3, CardSn = "a" });
        // A case that starts with local brings its own return; any other is a bare expression and
        // gets one.
        _manager.luaEnv.Run($"result = (function() {(code.StartsWith("local") ? "" : "return")} {code} end)()", "test");
        Assert.Equal(result, _manager.luaEnv.Get<string>("result"));
    }

    [Fact]
    public void Scripts_place_and_change_objects()
    {
        var effect = new SceneObject("effect", rect: true) { Tag = "EffectL0" }.AddComponent<Text>();
        effect.Object.AddComponent<NylEffectPoolController>();
        _manager.luaEnv.Set("effect", effect);
        _manager.luaEnv.Run("""
            local view = CS.SceneObject('view', nil, true)
            transform = view.Transform
            transform:SetPos(0/0, 2, 3)
            transform:AddPos(1, 1, 1)
            transform:SetSize(40, 20)
            transform:SetScale(2, 2, 2)
            transform:AddRotation(0, 90, 0)
            local text = CS.SceneObject('text', transform, true):AddComponent(CS.Text)
            text.SortingOrder = 3
            transform:ChangeObjAddLayer(4)
            order = text.SortingOrder
            counter = text
            tween = text:DoFloatNumber(0, 2.35, 1)
            text.Shadow = CS.Vector2(1, -1)
            text:OnEnabledShadow(false)
            shadow = text.ShowsShadow
            effect:ChangeEffectAddLayer(2)
            transform:OnForceRebuildLayout()
            text:DestroyObj()
            isNull = text:IsNull()
            """, "test");
        var transform = _manager.luaEnv.Get<RectTransform>("transform")!;
        // The NaN for x is skipped and leaves 0, so (0, 2, 3) plus (1, 1, 1) gives (1, 3, 4).
        Assert.Equal(new System.Numerics.Vector3(1, 3, 4), transform.LocalPosition);
        Assert.Equal(new System.Numerics.Vector2(40, 20), transform.Size);
        Assert.Equal(90, transform.LocalAngles.Y, 0.01f);
        // 3 from the script plus the 4 layers added.
        Assert.Equal(7, _manager.luaEnv.Get<int>("order"));
        Assert.Equal(2, effect.SortingOrder);
        Assert.False(_manager.luaEnv.Get<bool>("shadow"));
        // DestroyObj does not take effect at once: the object still counts as alive here and is
        // gone after the next frame.
        Assert.False(_manager.luaEnv.Get<bool>("isNull"));
        _world.RunFrame(0.25f);
        // SetPos on the destroyed text must pass without an error, or the chunk would stop before
        // isNull is set.
        _manager.luaEnv.Run("counter:SetPos(1, 2, 3) isNull = counter:IsNull() passed = Time.Delta", "test");
        Assert.True(_manager.luaEnv.Get<bool>("isNull"));
        Assert.Equal(0.25f, _manager.luaEnv.Get<float>("passed"));
    }

    [Fact]
    public void Scripts_see_what_the_player_points_at()
    {
        ((ManualInputDevice)_world.Input).Point(new System.Numerics.Vector2(30, 40), isDown: true);
        _world.RunFrame(0.1f);
        _manager.luaEnv.Run("seen = Pointer.Position.Y .. tostring(Pointer.Input.IsPointerDown)", "test");
        Assert.Equal("40.0true", _manager.luaEnv.Get<string>("seen"));
    }

    [Theory]
    [InlineData(0.5f, "1.17")]
    [InlineData(1f, "2.35")]
    public void A_number_counts_with_two_decimals_to_its_exact_end(float seconds, string shown)
    {
        var text = new SceneObject("text", rect: true).AddComponent<Text>();
        // A steady pace makes the middle predictable: 2.35 * 0.5 is 1.175, and as 2.35f lies
        // slightly below 2.35 it rounds to 1.17.
        text.DoFloatNumber(0, 2.35f, 1)!.Ease(Ease.Linear);
        _world.RunFrame(seconds);
        Assert.Equal(shown, text.Content);
    }
}
