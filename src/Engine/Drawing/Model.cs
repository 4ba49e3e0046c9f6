using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>A solid with its skin, read from a recipe (".model"). It is shaped on loading and handed to the device when it is first drawn.</summary>
public sealed class Model : Asset
{
    readonly IDrawingDevice _device = World.Current.Drawing.Device;
    ModelShaper? _shaper;
    int _mesh;
    int _skin;

    public Model(string name, byte[] recipe)
        : base(name)
    {
        _shaper = ModelShaper.Read(Encoding.UTF8.GetString(recipe));
        Nose = _shaper.Nose;
        Length = _shaper.Length;
        Gloss = _shaper.Gloss;
        Lean = _shaper.Lean;
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (ref readonly var vertex in _shaper.Mesh.Vertices)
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

    internal int Mesh
    {
        get
        {
            if (_shaper != null)
                Upload(_shaper);
            return _mesh;
        }
    }

    internal int Skin => _skin;

    /// <summary>Shapes a recipe once to find its mistakes.</summary>
    public static void Check(byte[] recipe) => ModelShaper.Read(Encoding.UTF8.GetString(recipe));

    protected override void Release()
    {
        if (_mesh != 0)
            _device.DestroyMesh(_mesh);
        if (_skin != 0)
            _device.DestroyTexture(_skin);
        (_mesh, _skin, _shaper) = (0, 0, null);
    }

    void Upload(ModelShaper shaper)
    {
        _mesh = _device.CreateMesh(shaper.Mesh.Vertices, shaper.Mesh.Indices);
        _skin = _device.CreateTexture(Coat.Width, Coat.Height, shaper.Coat.Paint(), smoothWhenSmall: true);
        _shaper = null;
    }
}
