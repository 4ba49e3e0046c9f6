using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A flash between two places, which it follows, with frames that change all the time.</summary>
public sealed class LightningAnim : Component, IFrameStep
{
    float m_animTime;
    Vector3 m_fromPoint;
    Vector3 m_toPoint;
    Transform? m_fromTrans;
    Transform? m_toTrans;

    /// <summary>The length that the picture covers once.</summary>
    [Setting]
    public float pxRatio { get; set; } = 1;

    /// <summary>The frames of the picture, one below the other.</summary>
    [Setting]
    public int vCount { get; set; } = 5;

    /// <summary>Frames a second.</summary>
    [Setting]
    public float vAnimSpeed { get; set; } = 30;

    [Setting]
    public Line? render { get; set; }

    /// <summary>What shines at the ends.</summary>
    [Setting]
    public Transform? mLightBallFrom { get; set; }

    [Setting]
    public Transform? mLightBallTo { get; set; }

    public void SetPosition(Transform from, Transform to)
    {
        (m_fromTrans, m_toTrans) = (from, to);
        Place(from.Position, to.Position);
    }

    public void SetPosition(float x1, float y1, float z1, float x2, float y2, float z2) => Place(new Vector3(x1, y1, z1), new Vector3(x2, y2, z2));

    public void OnFrame()
    {
        var from = m_fromTrans.OrNone()?.Position ?? m_fromPoint;
        var to = m_toTrans.OrNone()?.Position ?? m_toPoint;
        if (from != m_fromPoint || to != m_toPoint)
            Place(from, to);
        m_animTime += World.Current.Time.Delta;
        if (m_animTime <= 1 / vAnimSpeed || !render.Exists())
            return;
        m_animTime = 0;
        render.Frame = (render.Frame + 1) % vCount;
    }

    protected override void OnCreated()
    {
        if (render.Exists())
            (render.Frames, render.PictureLength, render.IsInWorld) = (vCount, pxRatio, true);
    }

    void Place(Vector3 from, Vector3 to)
    {
        (m_fromPoint, m_toPoint) = (from, to);
        Transform.Position = from;
        if (from != to)
            Transform.LookAt(to);
        ZqEngineTools.SetPosition(mLightBallFrom, from);
        ZqEngineTools.SetPosition(mLightBallTo, to);
        if (!render.Exists())
            return;
        // The picture begins anew at each point; the last piece shows what is left of it.
        float length = Vector3.Distance(from, to);
        // A server may put a fish at any distance.
        const int MostPieces = 256;
        int pieces = Math.Clamp((int)MathF.Ceiling(length / pxRatio), 1, MostPieces);
        render.PointCount = pieces + 1;
        for (int i = 0; i < pieces; i++)
            render.SetPoint(i, length > 0 ? Vector3.Lerp(from, to, i * pxRatio / length) : from);
        render.SetPoint(pieces, to);
    }
}
