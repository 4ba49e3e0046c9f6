using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Goes through the frames of one picture, which lie one below the other.</summary>
public sealed class NewLineRendererAnim : LineAnimation
{
    [Setting]
    public int TexNum { get; set; } = 4;

    /// <summary>The frame before the first change.</summary>
    [Setting]
    public int startIndex { get; set; }

    protected override int numberOfAnimationFrames => TexNum;

    protected override void Show(Line line, int frame) => line.Frame = frame;

    protected override void OnCreated()
    {
        base.OnCreated();
        currentFrame = startIndex;
        if (myLineRenderer.Exists())
            (myLineRenderer.Frames, myLineRenderer.Frame) = (TexNum, startIndex);
    }
}
