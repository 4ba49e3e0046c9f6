using System.Numerics;

namespace Oxnyl.Server;

/// <summary>One fish of those that are to set out together.</summary>
readonly record struct Swimmer(Species Species, Course Course, float Speed);

/// <summary>Thinks up who swims with whom, and which way.</summary>
/// <param name="others">The fish that swim already.</param>
sealed class Shoals(Random chance, IReadOnlyList<Fish> others)
{
    /// <summary>A shoal, a pair or a loner, as suits the kind.</summary>
    public IEnumerable<Swimmer> Of(Species species)
    {
        int count = !species.IsSmall ? 1 : species.Mean switch
        {
            <= 3 => chance.Next(4, 8),
            <= 5 => chance.Next(3, 6),
            <= 12 => chance.Next(2, 4),
            _ => chance.Next(1, 3),
        };
        float speed = species.Speed * chance.Between(0.85f, 1.15f);
        var course = FreeCrossing(species, speed);
        bool isFile = count > 2 && chance.Next(2) == 0;
        float size = 1 + 0.045f * (float)species.Mean;
        for (int i = 0; i < count; i++)
        {
            // One behind the other, or in a loose wedge.
            int rank = (i + 1) / 2, side = i % 2 * 2 - 1;
            yield return new Swimmer(species, isFile
                ? course.Following(chance.Between(-0.15f, 0.15f), i * 1.35f * size)
                : course.Following(side * rank * size * chance.Between(0.7f, 1), rank * size * chance.Between(0.8f, 1.2f)), speed);
        }
    }

    /// <summary>A boss comes in from a side and goes twice round the pond, in a figure of eight.</summary>
    public Swimmer Boss(Species species)
    {
        int side = chance.Side(), turn = chance.Side();
        float edge = Pond.Reach.X + species.Row.Radius - 1.5f;
        var course = new Course(Pond.Middle + new Vector2(-side * edge, side * turn * 3), side * 90,
            new Leg(edge + 4), Leg.Arc(3, turn * 225), new Leg(6), Leg.Arc(3, -turn * 225));
        return new Swimmer(species, course, species.Speed * 1.4f);
    }

    /// <summary>A show of some forty small fish, of three kinds, around a large one.</summary>
    public IEnumerable<Swimmer> Formation(int number, Species[] small, Species large) => (number % 4) switch
    {
        0 => Escort(small, large),
        1 => Carousel(small, large),
        2 => Braid(small, large),
        _ => Arrows(small, large),
    };

    /// <summary>Of some crossings, the one that leads longest through water that is seen and empty: chance alone makes heaps and gaps.</summary>
    Course FreeCrossing(Species species, float speed)
    {
        const int Tries = 10, Steps = 9;
        const float Seconds = 2, Room = 4;
        var taken = others.Select(fish => fish.Ahead(Seconds, Steps)).ToList();
        return Enumerable.Range(0, Tries).Select(_ => Crossing(species))
            .MaxBy(course => course.Ahead(course.Start, 0, speed * Seconds, Steps).Select(Freedom).Sum())!;

        float Freedom(Vector2 place, int step) =>
            Pond.Shows(place) ? taken.Aggregate(Room, (least, other) => MathF.Min(least, Vector2.Distance(place, other[step]))) : 0;
    }

    /// <summary>From beyond an edge into the pond, and on with two bends.</summary>
    Course Crossing(Species species)
    {
        var start = (Pond.Reach + new Vector2(species.Row.Radius)) * (chance.Next(4) == 0
            ? new Vector2(chance.Between(-0.8f, 0.8f), chance.Side())
            : new Vector2(chance.Side(), chance.Between(-0.9f, 0.9f)));
        var way = new Vector2(chance.Between(-6, 6), chance.Between(-5, 5)) - start;
        float bend = chance.Side() * chance.Between(30, 95), radius = 3 + species.Row.Radius;
        return new Course(Pond.Middle + start, Course.HeadingOf(way),
            new Leg(way.Length() * chance.Between(0.4f, 0.9f)),
            Leg.Arc(radius * chance.Between(1, 2), bend),
            Leg.Arc(radius * chance.Between(1, 2), -bend * chance.Between(-0.6f, 1.3f)));
    }

    /// <summary>Two rings carry the large one across.</summary>
    IEnumerable<Swimmer> Escort(Species[] small, Species large)
    {
        var course = Straight(chance.Side());
        yield return new Swimmer(large, course.Following(0, 5), 1.25f);
        foreach (var (species, count, radius) in new[] { (small[1], 13, 3.2f), (small[0], 24, 5) })
        {
            for (int i = 0; i < count; i++)
            {
                var offset = Course.Direction(360f * i / count) * radius;
                yield return new Swimmer(species, course.Following(offset.X, 5 + offset.Y), 1.25f);
            }
        }
    }

    /// <summary>Rings appear in the middle, wheel against each other and fly apart.</summary>
    static IEnumerable<Swimmer> Carousel(Species[] small, Species large)
    {
        const float Seconds = 15;
        var rings = new[] { (large, 1, 0.9f, 0.5f), (small[2], 8, 3.1f, -1.1f), (small[1], 13, 4.4f, 1.3f), (small[0], 20, 5.6f, -1.5f) };
        foreach (var (species, count, radius, speed) in rings)
        {
            for (int i = 0; i < count; i++)
            {
                float angle = 360f * i / count, turn = float.RadiansToDegrees(speed * Seconds / radius);
                var course = new Course(Pond.Middle + Course.Direction(angle) * radius, angle + MathF.Sign(speed) * 90, Leg.Arc(radius, turn));
                yield return new Swimmer(species, course, MathF.Abs(speed));
            }
        }
    }

    /// <summary>Two files wind through each other, and the large one comes last.</summary>
    IEnumerable<Swimmer> Braid(Species[] small, Species large)
    {
        var course = Straight(chance.Side());
        yield return new Swimmer(large, course.Following(0, 16), 1.4f);
        for (int side = -1; side <= 1; side += 2)
        {
            Leg[] legs = [Leg.Arc(4.5f, -side * 75), Leg.Arc(4.5f, side * 150), Leg.Arc(4.5f, -side * 150), Leg.Arc(4.5f, side * 75)];
            for (int i = 0; i < 18; i++)
                yield return new Swimmer(small[side < 0 ? 0 : 1], (course with { Legs = legs }).Following(side * 3.3f, i * 1.4f), 1.9f);
        }
    }

    /// <summary>Three wedges, each of richer fish than the one before it.</summary>
    IEnumerable<Swimmer> Arrows(Species[] small, Species large)
    {
        var course = Straight(chance.Side());
        yield return new Swimmer(large, course.Following(0, 13), 1.4f);
        for (int wedge = 0; wedge < small.Length; wedge++)
        {
            for (int rank = wedge - 7; rank <= 7 - wedge; rank++)
                yield return new Swimmer(small[wedge], course.Following(rank * (0.75f + 0.1f * wedge), wedge * 3.8f + Math.Abs(rank) * 0.8f), 1.4f);
        }
    }

    static Course Straight(int side) => new(Pond.Middle - new Vector2(side * (Pond.Reach.X + 1), 0), side * 90);
}
