using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Draws a frame: every camera in its turn, each with what its layers hold.</summary>
public sealed class PictureMaker
{
    readonly DrawList _list = new();
    readonly Painter _painter;
    readonly List<Camera> _cameras = [];
    readonly List<(float Distance, int Entry)> _solids = [];

    /// <summary>What the window has to be cleared with before anything is drawn: what it held before is undefined.</summary>
    Color? _clear;

    internal PictureMaker(IDrawingDevice device)
    {
        Device = device;
        _painter = new Painter(device);
    }

    public IDrawingDevice Device { get; }

    /// <summary>Lights the solids of a scene on the layers that it names. All others have a light of their own, above the camera.</summary>
    public Light? Sun { get; set; }

    /// <summary>That of the scene, while it is enabled.</summary>
    public Fog? Fog { get; set; }

    internal DrawList Shown => _list;

    /// <summary>In the order of drawing.</summary>
    internal List<Camera> Cameras => _cameras;

    public void Draw(World world)
    {
        _list.Collect(world);
        _clear = Color.Black;
        for (int i = 0; i < _cameras.Count; i++)
        {
            var camera = _cameras[i];
            if (camera.IsActive)
                Draw(camera);
        }
        Device.End();
    }

    internal void Add(Camera camera)
    {
        int at = _cameras.FindIndex(other => other.Depth > camera.Depth);
        _cameras.Insert(at < 0 ? _cameras.Count : at, camera);
    }

    internal void Remove(Camera camera) => _cameras.Remove(camera);

    void Draw(Camera camera)
    {
        var clear = camera.ClearColor ?? _clear;
        int target = camera.TargetTexture.OrNone()?.Handle ?? 0;
        if (target == 0)
        {
            // One that shows nothing leaves the clearing to the next.
            _clear = camera.CullingMask == 0 ? clear : null;
            if (camera.CullingMask == 0)
                return;
        }
        // What is drawn into a picture is no part of the scene, and looks the same in all of them.
        var sun = camera.TestsDepth && target == 0 ? Sun.OrNone() : null;
        _painter.Begin(camera, new View(camera.Pixels, camera.ViewProjection, clear, camera.TestsDepth, target), sun);
        if (camera.TestsDepth)
            DrawSolids(camera);
        foreach (ref readonly var entry in _list.Entries)
        {
            if (Shows(camera, entry) && !(camera.TestsDepth && IsSolid(entry)))
                Draw(entry);
        }
        _painter.Flush();
    }

    /// <summary>The nearest first: what they hide, water and sand included, is then never painted.</summary>
    void DrawSolids(Camera camera)
    {
        _solids.Clear();
        var entries = _list.Entries;
        var (eye, forward) = (camera.Transform.Position, camera.Transform.Forward);
        for (int i = 0; i < entries.Length; i++)
        {
            if (IsSolid(entries[i]) && Shows(camera, entries[i]))
                _solids.Add((Vector3.Dot(entries[i].Visual.Transform.Position - eye, forward), i));
        }
        _solids.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        foreach (var (_, entry) in _solids)
            Draw(entries[entry]);
    }

    void Draw(in DrawList.Entry entry)
    {
        try
        {
            _painter.Draw(entry);
        }
        catch (Exception e)
        {
            // It would fail in every frame.
            entry.Visual.Enabled = false;
            Log.Exception(e);
        }
    }

    static bool Shows(Camera camera, in DrawList.Entry entry) => (camera.CullingMask >> entry.Visual.Object.Layer & 1) != 0;

    static bool IsSolid(in DrawList.Entry entry) => entry.Visual.IsSolid && entry.Context.Alpha >= 1;
}
