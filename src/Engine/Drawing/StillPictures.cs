using System.Numerics;
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>
/// Spares a processor that draws the work on what rests in the interface. Each stretch of resting pieces, between two that move, is drawn once into a
/// picture of its own, and laid over the scene from there.
/// </summary>
public sealed class StillPictures(IDrawingDevice device) : DrawingRelay(device)
{
    /// <summary>
    /// How many frames a piece has to stay the same: one that often changes would spoil the picture of its neighbours again and again.
    /// </summary>
    public const int Rest = 100;

    /// <summary>The same for a stretch: many pieces come to rest one soon after the other.</summary>
    const int StretchRest = 5;

    /// <summary>A picture for fewer pieces saves nothing.</summary>
    const int LeastPieces = 4;

    const int MostPictures = 8;
    const int Tile = 32;

    /// <summary>How often each texture has changed.</summary>
    readonly Dictionary<int, int> _changes = [];

    /// <summary>By the hash of their stretch, as the ages are by that of a piece or stretch.</summary>
    readonly Dictionary<ulong, Picture> _pictures = [];

    readonly List<Piece> _stretch = [];
    readonly List<Vertex> _vertices = [];
    readonly List<ushort> _indices = [];
    Dictionary<ulong, int> _ages = [], _agesBefore = [];
    ulong _stretchHash;
    View _view;

    public override void UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels)
    {
        // Letters are added beside those that are shown, until the texture is full and begins anew in its corner.
        if ((x, y) == (0, 0))
            Change(texture);
        base.UpdateGreyTexture(texture, x, y, width, height, pixels);
    }

    public override void DestroyTexture(int texture)
    {
        // Another one may get its number.
        Change(texture);
        base.DestroyTexture(texture);
    }

    public override void Begin(in View view)
    {
        Change(view.Target);
        // The pieces look the same whichever view clears the window.
        _view = view with { Clear = null };
        base.Begin(view);
    }

    public override void End()
    {
        DrawHeld();
        foreach (var (hash, picture) in _pictures)
        {
            if (!_ages.ContainsKey(hash))
            {
                base.DestroyTexture(picture.Texture);
                _pictures.Remove(hash);
            }
        }
        (_ages, _agesBefore) = (_agesBefore, _ages);
        _ages.Clear();
        base.End();
    }

    public override void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
    {
        if (!_view.TestsDepth && _view.Target == 0)
        {
            ulong hash = Hash(vertices, indices, texture, clip);
            if (Age(hash) > Rest)
            {
                _stretch.Add(new Piece(_vertices.Count, vertices.Length, _indices.Count, indices.Length, texture, clip));
                _vertices.AddRange(vertices);
                _indices.AddRange(indices);
                _stretchHash = Mix(_stretchHash, hash);
                return;
            }
        }
        base.DrawTriangles(vertices, indices, texture, clip);
    }

    /// <summary>Pieces with this texture are no longer the same, though their corners are.</summary>
    void Change(int texture)
    {
        DrawHeld();
        if (texture != 0)
            CollectionsMarshal.GetValueRefOrAddDefault(_changes, texture, out _)++;
    }

    /// <summary>In how many frames on end it has been drawn, this one included.</summary>
    int Age(ulong hash) => _ages[hash] = _agesBefore.GetValueOrDefault(hash) + 1;

    protected override void DrawHeld()
    {
        if (_stretch.Count == 0)
            return;
        if (_stretch.Count >= LeastPieces && Age(_stretchHash) > StretchRest && !_pictures.ContainsKey(_stretchHash) && _pictures.Count < MostPictures)
            _pictures[_stretchHash] = Keep();
        if (_pictures.TryGetValue(_stretchHash, out var picture))
            Device.DrawTriangles(picture.Vertices, picture.Indices, picture.Texture, null);
        else
            DrawStretch(Vector2.Zero);
        _stretch.Clear();
        _vertices.Clear();
        _indices.Clear();
        _stretchHash = 0;
    }

    /// <param name="corner">The pixel of the window where the picture that is drawn into begins.</param>
    void DrawStretch(Vector2 corner)
    {
        var vertices = CollectionsMarshal.AsSpan(_vertices);
        var indices = CollectionsMarshal.AsSpan(_indices);
        foreach (var piece in _stretch)
        {
            Rect? clip = piece.Clip is { } area ? new Rect(area.Min - corner, area.Size) : null;
            Device.DrawTriangles(vertices.Slice(piece.Vertex, piece.Vertices), indices.Slice(piece.Index, piece.Indices), piece.Texture, clip);
        }
    }

    /// <summary>Draws the stretch into a new picture, and covers the window with that only where something lies.</summary>
    Picture Keep()
    {
        var tiles = FindTiles();
        var (rows, columns) = (tiles.Select(tile => tile.Y).DefaultIfEmpty(), tiles.Select(tile => tile.X).DefaultIfEmpty());
        var min = new Vector2(columns.Min(), rows.Min()) * Tile;
        var size = new Vector2(columns.Max() + 1, rows.Max() + 1) * Tile - min;
        int texture = CreateTarget((int)size.X, (int)size.Y, isFlat: true);
        var window = _view.Pixels;
        Device.Begin(_view with { Target = texture, Pixels = new Rect(window.Min - min, window.Size), Clear = new Color(0, 0, 0, 0) });
        DrawStretch(min);
        Device.Begin(_view);

        Matrix4x4.Invert(_view.ViewProjection, out var toWorld);
        var vertices = new List<Vertex>();
        foreach (var (x, y) in tiles)
        {
            // Neighbours in a row make one long tile.
            if (tiles.Contains((x - 1, y)))
                continue;
            int end = x + 1;
            while (tiles.Contains((end, y)))
                end++;
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(x, y), new(end, y), new(end, y + 1), new(x, y + 1)])
            {
                var place = (corner * Tile - window.Min) / window.Size * 2 - Vector2.One;
                vertices.Add(new Vertex(Vector3.Transform(new Vector3(place, 0), toWorld), (corner * Tile - min) / size, uint.MaxValue));
            }
        }
        var indices = new ushort[vertices.Count / 4 * 6];
        for (int i = 0; i < vertices.Count / 4; i++)
            Painter.SetQuad(indices.AsSpan(i * 6), i * 4);
        return new Picture(texture, [.. vertices], indices);
    }

    /// <summary>The parts of the window on which something of the stretch lies.</summary>
    HashSet<(int X, int Y)> FindTiles()
    {
        var tiles = new HashSet<(int X, int Y)>();
        foreach (var piece in _stretch)
        {
            var seen = piece.Clip?.Intersect(_view.Pixels) ?? _view.Pixels;
            for (int i = piece.Index; i < piece.Index + piece.Indices; i += 3)
            {
                var (a, b, c) = (ToPixels(piece, i), ToPixels(piece, i + 1), ToPixels(piece, i + 2));
                var min = Vector2.Max(Vector2.Min(a, Vector2.Min(b, c)), seen.Min) / Tile;
                var max = Vector2.Min(Vector2.Max(a, Vector2.Max(b, c)), seen.Max + Vector2.One) / Tile;
                for (int y = (int)min.Y; y < max.Y; y++)
                {
                    for (int x = (int)min.X; x < max.X; x++)
                        tiles.Add((x, y));
                }
            }
        }
        return tiles;
    }

    Vector2 ToPixels(in Piece piece, int index)
    {
        var place = Vector4.Transform(_vertices[piece.Vertex + _indices[index]].Position, _view.ViewProjection);
        return _view.Pixels.Min + (new Vector2(place.X, place.Y) / place.W + Vector2.One) / 2 * _view.Pixels.Size;
    }

    ulong Hash(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
    {
        ulong hash = Mix((uint)HashCode.Combine(_view, clip), (ulong)texture << 32 | (uint)_changes.GetValueOrDefault(texture));
        hash = Mix(hash, vertices);
        foreach (ushort index in indices)
            hash = Mix(hash, index);
        return hash;
    }

    readonly record struct Piece(int Vertex, int Vertices, int Index, int Indices, int Texture, Rect? Clip);

    sealed record Picture(int Texture, Vertex[] Vertices, ushort[] Indices);
}
