namespace Oxnyl.Engine;

/// <summary>How a tween spreads its way over its time: "in" starts gently, "out" ends gently.</summary>
public enum Ease
{
    Linear,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InSine, OutSine, InOutSine,
    InCirc, OutCirc, InOutCirc,

    /// <summary>Draws back, or goes beyond the end, by a tenth of the way.</summary>
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce,
    InElastic, OutElastic, InOutElastic,
}

public static class Easing
{
    /// <summary>The share of the way after a share of the time; every curve starts at 0 and ends at 1.</summary>
    public static float At(Ease ease, float time)
    {
        if (ease == Ease.Linear || time is <= 0 or >= 1)
            return Math.Clamp(time, 0, 1);
        int curve = ((int)ease - 1) / 3;
        return (((int)ease - 1) % 3) switch
        {
            0 => In(curve, time),
            1 => 1 - In(curve, 1 - time),
            _ => time < 0.5f ? In(curve, time * 2) / 2 : 1 - In(curve, 2 - time * 2) / 2,
        };
    }

    static float In(int curve, float t) => curve switch
    {
        0 => t * t,
        1 => t * t * t,
        2 => 1 - MathF.Cos(t * MathF.PI / 2),
        3 => 1 - MathF.Sqrt(1 - t * t),
        4 => t * t * (2.70158f * t - 1.70158f),
        5 => 1 - OutBounce(1 - t),
        _ => -MathF.Pow(2, 10 * t - 10) * MathF.Sin((t * 10 - 10.75f) * MathF.Tau / 3),
    };

    /// <summary>Falls to 1 and bounces three times, each time a quarter as high.</summary>
    static float OutBounce(float t)
    {
        const float Fall = 2.75f;
        t *= Fall;
        var (middle, floor) = t switch { < 1 => (0f, 0f), < 2 => (1.5f, 0.75f), < 2.5f => (2.25f, 0.9375f), _ => (2.625f, 0.984375f) };
        return (t - middle) * (t - middle) + floor;
    }
}
