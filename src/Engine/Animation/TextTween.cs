/*
 * Three tweens write to a text: one uncovers its letters, two put a running number in its content.
 * Their start values come in through the constructor, so Begin has nothing to read.
 */
using System.Globalization;

namespace Oxnyl.Engine;

sealed class TypeTween(Text text, float seconds) : Tween(text, seconds)
{
    private protected override void Begin() { }

    private protected override void Apply(float way) => text.VisibleLetters = way >= 1 ? int.MaxValue : (int)(text.LetterCount * way);
}

sealed class CountTween(Text text, long from, long to, float seconds) : Tween(text, seconds)
{
    long? _shown;

    private protected override void Begin() { }

    private protected override void Apply(float way)
    {
        long value = way >= 1 ? to : from + (long)((to - (double)from) * way);
        // _shown starts as null, so the first value is written even when it is 0.
        if (value == _shown)
            return;
        _shown = value;
        text.Content = value.ToString(CultureInfo.InvariantCulture);
    }
}

sealed class DecimalCountTween(Text text, double from, double to, float seconds) : Tween(text, seconds)
{
    private protected override void Begin() { }

    private protected override void Apply(float way)
    {
        // Floor goes down for negative numbers too: -0.125 becomes -0.13.
        double value = way >= 1 ? to : Math.Floor((from + (to - from) * way) * 100) / 100;
        text.Content = value.ToString(CultureInfo.InvariantCulture);
    }
}
