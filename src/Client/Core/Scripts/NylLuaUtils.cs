using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// What scripts call directly: texts and numbers in the game's own ways, timers, assets, the pools, and one-line ways to the device, the updates and
/// the scenes. Each does nothing when its object is missing or destroyed.
/// </summary>
public static partial class NylLuaUtils
{
    /// <summary>The constant by which amounts are multiplied before they are shown.</summary>
    const int CurrencyConstant = 236034;

    static readonly HashSet<int> ErrorTips = [];
    static readonly string[] ChineseArr = ["零", "一", "二", "三", "四", "五", "六", "七", "八", "九"];
    static readonly string[] ChineseValue = ["", "十", "百", "千", "万", "十", "百", "千", "亿"];

    /// <summary>The timer of the running count-up text.</summary>
    static int TitleTiming = -1;

    static NylGameCore Core => NylGameCore.Instance!;

    /// <summary>The scripts' own lines are not kept.</summary>
    public static void Log(object? text) { }

    [ForOthers]
    public static void LogWarning(object? text) { }

    [ForOthers]
    public static void LogError(object? text) { }

    public static void Error(object? text) { }

    [ForOthers]
    public static void SetError(int code) => ErrorTips.Add(code);

    [ForOthers]
    public static bool IsError(int code) => ErrorTips.Contains(code);

    /// <summary>A text of the game in the player's language; the key itself when there is none.</summary>
    public static string GetDicValue(string key) => NylConfigProvider.Dict.Get(key);

    /// <summary>Gold, from ten thousand on in units of that.</summary>
    [ForOthers]
    public static string GetIntToWan(int amount)
    {
        float units = amount * 0.0001f;
        return units >= 1 ? $"{MathF.Round(units, MidpointRounding.AwayFromZero)}万金币" : $"{amount}金币";
    }

    [ForOthers]
    public static string GetIntToLevel(long value) => value < 1 ? "0" : value.ToString("N0", CultureInfo.InvariantCulture);

    /// <summary>The number in Chinese numerals: 25 is 二十五.</summary>
    [ForOthers]
    public static string GetCountRefundInfoInChinese(int value)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(value);
        string digits = value.ToString(CultureInfo.InvariantCulture);
        var text = new StringBuilder();
        bool skipped = false, inUnit = false;
        for (int i = 0; i < digits.Length; i++)
        {
            int digit = digits[i] - '0', place = digits.Length - 1 - i;
            if (digit == 0)
                skipped = text.Length > 0;
            else
            {
                text.Append(skipped ? ChineseArr[0] : "").Append(ChineseArr[digit]).Append(ChineseValue[place % 4]);
                (skipped, inUnit) = (false, true);
            }
            if (place % 4 != 0 || !inUnit)
                continue;
            text.Append(ChineseValue[place]);
            inUnit = false;
        }
        if (text.Length == 0)
            return ChineseArr[0];
        return text.ToString() is var written && written.StartsWith("一十") ? written[1..] : written;
    }

    /// <summary>Replaces \uXXXX by the letter that it stands for.</summary>
    [ForOthers]
    public static string DeCode(string text) =>
        EscapedLetter().Replace(text, match => ((char)int.Parse(match.Groups[1].ValueSpan, NumberStyles.HexNumber, CultureInfo.InvariantCulture)).ToString());

    /// <summary>Shows a name, shortened to fit into a width.</summary>
    [ForOthers]
    public static void OnSubstringName(Text? text, string name, float width)
    {
        if (!text.Exists())
            return;
        int length = name.Length;
        text.Content = name;
        while (length > 0 && text.PreferredWidth > width)
        {
            length -= length > 1 && char.IsSurrogatePair(name, length - 2) ? 2 : 1;
            text.Content = name[..length];
        }
        if (length < name.Length)
            text.Content = name[..length] + "...";
    }

    [ForOthers]
    public static string ValueToMd5(string value) => ZqTools.SHA5Value(value);

    [ForOthers]
    public static void OnCountdownTimeTitle(Text? text, int seconds, Action? callback) => AddCountdownTimeTitle(text, seconds, "", callback);

    /// <summary>Counts seconds down in a text. The callback comes in place of the 0.</summary>
    public static void AddCountdownTimeTitle(Text? text, int seconds, string tail, Action? callback)
    {
        if (!text.Exists())
            return;
        text.Content = seconds + tail;
        Core.TimerMgr.AddIntsTimer(() =>
        {
            if (!text.Exists())
                return false;
            if (--seconds < 1)
            {
                callback?.Invoke();
                return false;
            }
            text.Content = seconds + tail;
            return true;
        }, 1000, 1000, 0);
    }

    /// <summary>Counts from one number to another in a text, in about a second. Only one text counts at a time.</summary>
    /// <param name="duration">Seconds after which the end is shown in any case; 0 for no limit.</param>
    [ForOthers]
    public static void TitleChangeNum(Text? text, int start, int end, int duration)
    {
        Core.TimerMgr.RemoveTimer(TitleTiming);
        if (!text.Exists())
            return;
        float value = start, step = (end - start) * World.Current.Time.Delta;
        if (start < 1 || step == 0)
        {
            text.Content = Written(end);
            return;
        }
        double limit = duration > 0 ? World.Current.Time.Now + duration : double.PositiveInfinity;
        TitleTiming = Core.TimerMgr.AddTimer(() =>
        {
            if (!text.Exists())
                return false;
            value += step;
            int shown = (int)MathF.Abs(MathF.Ceiling(value));
            bool isOver = (step < 0 ? shown <= end : shown >= end) || World.Current.Time.Now >= limit;
            text.Content = Written(isOver ? end : shown);
            return !isOver;
        }, 0, 0, 0);
    }

    [ForOthers]
    public static int GetMaxMultiple() => Core.PlayerMultiple;

    public static void OnSettingNormelConsume(int consume)
    {
        Core.NormelConsume = consume;
        NylSingle.GetSingle<NylNetEventCall>();
    }

    /// <summary>What amounts are divided by before they are shown.</summary>
    public static float GetCurrencyRatio() => Config_Constant.GetData(CurrencyConstant) is { Value: not 0 } row ? 1 / row.Value : 1;

    public static float GetGameTime() => (float)World.Current.Time.Real;

    /// <summary>The server's clock, from the last time that it was told.</summary>
    public static long GetServerTimeStamp() => Core.ServiceGameTimeStamp + (long)Math.Floor(GetGameTime() - Core.StartGameTimeStartup);

    /// <summary>Fills a table with what a shop sells.</summary>
    [ForOthers]
    public static void OnRechargeData(ScriptTable table, NylShoppingType type)
    {
        int count = 0;
        foreach (var (_, row) in Config_Recharge.Datas)
        {
            if (row.ShopType == type && row.isShopping)
                table.Set(++count, row);
        }
    }

    [GeneratedRegex(@"\\u(\w{4})")]
    private static partial Regex EscapedLetter();

    static string Written(int number) => number.ToString(CultureInfo.InvariantCulture);
}
