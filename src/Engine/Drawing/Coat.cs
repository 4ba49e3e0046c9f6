namespace Oxnyl.Engine;

/// <summary>
/// The skin of a creature as its recipe describes it: colours from back to belly, and markings on them. It is painted once into a picture that
/// is laid around the body from nose to tail; both flanks share it. Below lie the rays of the fins, a white spot for all that is plain, and fins
/// with a painted line around them.
/// </summary>
sealed class Coat
{
    public const int Width = 256, Height = 248, BodyRows = 128;
    const int FinTop = 136, FinRows = 56, LinedTop = FinTop + FinRows;

    /// <summary>There is room for this many colours of lines.</summary>
    const int MostLines = 4, LinedColumns = 59;

    /// <summary>The first row of the line at a fin's rim.</summary>
    const int LineTop = 20;

    readonly List<Marking> _markings = [];
    readonly List<Color> _lines = [];
    Color _back = new(0.5f, 0.5f, 0.6f), _side = new(0.7f, 0.7f, 0.8f), _belly = Color.White;
    float _scales;
    Color _scaleColor;

    delegate void Marking(float along, float down, ref Color color);

    /// <summary>Where plain pieces take their white from.</summary>
    public static System.Numerics.Vector2 Plain => new((Width - 2.5f) / Width, (LinedTop - 3.5f) / Height);

    /// <summary>The place in the picture of a point of the body: from nose to tail, from back to belly.</summary>
    public static System.Numerics.Vector2 OnBody(float along, float down) =>
        new((0.5f + along * (Width - 1)) / Width, (0.5f + down * (BodyRows - 1)) / Height);

    /// <summary>The place of a point of a fin: across its rays, from root to edge.</summary>
    public static System.Numerics.Vector2 OnFin(float across, float out_) =>
        new(0.01f + across * 0.9f, (FinTop + 2 + out_ * (FinRows - 4)) / Height);

    /// <summary>
    /// The same for a fin with a line, which <see cref="AddLine"/> has named. <paramref name="outwards"/> is 0 within the fin and 1 where the line begins.
    /// </summary>
    public static System.Numerics.Vector2 OnLinedFin(int line, float across, float outwards)
    {
        const float Root = 2, LastRow = FinRows - 1.5f;
        float row = MathF.Min(LastRow, Root + (LineTop - Root) * outwards);
        return new((line * LinedColumns + 2 + across * (LinedColumns - 4)) / Width, (LinedTop + row) / Height);
    }

    /// <summary>Has a line painted along the edges of fins of this colour.</summary>
    public int AddLine(Color line, Color fin)
    {
        var color = new Color(Darken(fin.R, line.R), Darken(fin.G, line.G), Darken(fin.B, line.B));
        if (!_lines.Contains(color) && _lines.Count < MostLines)
            _lines.Add(color);
        return Math.Max(0, _lines.IndexOf(color));

        // The fin's colour is laid over the picture.
        static float Darken(float from, float to) => from > to ? to / from : 1;
    }

    /// <summary>Takes a line of the recipe if it speaks of the skin.</summary>
    public bool Read(RecipeLine line)
    {
        switch (line.Keyword)
        {
            case "back": _back = line.Color(); break;
            case "side": _side = line.Color(); break;
            case "belly": _belly = line.Color(); break;
            case "scales": (_scales, _scaleColor) = (line.Number(), line.Color()); break;
            case "band": ReadBand(line); break;
            case "stripe": ReadStripe(line); break;
            case "spots": ReadSpots(line); break;
            case "face": ReadFace(line); break;
            default: return false;
        }
        return true;
    }

    public uint[] Paint()
    {
        var pixels = new uint[Width * Height];
        Array.Fill(pixels, uint.MaxValue);
        for (int y = 0; y < FinTop - 4; y++)
        {
            float down = Math.Min(1, y / (BodyRows - 1f));
            for (int x = 0; x < Width; x++)
                pixels[y * Width + x] = At(x / (Width - 1f), down).ToBytes();
        }
        for (int row = 0; row < FinRows; row++)
        {
            for (int x = 0; x < Width * 0.93f; x++)
            {
                pixels[(FinTop + row) * Width + x] = Ray(x / 26f, row).ToBytes();
                int line = x / LinedColumns, column = x % LinedColumns;
                if (line < _lines.Count)
                    pixels[(LinedTop + row) * Width + x] = (row >= LineTop ? _lines[line] : Ray(column / 6.5f, row)).ToBytes();
            }
        }
        return pixels;
    }

    static Color Ray(float across, int row)
    {
        float outwards = row / (float)FinRows, ray = MathF.Pow(0.5f + 0.5f * MathF.Cos(across * MathF.Tau), 6);
        float light = 1 - 0.2f * ray * Step(0.05f, 0.3f, outwards) * (1 - Step(0.75f, 0.95f, outwards));
        return new Color(light, light, light);
    }

    Color At(float along, float down)
    {
        var color = Color.Lerp(Color.Lerp(_back, _side, Step(0.12f, 0.4f, down)), _belly, Step(0.6f, 0.74f, down));
        if (_scales > 0)
            color = Color.Lerp(color, _scaleColor, ScaleRim(along, down) * _scales);
        foreach (var marking in _markings)
            marking(along, down, ref color);
        return color;
    }

    /// <summary>Rows of arcs, each shifted by half a scale, fading towards face and belly.</summary>
    static float ScaleRim(float along, float down)
    {
        const float Long = 0.055f, High = 0.11f;
        float column = along / Long;
        float row = down / High + (((int)column & 1) == 0 ? 0 : 0.5f);
        float x = column - MathF.Floor(column), y = row - MathF.Floor(row) - 0.5f;
        float rim = MathF.Abs(x - 0.25f - 2.2f * y * y);
        return (1 - Step(0.08f, 0.3f, rim)) * Step(0.24f, 0.36f, along) * (1 - Step(0.8f, 0.92f, along)) * (1 - Step(0.5f, 0.7f, down));
    }

    /// <summary>A ring around the body: place, width, colour, and if wanted the colour of its edges and how far it bows to the tail.</summary>
    void ReadBand(RecipeLine line)
    {
        float place = line.Number(), half = line.Number() / 2;
        var color = line.Color();
        var edge = line.Color("edge", color);
        float bow = line.Number("bow", 0.03f), rim = edge == color ? 0 : 0.014f;
        float end = line.Number("until", 2);
        _markings.Add((float along, float down, ref Color skin) =>
        {
            float distance = MathF.Abs(along - place + bow * (MathF.Cos(down * MathF.PI * 2) * 0.5f)) - half * (down > end - 0.2f ? (end - down) * 5 : 1);
            skin = Color.Lerp(skin, edge, 1 - Step(rim - 0.003f, rim + 0.003f, distance));
            skin = Color.Lerp(skin, color, 1 - Step(-0.003f, 0.003f, distance));
        });
    }

    /// <summary>A line along the body: its height from the back (0) to the belly (1), width, colour, from where to where.</summary>
    void ReadStripe(RecipeLine line)
    {
        float height = line.Number(), half = line.Number() / 2;
        var color = line.Color();
        float from = line.Number("from", 0), to = line.Number("to", 1), sink = line.Number("sink", 0);
        _markings.Add((float along, float down, ref Color skin) =>
        {
            float way = (along - from) / (to - from);
            if (way is < 0 or > 1)
                return;
            float width = half * MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(way * 2 - 1, 4)));
            float distance = MathF.Abs(down - height - sink * way * way) - width;
            skin = Color.Lerp(skin, color, 1 - Step(-0.008f, 0.008f, distance));
        });
    }

    /// <summary>Round spots, strewn the same way each time: how many, how large, colour, from where to where, down to which height.</summary>
    void ReadSpots(RecipeLine line)
    {
        int count = (int)line.Number();
        float size = line.Number();
        var color = line.Color();
        float from = line.Number("from", 0.2f), to = line.Number("to", 0.9f), low = line.Number("down", 0.6f);
        for (int i = 0; i < count; i++)
        {
            // Steps by the golden ratio lie evenly without lying in rows.
            float x = from + (to - from) * (i + 0.5f) / count, y = 0.02f + (low - 0.02f) * (i * 0.618034f % 1);
            float radius = size * (0.7f + 0.6f * (i * 0.7548777f % 1));
            _markings.Add((float along, float down, ref Color skin) =>
            {
                float dx = along - x, dy = (down - y) * 0.55f;
                if (MathF.Abs(dx) < radius * 1.3f)
                    skin = Color.Lerp(skin, color, 1 - Step(radius * 0.8f, radius * 1.05f, MathF.Sqrt(dx * dx + dy * dy)));
            });
        }
    }

    /// <summary>Another colour from the nose up to a place, with a curved border like a gill.</summary>
    void ReadFace(RecipeLine line)
    {
        float end = line.Number();
        var color = line.Color();
        _markings.Add((float along, float down, ref Color skin) =>
        {
            float border = end + 0.05f * MathF.Sin(down * MathF.PI);
            skin = Color.Lerp(skin, color, 1 - Step(border - 0.006f, border + 0.006f, along));
        });
    }

    static float Step(float from, float to, float value)
    {
        float t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
