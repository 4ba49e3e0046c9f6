/*
 * Measures one frame of a crowded but unchanging interface on a device that draws nothing. Build
 * sets up the world, an orthographic camera and a canvas with ten columns of twenty buttons, then
 * runs one frame, so that the benchmark repeats frames over a scene already laid out. The world
 * lives from setup to cleanup and is shared by every StandingFrame call.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>A frame of a full screen in which nothing moves: 500 images and 200 texts, half of them in lists, all under the pointer's eye.</summary>
[MemoryDiagnoser]
public class InterfaceFrame
{
    readonly ManualInputDevice _input = new();
    World _world = null!;

    [GlobalSetup]
    public void Build()
    {
        // Comes before all scene objects, which are made without being handed a world.
        _world = new World(drawing: new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, input: _input);
        new SceneObject("input").AddComponent<InputSwitch>();
        var camera = new SceneObject("camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.TestsDepth) = (true, false);
        var canvas = new SceneObject("canvas", rect: true);
        canvas.AddComponent<Canvas>();
        canvas.AddComponent<CanvasFit>();
        for (int panel = 0; panel < 10; panel++)
        {
            // Columns are 170 wide and 180 apart, from -810 to 810, which leaves gaps of 10.
            var box = New("panel", canvas, new Vector2(panel * 180 - 810, 0), new Vector2(170, 1000));
            if (panel % 2 == 0)
                box.AddComponent<ClipMask>();
            for (int row = 0; row < 20; row++)
            {
                var button = New("button", box, new Vector2(0, row * 48 - 456), new Vector2(160, 44));
                button.AddComponent<Image>();
                button.AddComponent<Button>();
                New("icon", button, new Vector2(-60, 0), new Vector2(30)).AddComponent<Image>();
                // Every second row has a badge, so a column holds 20 buttons, 20 icons and 10
                // badges: 50 images, or 500 in ten columns.
                if (row % 2 == 0)
                    New("badge", button, new Vector2(70, 0), new Vector2(20)).AddComponent<Image>();
                var text = New("text", button, new Vector2(10, 0), new Vector2(100, 40)).AddComponent<Text>();
                (text.Size, text.Content) = (22, $"Row {row * 1000}");
            }
        }
        _input.Point(new Vector2(960, 540), isDown: false);
        // Takes the work of the first frame out of the measurement.
        _world.RunFrame(0.016f);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void StandingFrame() => _world.RunFrame(0.016f);

    static SceneObject New(string name, SceneObject parent, Vector2 at, Vector2 size)
    {
        var result = new SceneObject(name, parent.Transform, rect: true);
        (result.Rect!.AnchoredPosition, result.Rect.SizeDelta) = (at, size);
        return result;
    }
}
