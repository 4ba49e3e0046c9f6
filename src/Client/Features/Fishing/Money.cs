using System.Globalization;

namespace Oxnyl.Client;

/// <summary>Amounts as the player reads them: exact however large, in groups of three, the same in every country.</summary>
public static class Money
{
    public static decimal Shown(long amount) => amount / (decimal)NylLuaUtils.GetCurrencyRatio();

    /// <summary>What goes beyond two decimals is left out.</summary>
    public static string Text(decimal shown) => decimal.Round(shown, 2, MidpointRounding.ToZero).ToString("#,0.##", CultureInfo.InvariantCulture);

    public static string Text(long amount) => Text(Shown(amount));
}
