/*
 * Holds a colour as four floats, with blending, hex parsing and packing into bytes. Parts are not
 * limited when set or calculated; only ToBytes clamps them.
 */
using System.Globalization;

namespace Oxnyl.Engine;

/// <summary>A colour with parts from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    /// <summary>
    /// White rather than black, so that a Lerp from here to White changes only the alpha.
    /// </summary>
    public static readonly Color Clear = new(1, 1, 1, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color Lerp(Color a, Color b, float t) =>
        new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Four bytes, red lowest: the order that textures and vertices have in memory.</summary>
    public uint ToBytes()
    {
        return Part(R) | Part(G) << 8 | Part(B) << 16 | Part(A) << 24;

        // Adding a half rounds to the nearest byte: 0.5 becomes 128.
        static uint Part(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
    }

    /// <summary>Reads "#rgb", "#rrggbb" and "#rrggbbaa".</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        if (text.Length is not (4 or 7 or 9) || text[0] != '#' || !uint.TryParse(text[1..], NumberStyles.HexNumber, null, out uint value))
            return false;
        // Doubles each digit: 0x1a3 becomes 0x11aa33.
        if (text.Length == 4)
            value = (value & 0xf00) * 0x1100 | (value & 0xf0) * 0x110 | (value & 0xf) * 0x11;
        // Adds full alpha as the lowest byte, so that all three forms are split alike below.
        if (text.Length < 9)
            value = value << 8 | 0xff;
        color = new Color((value >> 24) / 255f, (value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f);
        return true;
    }
}
