using System.Globalization;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Amounts as the player reads them: exact however large, in groups of three, the same in every country.</summary>
public static class Money
{
    const string Format = "#,0.##";

    /// <summary>So much of the servers' gold, in the unit that players know.</summary>
    public static decimal Shown(long gold) => gold / (decimal)NylLuaUtils.GetCurrencyRatio();

    /// <summary>So much of the servers' gold.</summary>
    public static string Text(long gold) => Number(Shown(gold));

    /// <summary>Any number, as it is.</summary>
    public static string Number(decimal number) => Cut(number).ToString(Format, CultureInfo.InvariantCulture);

    /// <summary>The same. An amount that stands there already makes no garbage.</summary>
    public static void Write(Text? text, decimal number)
    {
        Span<char> digits = stackalloc char[48];
        if (text.Exists() && Cut(number).TryFormat(digits, out int length, Format, CultureInfo.InvariantCulture) && !digits[..length].SequenceEqual(text.Content))
            text.Content = new string(digits[..length]);
    }

    /// <summary>What goes beyond two decimals is left out.</summary>
    static decimal Cut(decimal number) => decimal.Round(number, 2, MidpointRounding.ToZero);
}
