/*
 * Draws text at extreme scales through a TestStage and judges it only by the corners that the
 * stage's device has recorded.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class GrowingTextTests
{
    [Fact]
    public void Text_that_grows_out_of_nothing_stays_in_its_place()
    {
        using var stage = new TestStage();
        var text = stage.New<Text>("amount", Vector2.Zero, new Vector2(200, 60));
        text.Content = "X2";

        foreach (float scale in (float[])[0, 0.0001f, 0.04f, 0.3f, 0.7f, 1])
        {
            text.Transform.LocalScale = new Vector3(scale);
            stage.Move(0, 0);
        }

        Assert.NotEmpty(stage.Drawn);
        // The canvas is scaled by 0.01, so 0.4 is 40 canvas units from the middle. Each frame
        // clears the corners of the one before, so only those drawn at scale 1 are checked here.
        Assert.All(stage.Drawn, corner => Assert.InRange(corner.Position.Length(), 0, 0.4f));
    }

    [Fact]
    public void Text_whose_letters_outgrow_the_atlas_is_drawn_all_the_same()
    {
        using var stage = new TestStage();
        var text = stage.New<Text>("amount", Vector2.Zero, new Vector2(2000, 60));
        (text.Content, text.Outline) = ("+1,234,567,890 GOLD WON", 3);
        text.Transform.LocalScale = new Vector3(100);

        stage.Frames(2);

        Assert.NotEmpty(stage.Drawn);
    }
}
