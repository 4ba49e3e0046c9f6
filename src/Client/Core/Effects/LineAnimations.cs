/*
 * Animates the picture of a line in two ways over one shared timer. The base class finds the Line
 * in OnCreated, takes points from callers and counts currentFrame round in OnFrame; subclasses
 * give the number of frames and apply one in Show. One swaps sprites, the other picks a frame
 * within a single picture. LineRendererSwitch only holds values and takes no part in this.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A line through points that others set, whose picture changes while it is shown.</summary>
public abstract class LineAnimation : Component, IFrameStep
{
    float animationTimer;

    /// <summary>Seconds from one frame to the next.</summary>
    [Setting]
    public float AnimationPlaybackSpeed { get; set; } = 0.25f;

    protected Line? myLineRenderer { get; private set; }

    protected int currentFrame { get; set; }

    protected abstract int numberOfAnimationFrames { get; }

    public void SetAllPositions(Vector3[] points)
    {
        if (myLineRenderer.Exists())
            myLineRenderer.Points = [.. points];
    }

    public void AddPosition(Vector3 point)
    {
        if (!myLineRenderer.Exists())
            return;
        // The count grows first so that the new last index exists: with two points it becomes 3,
        // and the point goes to index 2.
        myLineRenderer.PointCount++;
        myLineRenderer.SetPoint(myLineRenderer.PointCount - 1, point);
    }

    public void ClearAllPosition()
    {
        if (myLineRenderer.Exists())
            myLineRenderer.PointCount = 0;
    }

    public void SetAnimationPlaybackSpeed(float seconds) => AnimationPlaybackSpeed = seconds;

    public void OnFrame()
    {
        if (myLineRenderer is not { Enabled: true, IsDestroyed: false } line)
            return;
        if (animationTimer < AnimationPlaybackSpeed)
        {
            animationTimer += World.Current.Time.Delta;
            return;
        }
        animationTimer = 0;
        // Zero frames would make the remainder below divide by zero. A line without points keeps
        // its frame until it has some.
        if (numberOfAnimationFrames == 0 || line.PointCount == 0)
            return;
        currentFrame = (currentFrame + 1) % numberOfAnimationFrames;
        Show(line, currentFrame);
    }

    protected abstract void Show(Line line, int frame);

    protected override void OnCreated() => myLineRenderer = Object.GetComponent<Line>();
}

/// <summary>Changes whole pictures.</summary>
public sealed class LineRendererAnim : LineAnimation
{
    [Setting]
    public Sprite[] AnimationTextures { get; set; } = [];

    /// <summary>
    /// An empty array gives 0, at which OnFrame stops before Show can index into it.
    /// </summary>
    protected override int numberOfAnimationFrames => AnimationTextures.Length;

    protected override void Show(Line line, int frame) => line.Sprite = AnimationTextures[frame];
}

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
        // The base finds the line that is set up below, so it must run first.
        base.OnCreated();
        // Counting goes on from here: with 4 frames and a start of 3, the first change shows frame
        // 0.
        currentFrame = startIndex;
        if (myLineRenderer.Exists())
            (myLineRenderer.Frames, myLineRenderer.Frame) = (TexNum, startIndex);
    }
}

/// <summary>Settings that old effects carry.</summary>
public sealed class LineRendererSwitch : Component
{
    [Setting]
    public int vCount { get; set; } = 5;

    [Setting]
    public float vAnimSpeed { get; set; } = 30;
}
