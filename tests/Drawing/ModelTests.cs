/*
 * Checks how model recipes are read, turned into meshes and handed to the drawing device. `Show`
 * sets up a camera and a model and runs one frame, after which `RecordingDevice` holds the meshes,
 * pixels and looks that the world passed to it. The tests then change the scene, run further
 * frames and compare the records, so no real drawing takes place.
 */
using System.Numerics;
using System.Text;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class ModelTests : IDisposable
{
    readonly RecordingDevice _device = new();
    readonly World _world;

    public ModelTests() => _world = new World(drawing: _device);

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData("ring 1 0 0 0\nring 0 0.5 0.5\n", 2, "something is missing behind \"0.5\"")]
    [InlineData("# a fish\n\nback red\n", 3, "\"red\" is not a colour like #ffd451")]
    [InlineData("ball #fff #fff 1 sqare 1\n", 1, "\"sqare\" is not known here")]
    [InlineData("wing 1\n", 1, "\"wing\" is not known in a model")]
    [InlineData("ring 1 0 0 0\nring 0 1 1 1\n", 2, "a body needs three rings or more")]
    [InlineData("", 0, "the model is empty")]
    public void A_fault_in_a_recipe_is_named_with_its_line(string text, int line, string message)
    {
        var fault = Assert.Throws<ContentException>(() => Model.Check(Encoding.UTF8.GetBytes(text)));
        Assert.Equal((line, message), (fault.Line, fault.Message));
    }

    [Theory]
    [InlineData("ball #fff #fff 1")]
    [InlineData("turned #fff #fff 0,1 1,0 0,-1")]
    [InlineData("tube #fff #fff 0.5 0.5 0,-1,0 0,1,0")]
    [InlineData("ring 1 0 0 0\nring 0 1 1 1\nring -1 0 0 0")]
    public void Solids_face_outwards_and_their_line_faces_inwards(string text)
    {
        Show(text);
        var (vertices, indices) = _device.Meshes.Single();
        int outside = 0, line = 0;
        for (int i = 0; i < indices.Length; i += 3)
        {
            var (a, b, c) = (vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]);
            // The shapes lie around the origin, so a triangle faces outwards when its normal
            // points the same way as the sum of its corners. Triangles with hardly any volume
            // towards the origin have no clear side and are skipped.
            float outwards = Vector3.Dot(Vector3.Cross(b.Position - a.Position, c.Position - a.Position), a.Position + b.Position + c.Position);
            if (MathF.Abs(outwards) < 1e-4f)
                continue;
            // Vertices with an `Outline` above 0 belong to the line, a second shell wound the
            // other way round. The counts below must match, since each face of the solid has its
            // counterpart there.
            Assert.Equal(a.Outline > 0, outwards < 0);
            _ = a.Outline > 0 ? line++ : outside++;
        }
        Assert.True(outside > 50 && line == outside);
    }

    [Fact]
    public void Fins_of_a_small_fish_have_their_line_painted_at_the_edge()
    {
        // Without a graphics card the line of a small fin is painted into its texture, so this
        // test looks at pixels and not at a second shell.
        _device.HasGraphicsCard = false;
        var fish = Show("outline #402000 0.02\nring 1 0 0 0\nring 0 0.3 0.3 0.3\nring -1 0 0 0\nfin #ff8040 #ff8040 0.2,0.3 -0.2,0.3 0.2,0.6 -0.2,0.6");
        fish.Transform.LocalScale = new Vector3(0.1f);
        _world.RunFrame(0.1f);
        // The fin is found by its colour: #ff8040 is 255, 128, 64, which makes 1, 0.502 and 0.251
        // as shares of 255.
        var fin = _device.Meshes[^1].Vertices.Where(vertex => vertex.Color == new Color(1, 0.502f, 0.251f).ToBytes()).ToArray();
        Assert.Equal(28, fin.Length);
        foreach (var vertex in fin)
        {
            uint pixel = _device.Pixels[(int)(vertex.Uv.Y * 248) * 256 + (int)(vertex.Uv.X * 256)];
            // The fin reaches from y 0.3 at the body to 0.6, and from z -0.2 to 0.2. Its upper
            // edge and both ends carry the line, the root between them does not. The line colour
            // #402000 has a red of 0x40, the 64 in the lowest byte.
            Assert.Equal(vertex.Position.Y > 0.5f || MathF.Abs(vertex.Position.Z) > 0.19f, (pixel & 255) == 64);
        }
    }

    [Fact]
    public void The_line_of_a_small_fish_also_runs_along_the_outer_rims_of_its_forked_tail()
    {
        _device.HasGraphicsCard = false;
        var fish = Show("outline #402000 0.03\nfin #ff8040 #ff8040 -0.6,0.08 -0.6,-0.08 -0.66,0.1 -1,0.32 -0.9,0.1 -0.86,0 -0.9,-0.1 -1,-0.32 -0.66,-0.1");
        fish.Transform.LocalScale = new Vector3(0.1f);
        _world.RunFrame(0.1f);
        // On either side of the tail the line must show near the outer rim and be absent further
        // in.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            Assert.True(IsLine(new Vector2(-0.76f, side * 0.203f)));
            Assert.False(IsLine(new Vector2(-0.76f, side * 0.1f)));
        }

        // What is painted at a place z, y of the fin.
        bool IsLine(Vector2 place)
        {
            var (vertices, indices) = _device.Meshes[^1];
            for (int i = 0; i < indices.Length; i += 3)
            {
                var (a, b, c) = (vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]);
                // Each weight is the share of the triangle opposite one corner. Dividing by the
                // whole area makes them add up to 1 and cancels the winding, so inside the
                // triangle none is negative.
                var parts = new Vector3(Area(place, b, c), Area(place, c, a), Area(place, a, b)) / Area(new Vector2(a.Position.Z, a.Position.Y), b, c);
                if (parts.X < 0 || parts.Y < 0 || parts.Z < 0)
                    continue;
                // The same weights mix the corners' texture coordinates, which lead to the pixel
                // painted at this place.
                var uv = a.Uv * parts.X + b.Uv * parts.Y + c.Uv * parts.Z;
                return (_device.Pixels[(int)(uv.Y * 248) * 256 + (int)(uv.X * 256)] & 255) == 64;
            }
            return false;
        }

        // Twice the signed area; the factor cancels when one area is divided by another.
        static float Area(Vector2 from, MeshVertex b, MeshVertex c) =>
            (b.Position.Z - from.X) * (c.Position.Y - from.Y) - (b.Position.Y - from.Y) * (c.Position.Z - from.X);
    }

    [Fact]
    public void A_model_out_of_sight_is_not_drawn()
    {
        var visual = Show("ball #fff #fff 1");
        // `Drawn` adds up over all frames: it stays at 1 while the ball is far away and rises to 2
        // when it is back at the edge.
        Assert.Equal(1, _device.Drawn);
        visual.Transform.Position = new Vector3(1500, 1500, 1500);
        _world.RunFrame(0.1f);
        Assert.Equal(1, _device.Drawn);
        visual.Transform.Position = new Vector3(5.5f, 0, 0);
        _world.RunFrame(0.1f);
        Assert.Equal(2, _device.Drawn);
    }

    [Theory]
    [InlineData("ball #fff #fff 1", 0, false)]
    [InlineData("ball #fff #fff 1", 0.1f, true)]
    [InlineData("ring 1 0 0 0\nring 0 1 1 1\nring -1 0 0 0", 0, true)]
    public void Only_creatures_and_what_sways_ever_move_by_themselves(string recipe, float sway, bool moves)
    {
        Show(recipe).Sway = sway;
        _world.RunFrame(0.1f);
        // Two frames are compared after `Sway` is set. The body made of rings has to move even
        // with a sway of 0, the ball must not.
        var before = _device.Look.Motion;
        _world.RunFrame(0.1f);
        Assert.Equal(moves, before != _device.Look.Motion);
    }

    [Fact]
    public void In_the_interface_a_later_model_lies_in_front_of_an_earlier_one_whatever_their_places()
    {
        var first = Show("ball #fff #fff 1", testsDepth: false);
        var second = new SceneObject("second").AddComponent<ModelVisual>();
        second.Model = first.Model;
        // By their places the first model is nearer to the camera at z -10. As the camera does not
        // test depth, the order of drawing has to decide instead.
        first.Transform.Position = new Vector3(0, 0, -3);
        second.Transform.Position = new Vector3(0, 0, 3);
        // Drops the range recorded when `Show` ran its frame, so that index 0 is the first model
        // and index 1 the second.
        _device.Depths.Clear();
        _world.RunFrame(0.1f);
        var (far, near) = (_device.Depths[0], _device.Depths[1]);
        Assert.True(near.Max < far.Min && far.Max < 0, $"{far} {near}");
    }

    [Fact]
    public void Fog_covers_a_solid_by_its_distance_and_a_gamma_lifts_the_light()
    {
        Show("ball #fff #fff 1");
        // The camera is 10 away from the ball, so the fog covers (10 - 5) / (25 - 5) = 0.25 of it,
        // the last part of `Flash`.
        var fog = new SceneObject("fog").AddComponent<Fog>();
        (fog.Color, fog.Near, fog.Far) = (new Color(0, 0, 1), 5, 25);
        // An intensity of 0.25 under a gamma of 2 becomes the square root, 0.5.
        _world.Drawing.Sun = new SceneObject("sun").AddComponent<Light>();
        (_world.Drawing.Sun.Intensity, _world.Drawing.Sun.Gamma) = (0.25f, 2);
        _world.RunFrame(0.1f);
        Assert.True(Vector4.Distance(new Vector4(0, 0, 1, 0.25f), _device.Look.Flash) < 0.01f, $"{_device.Look.Flash}");
        Assert.Equal(0.5f, _device.Look.Tint.X, 0.001f);
        fog.Enabled = false;
        _world.RunFrame(0.1f);
        Assert.Equal(0, _device.Look.Flash.W);
    }

    /// <summary>
    /// The frame at the end makes the device receive the mesh, so callers can look at the records
    /// at once. A later change to the model needs another `RunFrame`.
    /// </summary>
    ModelVisual Show(string recipe, bool testsDepth = true)
    {
        var camera = new SceneObject("camera").AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.TestsDepth = testsDepth;
        camera.Transform.Position = new Vector3(0, 0, -10);
        var visual = new SceneObject("model").AddComponent<ModelVisual>();
        visual.Model = new Model("test", Encoding.UTF8.GetBytes(recipe));
        _world.RunFrame(0.1f);
        return visual;
    }

    /// <summary>Keeps what it is given in place of drawing it.</summary>
    sealed class RecordingDevice : IDrawingDevice
    {
        Matrix4x4 _viewProjection;

        public List<(MeshVertex[] Vertices, ushort[] Indices)> Meshes { get; } = [];

        public List<(float Min, float Max)> Depths { get; } = [];

        public MeshLook Look { get; private set; }

        public int Drawn { get; private set; }

        public bool HasGraphicsCard { get; set; } = true;

        public Vector2 Size => new(800, 800);

        public uint[] Pixels { get; private set; } = [];

        /// <summary>
        /// Keeps the last texture alone; an earlier one is overwritten.
        /// </summary>
        public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall)
        {
            Pixels = pixels.ToArray();
            return 1;
        }

        public void DestroyTexture(int texture) { }

        public void Begin(in View view) => _viewProjection = view.ViewProjection;

        public void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip) { }

        public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<ushort> indices)
        {
            Meshes.Add((vertices.ToArray(), indices.ToArray()));
            // Numbers begin at 1, hence the `mesh - 1` in `DrawMesh`. Destroyed meshes stay in the
            // list, so that numbers given out keep their meaning.
            return Meshes.Count;
        }

        public void DestroyMesh(int mesh) { }

        public void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip)
        {
            Drawn++;
            Look = look;
            // Repeats what becomes of a vertex's depth: into the view, then scaled and shifted by
            // the look. It does without a division by W, which is 1 for the orthographic camera
            // used here.
            var (factor, summand) = (look.Depth.X, look.Depth.Y);
            var toView = look.ToWorld * _viewProjection;
            var depths = Meshes[mesh - 1].Vertices.Select(v => Vector4.Transform(v.Position, toView).Z * factor + summand).ToArray();
            Depths.Add((depths.Min(), depths.Max()));
        }
    }
}
