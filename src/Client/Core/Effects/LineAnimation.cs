/*
 * Steps a line's picture through its frames on a timer, while callers supply the points. OnCreated
 * looks up the Line on the same object, and until it finds one the point methods and OnFrame do
 * nothing. OnFrame advances currentFrame and hands it to Show, where a subclass puts that frame on
 * the line.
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

    [ForOthers]
    public void SetAllPositions(Vector3[] points)
    {
        if (myLineRenderer.Exists())
            myLineRenderer.Points = [.. points];
    }

    [ForOthers]
    public void AddPosition(Vector3 point)
    {
        if (!myLineRenderer.Exists())
            return;
        myLineRenderer.PointCount++;
        myLineRenderer.SetPoint(myLineRenderer.PointCount - 1, point);
    }

    [ForOthers]
    public void ClearAllPosition()
    {
        if (myLineRenderer.Exists())
            myLineRenderer.PointCount = 0;
    }

    [ForOthers]
    public void SetAnimationPlaybackSpeed(float seconds) => AnimationPlaybackSpeed = seconds;

    public void OnFrame()
    {
        if (myLineRenderer is not { Enabled: true, IsDestroyed: false } line)
            return;
        // The frame that makes the change adds no time, and what runs over is dropped. At 0.25
        // seconds and 0.1 a frame, three frames bring the timer to 0.3 and the fourth changes the
        // picture.
        if (animationTimer < AnimationPlaybackSpeed)
        {
            animationTimer += World.Current.Time.Delta;
            return;
        }
        animationTimer = 0;
        if (numberOfAnimationFrames == 0 || line.PointCount == 0)
            return;
        currentFrame = (currentFrame + 1) % numberOfAnimationFrames;
        Show(line, currentFrame);
    }

    protected abstract void Show(Line line, int frame);

    protected override void OnCreated() => myLineRenderer = Object.GetComponent<Line>();
}
