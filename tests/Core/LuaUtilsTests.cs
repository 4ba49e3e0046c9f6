/*
 * Checks the helpers that scripts call: number and text formatting, timers, counting labels and
 * messages to the player. The formatting tests call NylLuaUtils directly. The others start a whole
 * game, run it to the login and execute Lua in the game's own environment, then advance frames
 * until the effect can be seen.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Core;

public sealed class LuaUtilsTests
{
    [Theory]
    [InlineData(0, "零")]
    [InlineData(10, "十")]
    [InlineData(15, "十五")]
    [InlineData(20, "二十")]
    [InlineData(25, "二十五")]
    [InlineData(110, "一百一十")]
    [InlineData(10_003, "一万零三")]
    [InlineData(100_000, "十万")]
    [InlineData(2_000_050_000, "二十亿零五万")]
    public void Numbers_are_written_in_chinese(int value, string text) => Assert.Equal(text, NylLuaUtils.GetCountRefundInfoInChinese(value));

    /// <summary>
    /// 25,000 is 2.5 units of ten thousand and must become 3, so halves round up here; rounding to
    /// the even number would give 2.
    /// </summary>
    [Theory]
    [InlineData(9999, "9999金币")]
    [InlineData(10_000, "1万金币")]
    [InlineData(25_000, "3万金币")]
    public void Gold_is_told_in_ten_thousands(int amount, string text) => Assert.Equal(text, NylLuaUtils.GetIntToWan(amount));

    [Theory]
    [InlineData(-5, "0")]
    [InlineData(999, "999")]
    [InlineData(1_234_567, "1,234,567")]
    public void Digits_are_grouped(long value, string text) => Assert.Equal(text, NylLuaUtils.GetIntToLevel(value));

    [Fact]
    public void Escaped_letters_are_read() => Assert.Equal("鱼 A\\n", NylLuaUtils.DeCode("\\u9c7c \\u0041\\n"));

    [Fact]
    public void Scripts_reach_the_calls_and_the_texts_count()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        var text = new SceneObject("text", rect: true).AddComponent<Text>();
        var scripts = NylLuaMgr.Instance.luaEnv;
        scripts.Set("text", text);
        // The variables done, once and sold are left global so that the test can read them by
        // name. The first timer brings done to 1, and the loop adds 2 and 3 before its function
        // returns false and ends it. The countdown sets 10 when it runs out, which sets its end
        // apart from the other two.
        scripts.Run(
            """
            done = 0
            local calls = CS.NylLuaUtils
            once = calls.AddTimer(function() done = done + 1 end, 0, 0, 0)
            calls.AddLoopTimer(function() done = done + 1; return done < 3 end, 0, 0, 0)
            calls.AddCountdownTimeTitle(text, 2, "s", function() done = 10 end)
            sold = {}
            calls.OnRechargeData(sold, CS.NylShoppingType.GemShop)
            """, "test");
        Assert.Equal(-1, scripts.Get<int>("once"));
        Assert.Equal(NylShoppingType.GemShop, scripts.Get<ScriptTable>("sold")!.Get<Config_Recharge>(1)!.ShopType);
        Assert.Equal("2s", text.Content);
        game.RunUntil(() => text.Content == "1s");
        Assert.Equal(3, scripts.Get<int>("done"));
        game.RunUntil(() => scripts.Get<int>("done") == 10);

        // The label moves towards its goal over several frames: after one frame it has left 10 but
        // is still far from 200.
        NylLuaUtils.TitleChangeNum(text, 10, 200, 0);
        game.RunFrame();
        Assert.InRange(int.Parse(text.Content), 11, 30);
        game.RunUntil(() => text.Content == "200");
        // Only the last count goes on.
        NylLuaUtils.TitleChangeNum(text, 200, 20_000_000, 0);
        NylLuaUtils.TitleChangeNum(text, 200, 100, 0);
        game.RunUntil(() => text.Content == "100");
    }

    [Fact]
    public void Scripts_tell_the_player_errors_and_hints_as_the_network_does()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        // The three expected texts differ, so a message still showing from the call before cannot
        // satisfy the wait.
        foreach (var (call, text) in new[]
        {
            ("ErrorCode(102)", "This place is not open yet."),
            ("ShowHintByKey('home_prosperity_grow', { 1000, 5 })", "Prosperity rose to 1,000. Your home is worth 5."),
            ("OnReceiveCommonTip(nil, { 'Hello' })", "Hello"),
        })
        {
            NylLuaMgr.Instance.luaEnv.Run($"CS.NylGameCore.Instance.NetMgr:{call}", "test");
            game.RunUntil(() => game.TextOf(Tip, "Panel/Message") == text);
        }
    }
}
