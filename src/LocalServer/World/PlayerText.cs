using System.Globalization;
using System.Text;

namespace Oxnyl.Server;

/// <summary>What players write for others to read.</summary>
public static class PlayerText
{
    /// <summary>The most letters of a chat line or a notice.</summary>
    public const int Line = 120;

    /// <summary>The most letters of the name of a guild or a group.</summary>
    public const int Name = 16;

    /// <summary>One line of so many letters at most, without those that steer the writing instead of being read.</summary>
    public static string Clean(string? text, int most = Line)
    {
        var kept = new StringBuilder();
        foreach (var letter in (text ?? "").EnumerateRunes())
        {
            bool isGap = Rune.IsWhiteSpace(letter);
            if (isGap ? kept.Length == 0 || kept[^1] == ' ' : Rune.GetUnicodeCategory(letter) is UnicodeCategory.Control or UnicodeCategory.Format)
                continue;
            if (most-- == 0)
                break;
            kept.Append(isGap ? new Rune(' ') : letter);
        }
        return kept.ToString().TrimEnd();
    }
}
