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

        public FishOutline Border { get; private set; }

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
            CalculateAgentPosition(fish, sight);
            OnBorderPosition(sight);
            IsInArea = CalculateFishingArea(sight);
        }

        void CalculateAgentPosition(NylUnit fish, in TableSight sight)
        {
            Point = sight.Project(fish.NetPosition);
            proxy.Position = new Vector3(Point, 0);
        }

        void OnBorderPosition(in TableSight sight) => Border = new FishOutline(
            CalculateTargetViewPosition(forward, sight), CalculateTargetViewPosition(top, sight),
            CalculateTargetViewPosition(back, sight), CalculateTargetViewPosition(bottom, sight));

        bool CalculateFishingArea(in TableSight sight) =>
            sight.Shows(Border.Forward, Rim) || sight.Shows(Border.Top, Rim) || sight.Shows(Border.Back, Rim) || sight.Shows(Border.Bottom, Rim);

        /// <summary>A missing anchor counts as lying in the middle.</summary>
        Vector2 CalculateTargetViewPosition(Transform? anchor, in TableSight sight) => anchor.Exists() ? sight.Project(anchor.Position) : Point;
    }
}
