namespace Oxnyl.Engine;

/// <summary>Draws a frame: every camera in its turn, each with what its layers hold.</summary>
public sealed class PictureMaker
{
    readonly DrawList _list = new();
    readonly Painter _painter;
    readonly List<Camera> _cameras = [];
    bool _isFirst;

    internal PictureMaker(IDrawingDevice device)
    {
        Device = device;
        _painter = new Painter(device);
    }

    public IDrawingDevice Device { get; }

    /// <summary>Lights the solids of a scene on the layers that it names. All others have a light of their own, above the camera.</summary>
    public Light? Sun { get; set; }

    internal DrawList Shown => _list;

    /// <summary>In the order of drawing.</summary>
    internal List<Camera> Cameras => _cameras;

    public void Draw(World world)
    {
        _list.Collect(world);
        _isFirst = true;
        for (int i = 0; i < _cameras.Count; i++)
        {
            var camera = _cameras[i];
            if (camera.IsActive)
                Draw(camera);
        }
    }

    internal void Add(Camera camera)
    {
        int at = _cameras.FindIndex(other => other.Depth > camera.Depth);
        _cameras.Insert(at < 0 ? _cameras.Count : at, camera);
    }

    internal void Remove(Camera camera) => _cameras.Remove(camera);

    void Draw(Camera camera)
    {
        // What the window held before is undefined, so the first camera always begins anew.
        var clear = camera.ClearColor ?? (_isFirst ? Color.Black : null);
        _isFirst = false;
        _painter.Begin(camera, new View(camera.Pixels, camera.ViewProjection, clear, camera.TestsDepth), camera.TestsDepth ? Sun.OrNone() : null);
        foreach (ref readonly var entry in _list.Entries)
        {
            if ((camera.CullingMask >> entry.Visual.Object.Layer & 1) == 0)
                continue;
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
        _painter.Flush();
    }
}
