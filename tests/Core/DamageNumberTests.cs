/*
 * Follows a floating number from the pool to the scene and back again. Take asks for a number and
 * returns null if the callback has not run by the time the request returns, so the test first runs
 * frames until the font and a number are there. Where the number is can be told from the name of
 * its parent node.
 */
using System.Numerics;
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class DamageNumberTests
{
    [Fact]
    public void A_won_amount_is_shown_above_the_scene_and_its_text_used_again()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        game.RunUntil(() => NylGameCommon.FontDictionary.ContainsKey("CriticalFont") && Take() != null);
        NylSingle.GetSingle<NylDamagePool>()!.Push();

        var number = Take()!;
        number.GeneralGlobalGold("+250", new Vector3(30, 0, 0), NylGameCommon.FontDictionary["CriticalFont"], 1.5f);
        Assert.Equal("Follow", number.node!.Parent!.Object.Name);
        double start = game.World.Time.Now;
        game.RunUntil(() => number.node.Parent.Object.Name == "DamagePool");
        // The number was given 1.5 seconds, and the extra 0.15 leaves room for the frames in which
        // its return is noticed.
        Assert.InRange(game.World.Time.Now - start, 1.5, 1.65);
        Assert.Same(number, Take());

        // One that is called back on its way does not go on being drawn in the pool.
        number.GeneralGlobalGold("+250", Vector3.Zero, NylGameCommon.FontDictionary["CriticalFont"], 1);
        NylSingle.GetSingle<NylDamagePool>()!.Push();
        // Push comes while the number is still on its way, so its text must be fully transparent
        // at once, without another frame.
        Assert.Equal(0, number.DamageText!.Color.A);
    }

    static NylUIDamageNumber? Take()
    {
        NylUIDamageNumber? taken = null;
        NylGameCommon.CreateDamageNumber(number => taken = number);
        return taken;
    }
}
