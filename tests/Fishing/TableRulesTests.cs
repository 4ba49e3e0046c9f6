/*
 * Checks the geometry and arithmetic of the fishing table, for the greater part by calling static
 * functions of TableRules with numbers worked out by hand. One fish outline serves the two outline
 * tests and is only read, so no test depends on another. Many cases sit just on either side of a
 * limit, so a moved limit or a changed comparison shows up at once.
 */
using System.Globalization;
using System.Numerics;
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Fishing;

public sealed class TableRulesTests
{
    /// <summary>
    /// A point is inside this rhombus when |x|/2 + |y| is below 1: (0.9, -0.5) gives 0.95 and is
    /// in, (1.1, 0.5) gives 1.05 and is out.
    /// </summary>
    static readonly FishOutline _fish = new(new(2, 0), new(0, 1), new(-2, 0), new(0, -1));

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(1.9f, 0, true)]
    [InlineData(-3, 0, false)]
    [InlineData(1.1f, 0.5f, false)]
    [InlineData(0.9f, -0.5f, true)]
    [InlineData(-1, 1, false)]
    [InlineData(-1, -1, false)]
    public void An_outline_holds_what_lies_between_its_corners(float x, float y, bool isInside) =>
        Assert.Equal(isInside, _fish.PolygonIsContainPoint(new Vector2(x, y)));

    /// <summary>
    /// Both ends of these paths lie outside the fish, so a test of the end points alone would miss
    /// the first two. The last path stops 0.1 short of the corner at (0, -1).
    /// </summary>
    [Theory]
    [InlineData(1, -2, 1, 2, true)]
    [InlineData(0, -2, 0, 2, true)]
    [InlineData(2.1f, -2, 2.1f, 2, false)]
    [InlineData(0, -3, 0, -1.1f, false)]
    public void A_bullet_does_not_jump_over_a_fish_in_a_slow_frame(float x1, float y1, float x2, float y2, bool touches) =>
        Assert.Equal(touches, _fish.Touches(new Vector2(x1, y1), new Vector2(x2, y2)));

    /// <summary>
    /// The path runs along x = 0, so the distance is the gap itself, and a gap equal to the radius
    /// still hits.
    /// </summary>
    [Theory]
    [InlineData(1.5f, true)]
    [InlineData(1.5001f, false)]
    public void A_locked_fish_is_hit_from_nearby(float distance, bool isHit) =>
        Assert.Equal(isHit, TableRules.Passes(new Vector2(0, -4), new Vector2(0, 4), new Vector2(distance, 0), 1.5f));

    [Fact]
    public void From_the_far_side_seats_change_places_diagonally()
    {
        int[] seats = [-1, 0, 1, 2, 3, 4];

        Assert.Equal(seats, seats.Select(seat => TableRules.ShownSeat(seat, false)));
        // Seats 0 to 3 become 3 - seat; -1 and 4 lie outside that range and come back unchanged.
        Assert.Equal([-1, 3, 2, 1, 0, 4], seats.Select(seat => TableRules.ShownSeat(seat, true)));
    }

    /// <summary>
    /// (-3, -4) is flattened to the horizontal on its own side. Straight down and zero have no
    /// side, so they yield the fallback passed as the second argument.
    /// </summary>
    [Theory]
    [InlineData(3, 4, 0.6f, 0.8f)]
    [InlineData(-3, -4, -1, 0)]
    [InlineData(0, -4, 0, 1)]
    [InlineData(0, 0, 0, 1)]
    public void A_gun_never_points_below_the_horizontal(float x, float y, float aimX, float aimY) =>
        Assert.Equal(new Vector2(aimX, aimY), TableRules.Aim(new Vector2(x, y), Vector2.UnitY));

    [Fact]
    public void A_bullet_turns_by_degrees_and_in_a_long_frame_wholly()
    {
        // A quarter turn is due: 1/16 second does half of it, so X equals Y, and 0.2 seconds ends
        // exactly on the target without overshooting.
        var half = TableRules.Home(Vector2.UnitY, new Vector2(5, 0), 1 / 16f);

        Assert.Equal(half.X, half.Y, 5);
        Assert.Equal(1, half.Length(), 5);
        Assert.Equal(Vector2.UnitX, TableRules.Home(Vector2.UnitY, new Vector2(5, 0), 0.2f));
    }

    [Theory]
    [InlineData(5, 3, 3)]
    [InlineData(6, 5, 5)]
    [InlineData(10, 5, 5)]
    [InlineData(11, 8, 8)]
    [InlineData(60, 8, 8)]
    [InlineData(61, 11, 14)]
    [InlineData(100, 11, 14)]
    [InlineData(101, 15, 15)]
    [InlineData(600, 15, 15)]
    [InlineData(601, 2, 2)]
    public void Richer_fish_leave_more_coins(int multiple, int least, int most) => Assert.InRange(TableRules.CoinCount(multiple), least, most);

    [Fact]
    public void A_coin_flies_without_a_leap_from_its_fish_to_its_owner()
    {
        // Starting last at from means that the first place is checked for a leap too.
        Vector2 from = new(3, 1), to = new(-8, -5), last = from;
        for (int i = 0; i <= 180; i++)
        {
            var place = TableRules.Flight(from, to, 1, i * 0.01f);
            Assert.InRange(Vector2.Distance(place, last), 0, 0.4f);
            last = place;
        }
        Assert.Equal(0, Vector2.Distance(to, last), 3);
    }

    /// <summary>
    /// The long whole numbers are 2^24 + 1 and 2^53 + 1, which float and double cannot hold. The
    /// third decimal is cut off, not rounded: .569 becomes .56.
    /// </summary>
    [Theory]
    [InlineData("0", "0")]
    [InlineData("16777217", "16,777,217")]
    [InlineData("9007199254740993", "9,007,199,254,740,993")]
    [InlineData("1234.569", "1,234.56")]
    public void Amounts_are_exact_and_grouped(string amount, string text) => Assert.Equal(text, Money.Number(decimal.Parse(amount, CultureInfo.InvariantCulture)));
}
