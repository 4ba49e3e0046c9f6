using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>An image with six corners that follow the first six children of its parent: a chart of six ratings. With fewer it shows nothing.</summary>
public sealed class NylRasunTriangle : Image, IFrameStep
{
    static readonly Vector2[] _onPicture = [new(0, 0), new(0, 1), new(1, 1), new(1, 0), new(0.5f, 0), new(0.5f, 0)];
    static readonly ushort[] _triangles = [0, 1, 2, 2, 3, 4, 2, 4, 0, 4, 5, 0];

    public Transform?[] Pos { get; } = new Transform?[7];

    public void OnFrame() => SetNativeSize();

    public override void Draw(Painter painter)
    {
        for (int i = 0; i < _onPicture.Length; i++)
        {
            if (!Pos[i].Exists())
                return;
        }
        var vertices = painter.Take(Sprite.OrNone()?.Texture, _onPicture.Length, _triangles.Length, out var indices, out int first);
        // The engine counts a picture's rows from the top.
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new Vertex(Transform.ToWorld(Pos[i]!.LocalPosition), _onPicture[i] with { Y = 1 - _onPicture[i].Y }, painter.Bytes(Color));
        for (int i = 0; i < indices.Length; i++)
            indices[i] = (ushort)(first + _triangles[i]);
    }

    protected override void OnStart()
    {
        for (int i = 0; i < Math.Min(Pos.Length, Transform.Parent?.ChildCount ?? 0); i++)
            Pos[i] = Transform.Parent!.GetChild(i);
    }
}
