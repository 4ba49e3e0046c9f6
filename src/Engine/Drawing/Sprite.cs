using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A part of a picture as it is shown: its size in canvas units, and the borders that keep their width when it is stretched.</summary>
public sealed class Sprite : Asset
{
    public Sprite(string name, Texture texture, float pixelsPerUnit = 1, Vector4 border = default)
        : base(name)
    {
        Texture = texture;
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
    }

    public Texture Texture { get; }

    public float PixelsPerUnit { get; }

    /// <summary>Left, bottom, right, top, in canvas units; all 0 when the whole is stretched.</summary>
    public Vector4 Border { get; }

    public Vector2 Size => new Vector2(Texture.Width, Texture.Height) / PixelsPerUnit;
}
