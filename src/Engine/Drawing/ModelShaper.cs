using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Makes the solid of a model from its recipe. A creature is a row of rings from nose (+z) to tail with fins and eyes; things are put together
/// from balls, boxes, turned shapes and tubes. The words are those of <see cref="Read(RecipeLine)"/> and <see cref="Coat.Read"/>.
/// </summary>
sealed class ModelShaper
{
    readonly float _detail;
    readonly bool _paintsLines;
    readonly List<Vector4> _rings = [];
    readonly List<Action> _later = [];
    Color _outline = new(0.1f, 0.15f, 0.3f);
    float _outlineWidth = 0.03f;
    Matrix4x4 _place = Matrix4x4.Identity;
    int _around = 18, _along = 22;

    ModelShaper(float detail, bool paintsLines) => (_detail, _paintsLines) = (detail, paintsLines);

    public MeshBuilder Mesh { get; } = new();

    public Coat Coat { get; } = new();

    public float Nose { get; private set; }

    public float Length { get; private set; } = 1;

    public float Gloss { get; private set; } = 0.5f;

    public float Lean { get; private set; }

    /// <summary>It has a body or a pair of fins to swim with.</summary>
    public bool IsCreature { get; private set; }

    /// <param name="detail">1 for a model that is looked at closely, less for one of a shoal.</param>
    /// <param name="paintsLines">The line around a fin is part of the skin: with faces of its own a fin has twice as many, half of all that a fish has.</param>
    public static ModelShaper Read(string text, float detail = 1, bool paintsLines = false)
    {
        var shaper = new ModelShaper(detail, paintsLines);
        RecipeLine? last = null;
        foreach (var line in RecipeLine.Read(text))
        {
            last = line;
            if (!shaper.Coat.Read(line))
                shaper.Read(line);
            line.End();
        }
        if (last == null)
            throw new ContentException("the model is empty");
        if (shaper._rings.Count is > 0 and < 3)
            throw last.Error("a body needs three rings or more");
        if (shaper._rings.Count > 0)
            shaper.AddBody();
        foreach (var add in shaper._later)
            add();
        if (shaper.Mesh.VertexCount > ushort.MaxValue)
            throw last.Error("the model has too many corners");
        return shaper;
    }

    void Read(RecipeLine line)
    {
        switch (line.Keyword)
        {
            case "outline": (_outline, _outlineWidth) = (line.Color(), line.Number()); break;
            case "gloss": Gloss = line.Number(); break;
            case "lean": Lean = line.Number(); break;
            case "detail": (_around, _along) = (Math.Clamp((int)line.Number(), 6, 64), Math.Clamp((int)line.Number(), 6, 96)); break;
            case "ring": _rings.Add(new Vector4(line.Number(), line.Number(), line.Number(), line.Number())); break;
            case "fin": ReadFin(line); break;
            case "pair": ReadPair(line); break;
            case "eye": ReadEye(line); break;
            case "place": ReadPlace(line); break;
            case "ball": ReadBall(line); break;
            case "turned": ReadTurned(line); break;
            case "tube": ReadTube(line); break;
            default: throw line.Error($"\"{line.Keyword}\" is not known in a model");
        }
    }

    void AddBody()
    {
        IsCreature = true;
        var (first, second) = (_rings[0], _rings[1]);
        // Mirrored at the axis, the line goes on round the nose.
        Vector4? before = first.Y == 0 ? new Vector4(second.X, -second.Y, -second.Z, -second.W) : null;
        int along = Steps(_along), around = Steps(_around) & ~1;
        var rings = Curve.Sample(_rings, along, before);
        Nose = rings.Max(ring => ring.X);
        Length = Nose - rings.Min(ring => ring.X);
        int firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
        for (int row = 0; row <= along; row++)
        {
            // The last ring closes the tail.
            var ring = row < along ? rings[row] : rings[^1] * new Vector4(1, 0, 0, 0);
            for (int column = 0; column < around; column++)
            {
                float angle = column * MathF.Tau / around;
                var (x, y) = MathF.SinCos(angle);
                float height = y > 0 ? ring.Z : ring.W;
                float down = MathF.Acos(Math.Clamp(y, -1, 1)) / MathF.PI;
                Mesh.Add(new Vector3(x * MathF.Max(0, ring.Y), y * MathF.Max(0, height), ring.X), Coat.OnBody((Nose - ring.X) / Length, down), Color.White);
            }
        }
        Mesh.Grid(firstVertex, along + 1, around, isClosed: true);
        Finish(firstVertex, firstIndex);
    }

    /// <summary>A fin in the middle plane: colours of root and edge, then points z,y: the two ends of the root, and the edge between them.</summary>
    void ReadFin(RecipeLine line)
    {
        var (root, edge) = (line.Color(), line.Color());
        float thickness = line.Number("thick", 0.03f);
        var points = line.Points(4);
        _later.Add(() => AddFin(points.ConvertAll(p => new Vector3(0, p.Y, p.X)), Vector3.UnitX, root, edge, thickness, 0));
    }

    /// <summary>A fin on either side: points out,z; "rise" tilts it, "height" moves it up, "flap" is how far its edge beats.</summary>
    void ReadPair(RecipeLine line)
    {
        var (root, edge) = (line.Color(), line.Color());
        float thickness = line.Number("thick", 0.03f), height = line.Number("height", 0), rise = line.Number("rise", 0) * Angles.ToRadians;
        float flap = line.Number("flap", 0.1f);
        var points = line.Points(4);
        IsCreature = true;
        _later.Add(() =>
        {
            var (sin, cos) = MathF.SinCos(rise);
            for (int side = -1; side <= 1; side += 2)
            {
                int x = side;
                AddFin(points.ConvertAll(p => new Vector3(x * p.X * cos, height + p.X * sin, p.Y)), new Vector3(-x * sin, cos, 0), root, edge, thickness, flap);
            }
        });
    }

    void AddFin(List<Vector3> points, Vector3 normal, Color rootColor, Color edgeColor, float thickness, float flap)
    {
        // An odd number, so that the notch of a forked tail stays.
        int columns = Steps(13) | 1, rows = _detail < 1 ? 2 : 3;
        var (a, b) = (points[0], points[1]);
        var edge = Array.ConvertAll(Curve.Sample([.. points.Skip(2).Select(p => new Vector4(p, 0))], columns), p => p.AsVector3());
        var outwards = Vector3.Normalize(edge[columns / 2] - (a + b) / 2);
        bool flips = Vector3.Dot(Vector3.Cross(b - a, outwards), normal) < 0;
        int? line = _paintsLines && _outlineWidth > 0 ? Coat.AddLine(_outline, edgeColor) : null;
        for (int side = -1; side <= 1; side += 2)
        {
            int firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
            for (int row = 0; row < rows; row++)
            {
                float v = row / (rows - 1f);
                for (int column = 0; column < columns; column++)
                {
                    float u = column / (columns - 1f);
                    float bulge = thickness * MathF.Sqrt(1 - v * v) * (1 - MathF.Pow(2 * u - 1, 4));
                    var at = Vector3.Lerp(Vector3.Lerp(a, b, u), edge[column], v) + normal * (side * bulge);
                    var uv = Coat.OnFin(u, v);
                    if (line is { } painted)
                    {
                        // All but the two ends of the root lies within the fin.
                        int within = Math.Clamp(column, 1, columns - 2);
                        var rim = Rim(row, column, side);
                        float depth = Vector3.Dot(at - Vector3.Lerp(a, b, within / (columns - 1f)), rim);
                        bool isRim = row > 0 || column != within;
                        uv = Coat.OnLinedFin(painted, u, isRim ? 1 + _outlineWidth / MathF.Max(0, depth) : 0);
                        at += rim * _outlineWidth;
                    }
                    Mesh.Add(at, uv, Color.Lerp(rootColor, edgeColor, v * v), flap * v * v);
                }
            }
            Mesh.Grid(firstVertex, rows, columns, isClosed: false, flips: flips ^ (side < 0));
            Mesh.Smooth(firstVertex, firstIndex);
            if (line != null)
                continue;
            int facing = side;
            Mesh.Outline(firstVertex, firstIndex, _outline, _outlineWidth, i => Rim(i / columns, i % columns, facing));
        }

        // Only the rim spreads, and within the plane; the rest of the line's faces stays flat behind the fin.
        Vector3 Rim(int row, int column, int side)
        {
            var direction = Vector3.Zero;
            if (row == rows - 1 && column > 0)
                direction += Outwards(edge[column - 1], edge[column]);
            if (row == rows - 1 && column < columns - 1)
                direction += Outwards(edge[column], edge[column + 1]);
            if (column == 0)
                direction += Outwards(a, edge[0]);
            if (column == columns - 1)
                direction += Outwards(edge[^1], b);
            return direction == Vector3.Zero ? normal * (side * 0.1f) : Vector3.Normalize(direction);
        }

        // On its way from one end of the root to the other the rim has the fin always on the same hand.
        Vector3 Outwards(Vector3 from, Vector3 to)
        {
            var across = Vector3.Cross(normal, to - from) * (flips ? -1 : 1);
            return across.LengthSquared() < 1e-10f ? Vector3.Zero : Vector3.Normalize(across);
        }
    }

    /// <summary>An eye on either side: its place x,y,z, its size and the colour around the pupil.</summary>
    void ReadEye(RecipeLine line)
    {
        var place = new Vector3(line.Number(), line.Number(), line.Number());
        float radius = line.Number();
        var iris = line.HasMore ? line.Color() : new Color(0.2f, 0.45f, 0.7f);
        _later.Add(() =>
        {
            for (int side = -1; side <= 1; side += 2)
            {
                var center = place with { X = place.X * side };
                var look = Vector3.Normalize(new Vector3(side, 0.42f, 0.38f));
                var pupil = new Color(0.05f, 0.09f, 0.16f);
                var shine = Vector3.Normalize(look + new Vector3(0, 0.42f, 0.3f));
                // In a shoal an eye is a few pixels wide, and a fine one would have more corners than the body.
                if (_detail < 0.5f)
                {
                    AddCap(center, radius * 1.08f, look, 0, [(0, pupil), (42, pupil), (42, Color.White), (90, Color.White)]);
                    AddCap(center - look * radius * 0.45f, radius * 1.25f, look, 0, [(68, _outline), (115, _outline)]);
                    AddCap(center + shine * radius * 0.8f, radius * 0.27f, shine, 0, [(0, Color.White), (80, Color.White)]);
                    continue;
                }
                AddCap(center, radius, look, _outlineWidth * 0.8f,
                    [(0, pupil), (40, pupil), (40, iris), (50, iris), (50, Color.White), (90, Color.White), (120, Color.White)]);
                // The dark rim is a ball of its own, sunk a little into the head.
                AddCap(center - look * radius * 0.32f, radius * 1.12f, look, 0, [(40, _outline), (80, _outline), (115, _outline)]);
                AddCap(center + shine * radius * 0.8f, radius * 0.27f, shine, 0, [(0, Color.White), (50, Color.White), (90, Color.White)]);
            }
        });
    }

    /// <summary>A part of a ball around an axis, in coloured rings that begin and end sharply.</summary>
    void AddCap(Vector3 center, float radius, Vector3 axis, float outline, ReadOnlySpan<(float Angle, Color Color)> rings)
    {
        int around = Steps(11);
        var right = Vector3.Normalize(Vector3.Cross(axis, Vector3.UnitZ));
        var up = Vector3.Cross(right, axis);
        int firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
        foreach (var (angle, color) in rings)
        {
            var (sin, cos) = MathF.SinCos(angle * Angles.ToRadians);
            for (int i = 0; i < around; i++)
            {
                var (x, y) = MathF.SinCos(i * MathF.Tau / around);
                var direction = axis * cos + (right * x + up * y) * sin;
                Mesh.Add(center + direction * radius, Coat.Plain, color);
            }
        }
        Mesh.Grid(firstVertex, rings.Length, around, isClosed: true, flips: true);
        Mesh.Smooth(firstVertex, firstIndex);
        Mesh.Outline(firstVertex, firstIndex, _outline, outline);
    }

    /// <summary>Where the pieces that follow stand: "at", "turn" in degrees, "size" as factors.</summary>
    void ReadPlace(RecipeLine line)
    {
        var at = Triple("at", Vector3.Zero);
        var turn = Triple("turn", Vector3.Zero);
        var size = Triple("size", Vector3.One);
        _place = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(Angles.ToRotation(turn)) * Matrix4x4.CreateTranslation(at);

        Vector3 Triple(string name, Vector3 otherwise) =>
            line.Take(name) ? new Vector3(line.Number(), line.Number(), line.Number()) : otherwise;
    }

    /// <summary>A ball: colours of its foot and top, radius; "square" 0 to 1 makes a box with round edges, "lumps" a boulder.</summary>
    void ReadBall(RecipeLine line)
    {
        int rows = Steps(13), around = Steps(20);
        var (low, high) = (line.Color(), line.Color());
        float radius = line.Number(), power = 1 - 0.85f * line.Number("square", 0), lumps = line.Number("lumps", 0);
        int firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
        for (int row = 0; row < rows; row++)
        {
            var (ring, height) = MathF.SinCos(row * MathF.PI / (rows - 1));
            for (int column = 0; column < around; column++)
            {
                var (x, z) = MathF.SinCos((column + 0.5f) * MathF.Tau / around);
                var at = new Vector3(Square(ring) * Square(x), Square(height), Square(ring) * Square(z));
                if (lumps > 0)
                    at *= 1 + lumps * (MathF.Sin(at.X * 4.1f + at.Y * 2.3f + 1) * MathF.Cos(at.Z * 3.7f - at.Y * 1.9f) + 0.4f * MathF.Sin(at.X * 9 + at.Z * 8));
                Add(at * radius, Color.Lerp(low, high, (height + 1) / 2));
            }
        }
        Mesh.Grid(firstVertex, rows, around, isClosed: true, flips: true);
        Finish(firstVertex, firstIndex);

        float Square(float part) => MathF.CopySign(MathF.Pow(MathF.Abs(part), power), part);
    }

    /// <summary>A shape turned around the upright axis: colours of foot and top, then its outline as points radius,height from the top down.</summary>
    void ReadTurned(RecipeLine line)
    {
        int around = Steps(28);
        var (low, high) = (line.Color(), line.Color());
        bool isSharp = line.Take("sharp");
        var points = line.Points(2);
        float top = points.Max(p => p.Y), bottom = points.Min(p => p.Y);
        int firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
        var lines = isSharp ? [.. points.Select(p => new Vector4(p, 0))] : Curve.Sample([.. points.Select(p => new Vector4(p, 0))], points.Count * 4);
        foreach (var row in lines)
        {
            for (int column = 0; column < around; column++)
            {
                var (x, z) = MathF.SinCos(column * MathF.Tau / around);
                Add(new Vector3(x * row.X, row.Y, z * row.X), Color.Lerp(low, high, (row.Y - bottom) / MathF.Max(1e-4f, top - bottom)));
            }
        }
        Mesh.Grid(firstVertex, lines.Length, around, isClosed: true, flips: true);
        Finish(firstVertex, firstIndex);
    }

    /// <summary>A round branch: colours of its beginning and end, its radius there, then points x,y,z.</summary>
    void ReadTube(RecipeLine line)
    {
        int around = Steps(10);
        var (low, high) = (line.Color(), line.Color());
        float from = line.Number(), to = line.Number();
        var points = line.Points(2);
        int length = points.Count * 3, firstVertex = Mesh.VertexCount, firstIndex = Mesh.IndexCount;
        var way = Curve.Sample([.. points.Select(p => new Vector4(p, 0))], length);
        // Any direction will do but the tube's own.
        var across = MathF.Abs(Vector3.Normalize((way[1] - way[0]).AsVector3()).Z) > 0.999f ? Vector3.UnitX : Vector3.UnitZ;
        for (int row = 0; row < length + 3; row++)
        {
            int at = Math.Min(row, length - 1);
            var along = Vector3.Normalize((way[Math.Min(at + 1, length - 1)] - way[Math.Max(at - 1, 0)]).AsVector3());
            across = Vector3.Normalize(across - along * Vector3.Dot(across, along));
            var third = Vector3.Cross(along, across);
            float t = at / (length - 1f), radius = from + (to - from) * t;
            // Three more rings close the end like a fingertip.
            var (round, rise) = row < length ? (1, 0) : MathF.SinCos((length + 2 - row) * MathF.PI / 6);
            for (int column = 0; column < around; column++)
            {
                var (x, y) = MathF.SinCos(column * MathF.Tau / around);
                Add(way[at].AsVector3() + along * (radius * rise) + (across * x + third * y) * (radius * round), Color.Lerp(low, high, t));
            }
        }
        Mesh.Grid(firstVertex, length + 3, around, isClosed: true, flips: true);
        Finish(firstVertex, firstIndex);
    }

    int Steps(int full) => Math.Max(6, (int)(full * _detail));

    void Add(Vector3 position, Color color) => Mesh.Add(Vector3.Transform(position, _place), Coat.Plain, color);

    void Finish(int firstVertex, int firstIndex)
    {
        Mesh.Smooth(firstVertex, firstIndex);
        Mesh.Outline(firstVertex, firstIndex, _outline, _outlineWidth);
    }
}
