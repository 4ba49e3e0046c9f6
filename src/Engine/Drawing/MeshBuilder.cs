using System.Numerics;
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>Solids with their corners and triangles, collected piece by piece.</summary>
sealed class MeshBuilder
{
    readonly List<MeshVertex> _vertices = [];
    readonly List<ushort> _indices = [];

    public ReadOnlySpan<MeshVertex> Vertices => CollectionsMarshal.AsSpan(_vertices);

    public ReadOnlySpan<ushort> Indices => CollectionsMarshal.AsSpan(_indices);

    public int VertexCount => _vertices.Count;

    public int IndexCount => _indices.Count;

    public int Add(Vector3 position, Vector2 uv, Color color, float flap = 0)
    {
        _vertices.Add(new MeshVertex(position, default, uv, color.ToBytes(), flap, 0));
        return _vertices.Count - 1;
    }

    public void Triangle(int a, int b, int c)
    {
        // At poles and between sharply parted colours corners fall together; such a triangle shows nothing and would still cost.
        var (p, q, r) = (_vertices[a].Position, _vertices[b].Position, _vertices[c].Position);
        if (p == q || q == r || r == p)
            return;
        _indices.Add((ushort)a);
        _indices.Add((ushort)b);
        _indices.Add((ushort)c);
    }

    /// <summary>Joins rows of equally many corners, laid down one after the other.</summary>
    public void Grid(int first, int rows, int columns, bool isClosed, bool flips = false)
    {
        int around = isClosed ? columns : columns - 1;
        for (int row = 0; row < rows - 1; row++)
        {
            for (int column = 0; column < around; column++)
            {
                int a = first + row * columns + column, b = first + row * columns + (column + 1) % columns;
                int c = b + columns, d = a + columns;
                if (flips)
                    (b, d) = (d, b);
                Triangle(a, b, c);
                Triangle(a, c, d);
            }
        }
    }

    /// <summary>Gives the corners from <paramref name="firstVertex"/> on the mean direction of the faces around them.</summary>
    public void Smooth(int firstVertex, int firstIndex)
    {
        var vertices = CollectionsMarshal.AsSpan(_vertices);
        for (int i = firstIndex; i < _indices.Count; i += 3)
        {
            ref var a = ref vertices[_indices[i]];
            ref var b = ref vertices[_indices[i + 1]];
            ref var c = ref vertices[_indices[i + 2]];
            var face = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            a.Normal += face;
            b.Normal += face;
            c.Normal += face;
        }
        foreach (ref var vertex in vertices[firstVertex..])
            vertex.Normal = vertex.Normal.LengthSquared() > 1e-20f ? Vector3.Normalize(vertex.Normal) : Vector3.UnitY;
    }

    /// <summary>
    /// Draws the dark line around a piece: the same faces turned inside out and blown up, so that only their rim shows behind the piece.
    /// </summary>
    public void Outline(int firstVertex, int firstIndex, Color color, float width, Func<int, Vector3>? direction = null)
    {
        if (width <= 0)
            return;
        int shift = _vertices.Count - firstVertex;
        int count = _vertices.Count, indexCount = _indices.Count;
        for (int i = firstVertex; i < count; i++)
        {
            var vertex = _vertices[i];
            _vertices.Add(vertex with { Normal = direction?.Invoke(i - firstVertex) ?? vertex.Normal, Color = color.ToBytes(), Outline = width });
        }
        for (int i = firstIndex; i < indexCount; i += 3)
            Triangle(_indices[i] + shift, _indices[i + 2] + shift, _indices[i + 1] + shift);
    }
}
