/*
 * Gives the line the next sprite at each step of the base's timer; the first change shows index 1,
 * if there are several.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Changes whole pictures.</summary>
public sealed class LineRendererAnim : LineAnimation
{
    [Setting]
    public Sprite[] AnimationTextures { get; set; } = [];

    protected override int numberOfAnimationFrames => AnimationTextures.Length;

    protected override void Show(Line line, int frame) => line.Sprite = AnimationTextures[frame];
}
