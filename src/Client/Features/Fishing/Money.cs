using System.Globalization;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Amounts as the player reads them: exact however large, in groups of three, the same in every country.</summary>
public static class Money
{
    const string Format = "#,0.##";

    public static decimal Shown(long amount) => amount / (decimal)NylLuaUtils.GetCurrencyRatio();

    public static string Text(decimal shown) => Cut(shown).ToString(Format, CultureInfo.InvariantCulture);

    public static string Text(long amount) => Text(Shown(amount));

    /// <summary>An amount that stands there already makes no garbage.</summary>
    public static void Write(Text? text, decimal shown)
    {
        Span<char> digits = stackalloc char[48];
        if (text.Exists() && Cut(shown).TryFormat(digits, out int length, Format, CultureInfo.InvariantCulture) && !digits[..length].SequenceEqual(text.Content))
            text.Content = new string(digits[..length]);
    }

    /// <summary>What goes beyond two decimals is left out.</summary>
    static decimal Cut(decimal shown) => decimal.Round(shown, 2, MidpointRounding.ToZero);
}
