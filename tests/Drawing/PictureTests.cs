/*
 * Checks the drawing of visuals that fail, of text whose font is destroyed, and of cameras whose
 * edges fall between pixels. Log lines are collected in `_lines` for the tests to read.
 */
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class PictureTests : IDisposable
{
    /// <summary>
    /// Taken by the field initializer, before the constructor replaces the shared output, so
    /// `Dispose` can restore it.
    /// </summary>
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly List<string> _lines = [];
    readonly World _world = new();

    public PictureTests() => Log.Output = (_, text) => _lines.Add(text);

    public void Dispose()
    {
        _world.Dispose();
        Log.Output = _output;
    }

    [Fact]
    public void What_cannot_be_drawn_is_told_once_and_left_out()
    {
        new SceneObject("camera").AddComponent<Camera>();
        new SceneObject("broken").AddComponent<Broken>();
        var whole = new SceneObject("whole").AddComponent<Counted>();
        _world.RunFrame(0.1f);
        _world.RunFrame(0.1f);
        // Two frames, but one line in the log; the visual created after the broken one is still
        // drawn in both.
        Assert.Contains("no paint", Assert.Single(_lines));
        Assert.Equal(2, whole.Times);
    }

    [Fact]
    public void Text_whose_font_is_gone_is_set_in_another_one()
    {
        var plain = new SceneObject("plain", rect: true).AddComponent<Text>();
        var text = new SceneObject("text", rect: true).AddComponent<Text>();
        var bundle = _world.Bundles.Open(Path.Combine(AppContext.BaseDirectory, "Data", "Res", "explorer_ui_font"))!;
        (text.Font, text.Content, plain.Content) = (bundle.Load<FontAsset>("GeneralFont"), "Coral", "Coral");
        // The two fonts must differ in width, or the equality at the end would prove nothing.
        Assert.NotEqual(plain.PreferredWidth, text.PreferredWidth);
        bundle.Close(destroyAssets: true);
        Assert.Equal(plain.PreferredWidth, text.PreferredWidth);
    }

    [Fact]
    public void A_camera_begins_and_ends_with_whole_pixels_between_which_text_would_blur()
    {
        var camera = new SceneObject("camera").AddComponent<Camera>();
        camera.Viewport = new Rect(0.1006f, 0.0009f, 0.5f, 1);
        // On 1280 by 720 pixels the left edge falls at 128.77 and the top at 0.65, which round to
        // 129 and 1. The far edges, 768.77 and 720.65, round to 769 and 721, leaving 640 by 720.
        Assert.Equal(new Rect(129, 1, 640, 720), camera.Pixels);
    }

    sealed class Broken : Visual
    {
        public override void Draw(Painter painter) => throw new InvalidOperationException("no paint");
    }

    sealed class Counted : Visual
    {
        public int Times { get; private set; }

        public override void Draw(Painter painter) => Times++;
    }
}
