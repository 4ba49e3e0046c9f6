/*
 * Checks how text gets its letters: that a character without a meaning still takes up room, and
 * that letters painted into a used part of the shared picture show no remains of older ones. The
 * second test draws through Atlas, a device that keeps the painted pixels and the corners of the
 * last view in memory, where they can be compared.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class FontTests
{
    /// <summary>Players can write anything. The machine may know a font that has it in another weight only.</summary>
    [Fact]
    public void A_character_of_no_language_takes_some_room()
    {
        using var stage = new TestStage();
        stage.World.Bundles.Folders.Add(Path.Combine(AppContext.BaseDirectory, "Data", "Res"));
        var text = stage.New<Text>("line", Vector2.Zero, new Vector2(200, 60));
        text.Font = stage.World.Bundles.Find("explorer_ui_font")?.Load<FontAsset>("GeneralFont");
        // U+F000 lies in the private use area, to which Unicode assigns no character.
        text.Content = "\uF000";
        Assert.NotNull(text.Font);
        Assert.True(text.PreferredWidth > 0);
    }

    [Fact]
    public void Nothing_of_earlier_letters_shows_under_those_that_take_their_place()
    {
        var device = new Atlas();
        using var world = new World(drawing: device);
        var camera = new SceneObject("camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.TestsDepth) = (true, false);
        var text = new SceneObject("text", rect: true).AddComponent<Text>();
        text.Transform.LocalScale = new Vector3(0.01f);
        text.Size = 500;
        // Large letters fill the picture until painting starts a second time at its first corner.
        // The loop goes on beyond Z if the alphabet is not enough.
        for (char letter = 'A'; letter <= 'Z' || device.Beginnings < 2; letter++)
        {
            text.Content = $"{letter}";
            world.RunFrame(0.1f);
        }

        (text.Size, text.Content) = (20, "Sunlit Reef");
        world.RunFrame(0.1f);

        Assert.NotEmpty(device.Corners);
        for (int i = 0; i < device.Corners.Count; i += 4)
        {
            // Between two pixels the next one below the letter is blended in.
            var (left, right) = (device.Corners[i + 3].Uv * Atlas.Side, device.Corners[i + 2].Uv * Atlas.Side);
            // Each letter has four corners, the last two of them on its lower edge. A Uv.Y of 0.5
            // means row 1024, and that row must be empty across the letter's width.
            for (int x = (int)left.X; x < right.X; x++)
                Assert.Equal(0, device.Pixels[(int)left.Y * Atlas.Side + x]);
        }
    }

    /// <summary>Keeps the picture with all letters.</summary>
    sealed class Atlas : EmptyDrawingDevice, IDrawingDevice
    {
        public const int Side = 2048;

        public ushort[] Pixels { get; } = new ushort[Side * Side];

        /// <summary>How often its first corner was painted.</summary>
        public int Beginnings { get; private set; }

        public List<Vertex> Corners { get; } = [];

        void IDrawingDevice.UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels)
        {
            Beginnings += (x, y) == (0, 0) ? 1 : 0;
            // The rows come without gaps, while those of the picture are 2048 apart, so they are
            // copied one by one.
            for (int row = 0; row < height; row++)
                pixels.Slice(row * width, width).CopyTo(Pixels.AsSpan((y + row) * Side + x));
        }

        /// <summary>
        /// Clearing here leaves only the corners of the latest view, so the large letters are not
        /// checked.
        /// </summary>
        public override void Begin(in View view) => Corners.Clear();

        public override void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip) => Corners.AddRange(vertices);
    }
}
