using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// A solid with its skin, read from a recipe (".model"). It is shaped on loading and handed to the device when it is first drawn: finely for a
/// large picture of it, coarsely for one fish of many.
/// </summary>
public sealed class Model : Asset
{
    /// <summary>How finely it is shaped for a picture of so many pixels and more.</summary>
    static readonly (float Pixels, float Detail)[] _details = [(0, 0.4f), (200, 0.62f), (400, 1)];

    readonly IDrawingDevice _device = World.Current.Drawing.Device;
    readonly string _recipe;
    readonly int[] _meshes = new int[_details.Length];
    int _skin;

    /// <summary>Its skin is painted in the background until it is first drawn.</summary>
    Task<uint[]>? _paint;

    /// <summary>The coarsest shape, which gave the measures; kept until it is first drawn.</summary>
    MeshBuilder? _coarsest;

    public Model(string name, byte[] recipe)
        : base(name)
    {
        _recipe = Encoding.UTF8.GetString(recipe);
        // A graphics card has faces to spare, and reads smaller copies of the skin, in which a painted line would be lost.
        var shaper = ModelShaper.Read(_recipe, _details[0].Detail, paintsLines: !_device.HasGraphicsCard);
        (Nose, Length, Gloss, Lean, IsCreature) = (shaper.Nose, shaper.Length, shaper.Gloss, shaper.Lean, shaper.IsCreature);
        _coarsest = shaper.Mesh;
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        bool hasSkin = false;
        foreach (ref readonly var vertex in shaper.Mesh.Vertices)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
            hasSkin |= vertex.Uv != Coat.Plain;
        }
        if (hasSkin)
            _paint = Task.Run(shaper.Coat.Paint);
        Center = (min + max) / 2;
        Size = max - min;
    }

    /// <summary>The middle of the box around it.</summary>
    public Vector3 Center { get; }

    public Vector3 Size { get; }

    /// <summary>A picture that it wears in place of its own skin.</summary>
    public Texture? Cover { get; set; }

    internal float Nose { get; }

    internal float Length { get; }

    internal float Gloss { get; }

    /// <summary>How far it turns its flank towards one who looks from above while it swims across the view, in degrees.</summary>
    internal float Lean { get; }

    /// <summary>All other models are stiff.</summary>
    internal bool IsCreature { get; }

    /// <summary>0 for one of plain pieces.</summary>
    internal int Skin
    {
        get
        {
            if (Cover.Exists())
                return Cover.Handle;
            if (_paint != null)
                _skin = _device.CreateTexture(Coat.Width, Coat.Height, _paint.Result, smoothWhenSmall: true);
            _paint = null;
            return _skin;
        }
    }

    /// <summary>Shapes a recipe once to find its mistakes.</summary>
    public static void Check(byte[] recipe) => ModelShaper.Read(Encoding.UTF8.GetString(recipe));

    /// <summary>The mesh for a picture of this size.</summary>
    internal int Mesh(float pixels)
    {
        int level = _details.Length - 1;
        while (pixels < _details[level].Pixels)
            level--;
        if (_meshes[level] == 0)
        {
            var shape = (level == 0 ? _coarsest : null) ?? ModelShaper.Read(_recipe, _details[level].Detail).Mesh;
            _meshes[level] = _device.CreateMesh(shape.Vertices, shape.Indices);
            if (level == 0)
                _coarsest = null;
        }
        return _meshes[level];
    }

    protected override void Release()
    {
        foreach (int mesh in _meshes)
            _device.DestroyMesh(mesh);
        Array.Clear(_meshes);
        if (_skin != 0)
            _device.DestroyTexture(_skin);
        // One that was never drawn still has these, and an idle object in some pool may know of it for long.
        (_skin, _paint, _coarsest) = (0, null, null);
    }
}
