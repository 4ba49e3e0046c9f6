/*
 * Checks small engine helpers with a bare World and no client: render layers, two hit tests, the
 * lightning line and the text gradient. Each test builds the few scene objects or points it needs
 * and compares the result with values worked out by hand. GameTypes.Register runs in the
 * constructor, before a test adds components. Frames are run just for the lightning, as the other
 * helpers give their result at once.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Tests.Core;

public sealed class EngineToolsTests : IDisposable
{
    readonly World _world = new();

    public EngineToolsTests() => GameTypes.Register();

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// An important unit has its parts on Player whatever their tag. For the others the tag
    /// decides, and a lesser unit lowers the result: EffectL1 gives RenderLevel1 on a normal unit
    /// but MiniMap on an insignificant one.
    /// </summary>
    [Theory]
    [InlineData(ZqPOILevel.Important, "", "Player")]
    [InlineData(ZqPOILevel.Important, "EffectL2", "Player")]
    [InlineData(ZqPOILevel.Normal, "EffectL0", "Effect")]
    [InlineData(ZqPOILevel.Normal, "EffectL1", "RenderLevel1")]
    [InlineData(ZqPOILevel.Normal, "EffectL2", "MiniMap")]
    [InlineData(ZqPOILevel.Normal, "", "Role")]
    [InlineData(ZqPOILevel.Insignificant, "EffectL1", "MiniMap")]
    public void An_effect_shows_as_much_as_its_unit_deserves(ZqPOILevel level, string tag, string layer)
    {
        var root = new SceneObject("effect") { Layer = ZqLayerMask.RoleLayer };
        var part = new SceneObject("part", root.Transform) { Layer = ZqLayerMask.RoleLayer, Tag = tag };
        ZqEngineTools.SetEffectRenderLayerRecursive(root, level);
        Assert.Equal(layer, Layers.Name(part.Layer));
    }

    [Theory]
    [InlineData(4, 5, true)]
    [InlineData(5, 5, true)]
    [InlineData(5.1f, 5, false)]
    [InlineData(2, 6.1f, false)]
    public void A_box_holds_what_is_above_it_up_to_its_edges(float x, float z, bool isInside)
    {
        var box = new SceneObject("box").AddComponent<BoxShape>();
        // The box reaches from 1 to 5 in x and from 4 to 6 in z. So x = 5 is just inside, while x
        // = 5.1 and z = 6.1 are outside. The height of 100 shows that y plays no part.
        box.Transform.Position = new Vector3(3, 0, 5);
        (box.Center, box.Size) = (new Vector3(0, 1, 0), new Vector3(4, 2, 2));
        Assert.Equal(isInside, ZqEngineTools.IsBoxRect(box, new Vector3(x, 100, z)));
    }

    [Fact]
    public void A_point_lies_in_a_hollow_shape_or_beside_it()
    {
        // The corner (2, 1) cuts a notch into the top of the square. At x = 2 the shape ends at y
        // = 1, so (2, 3) lies in the notch and outside. At x = 0.5 it reaches up to 3.25, so (0.5,
        // 2) is inside, and its z of 9 is ignored. An empty shape contains nothing.
        List<Vector3> shape = [new(0, 0, 0), new(4, 0, 0), new(4, 4, 0), new(2, 1, 0), new(0, 4, 0)];
        Assert.True(NetBattleCheck.PolygonIsContainPoint(new Vector3(0.5f, 2, 9), shape));
        Assert.False(NetBattleCheck.PolygonIsContainPoint(new Vector3(2, 3, 0), shape));
        Assert.False(NetBattleCheck.PolygonIsContainPoint(Vector3.Zero, []));
    }

    [Fact]
    public void A_flash_follows_its_ends_and_steps_through_its_frames()
    {
        var root = new SceneObject("flash");
        var line = new SceneObject("bolt", root.Transform).AddComponent<Line>();
        var flash = root.AddComponent<LightningAnim>();
        flash.render = line;
        var (from, to) = (new SceneObject("from").Transform, new SceneObject("to").Transform);
        to.Position = new Vector3(2.5f, 0, 0);
        flash.SetPosition(from, to);
        // There is a point for each whole unit of the distance and one at the very end, which
        // gives 0, 1, 2 and 2.5.
        Assert.Equal([0, 1, 2, 2.5f], line.Points.Select(point => point.X));
        to.Position = new Vector3(0, 0.5f, 0);
        var frames = new List<int>();
        for (int i = 0; i < 6; i++)
        {
            _world.RunFrame(0.04f);
            frames.Add(line.Frame);
        }
        // The end was moved after SetPosition, so the line must read the positions anew while
        // frames run.
        Assert.Equal(to.Position, line.Points[^1]);
        // Each run of 0.04 seconds moves on by one picture, and after picture 4 it begins again at
        // 0.
        Assert.Equal([1, 2, 3, 4, 0, 1], frames);
    }

    [Fact]
    public void A_gradient_bends_at_its_centre()
    {
        var text = new SceneObject("text", rect: true).AddComponent<Text>();
        var gradient = text.Object.AddComponent<NylGradualColor>();
        (gradient.topColor, gradient.bottomColor, gradient.center) = (Color.White, Color.Black, 0.25f);
        // Half of the blend is reached at the centre, 0.25, and each side is linear. Below it,
        // 0.125 is half way to the centre and gives 0.25. Above it, 0.625 is half way from the
        // centre to the top and gives 0.75.
        Assert.Equal([0, 0.25f, 0.5f, 0.75f, 1], new[] { 0, 0.125f, 0.25f, 0.625f, 1 }.Select(height => text.ColorAt!(height).R));
        gradient.Enabled = false;
        Assert.Null(text.ColorAt);
    }
}
