using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// A solid with its skin, read from a recipe (".model"). It is shaped on loading and handed to the device when it is first drawn: finely for a
/// large picture of it, coarsely for one fish of many.
/// </summary>
public sealed class Model : Asset
{
    const float CoarseDetail = 0.62f;

    readonly IDrawingDevice _device = World.Current.Drawing.Device;
    readonly string _recipe;
    int _fine;
    int _coarse;
    int _skin;

    /// <summary>Its skin is painted in the background until it is first drawn.</summary>
    Task<uint[]>? _paint;

    public Model(string name, byte[] recipe)
        : base(name)
    {
        _recipe = Encoding.UTF8.GetString(recipe);
        var shaper = ModelShaper.Read(_recipe, CoarseDetail);
        (Nose, Length, Gloss, Lean) = (shaper.Nose, shaper.Length, shaper.Gloss, shaper.Lean);
        _paint = Task.Run(shaper.Coat.Paint);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (ref readonly var vertex in shaper.Mesh.Vertices)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }
        Center = (min + max) / 2;
        Size = max - min;
    }

    /// <summary>The middle of the box around it.</summary>
    public Vector3 Center { get; }

    public Vector3 Size { get; }

    internal float Nose { get; }

    internal float Length { get; }

    internal float Gloss { get; }

    /// <summary>How far it turns its flank towards one who looks from above while it swims across the view, in degrees.</summary>
    internal float Lean { get; }

    internal int Skin
    {
        get
        {
            if (_paint != null)
                _skin = _device.CreateTexture(Coat.Width, Coat.Height, _paint.Result, smoothWhenSmall: true);
            _paint = null;
            return _skin;
        }
    }

    /// <summary>Shapes a recipe once to find its mistakes.</summary>
    public static void Check(byte[] recipe) => ModelShaper.Read(Encoding.UTF8.GetString(recipe));

    internal int Mesh(bool isLarge) => isLarge ? Create(ref _fine, 1) : Create(ref _coarse, CoarseDetail);

    protected override void Release()
    {
        _device.DestroyMesh(_fine);
        _device.DestroyMesh(_coarse);
        if (_skin != 0)
            _device.DestroyTexture(_skin);
        (_fine, _coarse, _skin) = (0, 0, 0);
    }

    int Create(ref int mesh, float detail)
    {
        if (mesh == 0)
        {
            var shape = ModelShaper.Read(_recipe, detail).Mesh;
            mesh = _device.CreateMesh(shape.Vertices, shape.Indices);
        }
        return mesh;
    }
}
