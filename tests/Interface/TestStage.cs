using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Tests.Interface;

/// <summary>A canvas under a camera on which a canvas unit is a pixel, the origin in the middle, and a hand for the tests.</summary>
public sealed class TestStage : IDisposable
{
    readonly ManualInputDevice _input = new();
    readonly Recorder _drawing = new() { Size = new Vector2(1000, 600) };
    bool _isDown;

    public TestStage()
    {
        World = new World(drawing: _drawing, input: _input);
        new SceneObject("switch").AddComponent<InputSwitch>();
        var camera = new SceneObject("camera");
        camera.Transform.Position = new Vector3(0, 0, -10);
        Camera = camera.AddComponent<Camera>();
        (Camera.IsOrthographic, Camera.OrthographicSize, Camera.TestsDepth) = (true, 3, false);
        Canvas = New("canvas", null, Vector2.Zero, _drawing.Size);
        Canvas.Transform.LocalScale = new Vector3(0.01f);
        Canvas.AddComponent<Canvas>();
    }

    public World World { get; }

    public Camera Camera { get; }

    public SceneObject Canvas { get; }

    public ManualInputDevice Input => _input;

    /// <summary>The corners of all that the last frame has drawn.</summary>
    public List<Vertex> Drawn => _drawing.Corners;

    public void Dispose() => World.Dispose();

    public SceneObject New(string name, SceneObject? parent, Vector2 at, Vector2 size)
    {
        var result = new SceneObject(name, parent?.Transform, rect: true);
        (result.Rect!.AnchoredPosition, result.Rect.SizeDelta) = (at, size);
        return result;
    }

    public T New<T>(string name, Vector2 at, Vector2 size, SceneObject? parent = null)
        where T : Component, new()
    {
        var result = New(name, parent ?? Canvas, at, size);
        if (!typeof(T).IsSubclassOf(typeof(Graphic)))
            result.AddComponent<TouchArea>();
        return result.AddComponent<T>();
    }

    /// <summary>A frame with the pointer at a place of the canvas.</summary>
    public void Move(float x, float y, bool? isDown = null)
    {
        _isDown = isDown ?? _isDown;
        _input.Point(new Vector2(x, y) + _drawing.Size / 2, _isDown);
        World.RunFrame(0.02f);
    }

    /// <param name="pause">In seconds before it. Two clicks at one place within half a second are a double click.</param>
    public void Click(float x, float y, float pause = 0.5f)
    {
        World.RunFrame(pause);
        Move(x, y, false);
        Move(x, y, true);
        Move(x, y, false);
    }

    public void Frames(int count, float seconds = 0.02f)
    {
        for (int i = 0; i < count; i++)
            World.RunFrame(seconds);
    }

    public void Press(ControlKeys keys)
    {
        _input.Press(keys);
        World.RunFrame(0.02f);
    }

    public void Type(string text)
    {
        _input.Type(text);
        World.RunFrame(0.02f);
    }

    sealed class Recorder : EmptyDrawingDevice
    {
        public List<Vertex> Corners { get; } = [];

        public override void Begin(in View view) => Corners.Clear();

        public override void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip) => Corners.AddRange(vertices);
    }
}
