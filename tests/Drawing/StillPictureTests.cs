/*
 * Checks that StillPictures, wrapped round a window, replaces drawing that stays the same by one
 * picture, and goes back to the single textures as soon as something changes. The test draws the
 * same frame until it rests, applies one change and draws once more. A nested device stands for
 * the window and keeps the textures shown and the pictures alive. Changes stay in force in later
 * rounds, so each round first has to rest again.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class StillPictureTests
{
    const int Skin = 1000;

    [Fact]
    public void What_rests_is_shown_from_one_picture_until_any_part_of_it_changes()
    {
        var window = new Window();
        IDrawingDevice drawing = new StillPictures(window);
        var view = new View(new Rect(0, 0, 640, 360), Matrix4x4.Identity, null, TestsDepth: false);
        Vertex[] corners = [new(new(-1, -1, 0), default, 1), new(new(1, -1, 0), default, 1), new(new(1, 1, 0), default, 1)];
        Rect? clip = null;
        Action[] changes =
        [
            () => corners[2].Color++,
            () => clip = new Rect(0, 0, 300, 300),
            () => view = view with { Pixels = new Rect(0, 0, 800, 450) },
            () => drawing.UpdateGreyTexture(Skin, 0, 0, 1, 1, [1]),
            () => drawing.Begin(view with { Target = Skin }),
            // Another picture has its number now.
            () => drawing.DestroyTexture(Skin),
        ];
        foreach (var change in changes)
        {
            // These frames write to Skin at x = 8 and must come to rest all the same, while the
            // change that writes at 0, 0 must end the rest.
            for (int i = 0; i < 2 * StillPictures.Rest; i++)
                DrawFrame();
            Assert.Equal(window.Pictures, window.Shown);
            Assert.Single(window.Pictures);
            change();
            DrawFrame();
            // Four triangles from the loop and the one with the corners make five.
            Assert.Equal([Skin, Skin, Skin, Skin, Skin], window.Shown);
            Assert.Empty(window.Pictures);
        }

        void DrawFrame()
        {
            window.Shown.Clear();
            // A letter for some other text.
            drawing.UpdateGreyTexture(Skin, 8, 0, 1, 1, [1]);
            drawing.Begin(view);
            for (int i = 0; i < 4; i++)
                drawing.DrawTriangles([new(new(i, 0, 0), default, 1), default, default], [0, 1, 2], Skin, null);
            drawing.DrawTriangles(corners, [0, 1, 2], Skin, clip);
            drawing.End();
        }
    }

    /// <summary>Remembers the textures that it shows, and which of them are pictures that were drawn into.</summary>
    sealed class Window : EmptyDrawingDevice, IDrawingDevice
    {
        int _target;

        public List<int> Shown { get; } = [];

        public List<int> Pictures { get; } = [];

        int IDrawingDevice.CreateTarget(int width, int height, bool isFlat)
        {
            Pictures.Add(CreateTexture(width, height, default, smoothWhenSmall: false));
            return Pictures[^1];
        }

        /// <summary>
        /// List.Remove ignores a number that it does not hold, so destroying Skin leaves the list
        /// as it is.
        /// </summary>
        void IDrawingDevice.DestroyTexture(int texture) => Pictures.Remove(texture);

        public override void Begin(in View view) => _target = view.Target;

        public override void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
        {
            // What goes into a picture has a target other than 0 and does not count as shown.
            if (_target == 0)
                Shown.Add(texture);
        }
    }
}
