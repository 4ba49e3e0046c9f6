namespace Oxnyl.Engine;

/// <summary>Draws a frame: every camera in its turn, each with what its layers hold.</summary>
public sealed class PictureMaker
{
    readonly DrawList _list = new();
    readonly Painter _painter;
    readonly List<Camera> _cameras = [];

    internal PictureMaker(IDrawingDevice device)
    {
        Device = device;
        _painter = new Painter(device);
    }

    public IDrawingDevice Device { get; }

    internal DrawList Shown => _list;

    /// <summary>In the order of drawing.</summary>
    internal List<Camera> Cameras => _cameras;

    public void Draw(World world)
    {
        _list.Collect(world);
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
        _painter.Begin(camera, new View(camera.Pixels, camera.ViewProjection, camera.ClearColor, camera.TestsDepth));
        foreach (ref readonly var entry in _list.Entries)
        {
            if ((camera.CullingMask >> entry.Visual.Object.Layer & 1) != 0)
                _painter.Draw(entry);
        }
        _painter.Flush();
    }
}
