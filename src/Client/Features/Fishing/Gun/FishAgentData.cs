using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed partial class NylFishingGunAgent
{
    /// <summary>A fish as the guns see it in this frame. It serves one fish after another.</summary>
    /// <param name="proxy">Stands for the fish in the interface.</param>
    public sealed class FishAgentData(Transform proxy)
    {
        /// <summary>The share of the window along each edge in which free shots hit nothing.</summary>
        const float Rim = 0.05f;

        Transform? top, back, bottom, forward;

        public Transform mTransform => proxy;

        /// <summary>Where its middle is seen.</summary>
        public Vector2 Point { get; private set; }

        public FishOutline Outline { get; private set; }

        /// <summary>Some of it is well inside the window.</summary>
        public bool IsInArea { get; private set; }

        internal void FindAnchors(NylUnit fish)
        {
            var anchors = fish.RendererTransform.OrNone()?.Find("Fish/Pos");
            // They have their places all the same, and drawing passes them over.
            ZqEngineTools.SetActive(anchors, false);
            (top, back, bottom, forward) = (anchors?.Find("top"), anchors?.Find("back"), anchors?.Find("bottom"), anchors?.Find("forward"));
        }

        internal void Follow(NylUnit fish, in TableSight sight)
        {
            Point = sight.Project(fish.NetPosition);
            proxy.Position = new Vector3(Point, 0);
            var outline = Outline = new FishOutline(Seen(forward, sight), Seen(top, sight), Seen(back, sight), Seen(bottom, sight));
            IsInArea = sight.Shows(outline.Forward, Rim) || sight.Shows(outline.Top, Rim) || sight.Shows(outline.Back, Rim) || sight.Shows(outline.Bottom, Rim);
        }

        Vector2 Seen(Transform? anchor, in TableSight sight) => anchor.Exists() ? sight.Project(anchor.Position) : Point;
    }
}
