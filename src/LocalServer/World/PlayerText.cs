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

    /// <summary>Marks and letters that show nothing, beside those that are known by their category: selectors of variants, fillers, joiners.</summary>
    static readonly (int First, int Last)[] _invisible =
    [
        (0x34f, 0x34f), (0x115f, 0x1160), (0x17b4, 0x17b5), (0x180b, 0x180f), (0x2800, 0x2800), (0x3164, 0x3164), (0xfe00, 0xfe0f), (0xffa0, 0xffa0),
        (0xfffc, 0xfffc), (0xe0100, 0xe01ef),
    ];

    /// <summary>One line of so many letters at most, without those that cannot be seen: they would let one name pass for another.</summary>
    public static string Clean(string? text, int most = Line)
    {
        var kept = new StringBuilder();
        foreach (var letter in (text ?? "").EnumerateRunes())
        {
            bool isGap = Rune.IsWhiteSpace(letter);
            if (isGap ? kept.Length == 0 || kept[^1] == ' ' : IsInvisible(letter))
                continue;
            if (most-- == 0)
                break;
            kept.Append(isGap ? new Rune(' ') : letter);
        }
        return kept.ToString().TrimEnd();
    }

    static bool IsInvisible(Rune letter) => Rune.GetUnicodeCategory(letter) is UnicodeCategory.Control or UnicodeCategory.Format
        || Array.Exists(_invisible, range => letter.Value >= range.First && letter.Value <= range.Last);
}
