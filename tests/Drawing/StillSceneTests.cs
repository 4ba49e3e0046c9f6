/*
 * Checks how StillScene splits a scene with a backdrop: what rests goes into a picture with which
 * the window then starts, and the remainder is drawn on top in each frame. The first test lets the
 * scene rest, changes one thing and compares what reached the window; the second makes sure that a
 * scene without a backdrop keeps its order. A nested device writes down the window's start and the
 * drawing after it as words, and counts the pictures not yet destroyed.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class StillSceneTests
{
    const int Rock = 1, Fish = 2, Statue = 3, Skin = 1000;

    [Fact]
    public void What_rests_in_a_scene_is_drawn_once_until_any_part_of_it_changes()
    {
        var window = new Window();
        IDrawingDevice drawing = new StillScene(window);
        var view = new View(new Rect(0, 0, 640, 360), Matrix4x4.Identity, Color.Black, TestsDepth: true);
        var rock = new MeshLook { Tint = Vector4.One };
        var fish = new MeshLook { Tint = Vector4.One, Motion = Vector4.One };
        Vertex[] water = [new(new(-1, -1, 0), default, 1), new(new(1, -1, 0), default, 1), new(new(1, 1, 0), default, 1)];
        bool hasRock = true;
        Action[] changes =
        [
            () => water[2].Color++,
            () => rock.ToWorld.M41++,
            () => hasRock = false,
            () => view = view with { Pixels = new Rect(0, 0, 800, 450) },
        ];
        foreach (var change in changes)
        {
            for (int i = 0; i < 2 * StillScene.Rest; i++)
                DrawFrame();
            // Rock and water are in the picture. The fish stays out because its motion differs in
            // each frame, and so does the statue, which has the rock's look but is drawn with a
            // texture.
            Assert.Equal(["picture", "solid 2", "solid 3"], window.Shown);
            change();
            DrawFrame();
            // The third change takes the rock away for good, so the fourth round expects the scene
            // without it as well.
            Assert.Equal(hasRock ? ["cleared", "solid 1", "solid 2", "solid 3", "water"] : ["cleared", "solid 2", "solid 3", "water"], window.Shown);
            Assert.Equal(0, window.Pictures);
        }
        for (int i = 0; i < 2 * StillScene.Rest; i++)
            DrawFrame();
        // An End with no Begin since the last one is a frame without a scene. The picture made in
        // the rounds before must be given up then.
        drawing.End();
        Assert.Equal(0, window.Pictures);

        void DrawFrame()
        {
            window.Shown.Clear();
            drawing.Begin(view);
            if (hasRock)
                drawing.DrawMesh(Rock, 0, rock, null);
            fish.Motion.X++;
            drawing.DrawMesh(Fish, 0, fish, null);
            drawing.DrawMesh(Statue, Skin, rock, null);
            drawing.DrawBackdrop(water, [0, 1, 2]);
            drawing.End();
        }
    }

    [Fact]
    public void A_scene_without_a_backdrop_is_drawn_in_its_order()
    {
        var window = new Window();
        IDrawingDevice drawing = new StillScene(window);
        drawing.Begin(new View(new Rect(0, 0, 640, 360), Matrix4x4.Identity, Color.Black, TestsDepth: true));
        drawing.DrawMesh(Rock, 0, new MeshLook { Tint = Vector4.One }, null);
        // These triangles lie between two meshes and must stay there. The window calls them water,
        // as it does with any triangles.
        drawing.DrawTriangles([default, default, default], [0, 1, 2], 0, null);
        drawing.DrawMesh(Fish, 0, new MeshLook { Tint = Vector4.One }, null);
        drawing.End();
        Assert.Equal(["cleared", "solid 1", "water", "solid 2"], window.Shown);
    }

    /// <summary>Remembers how the window began, and what was drawn into it since.</summary>
    sealed class Window : EmptyDrawingDevice, IDrawingDevice
    {
        bool _isPicture;

        public List<string> Shown { get; } = [];

        public int Pictures { get; private set; }

        int IDrawingDevice.CreateStart(int width, int height)
        {
            Pictures++;
            return CreateTexture(width, height, default, smoothWhenSmall: false);
        }

        /// <summary>
        /// Counts down whatever the texture is, so the number is right only while nothing but
        /// pictures is destroyed.
        /// </summary>
        void IDrawingDevice.DestroyTexture(int texture) => Pictures--;

        public override void Begin(in View view)
        {
            _isPicture = view.Target != 0;
            // A start other than 0 means that the window begins with a finished picture instead of
            // a cleared ground.
            if (!_isPicture)
                Shown.Add(view.Start != 0 ? "picture" : "cleared");
        }

        public override void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip) => Add("water");

        void IDrawingDevice.DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip) => Add($"solid {mesh}");

        void Add(string what)
        {
            if (!_isPicture)
                Shown.Add(what);
        }
    }
}
