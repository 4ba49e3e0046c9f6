using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps its object at half the height of another, and ends with that.</summary>
public sealed class NylFollowMaster : Component, ILateFrameStep
{
    Transform? own;
    float height;

    public void OnInit(Transform master) => (own, height) = (master, master.Object.GetComponent<Capsule>()?.Height / 2 ?? 0);

    public void OnLateFrame()
    {
        if (own.Exists())
            Transform.Position = own.Position + new Vector3(0, height, 0);
        else
            Object.Destroy();
    }
}
