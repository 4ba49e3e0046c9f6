using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>How a player's body carries itself on a plot: it walks, sits, floats or dances. But for walking only the model moves; the unit stays put.</summary>
[ForScripts]
public sealed class Bearing : Component, ILateFrameStep
{
    /// <summary>How high the hips of a standing captain are, and how far apart two sit.</summary>
    const float HipHeight = 0.36f, SeatWidth = 1;

    /// <summary>How quickly the body follows, per second.</summary>
    const float Easing = 9;

    NylUnit unit = null!;
    YardPiece? piece;
    Bearing? partner;
    float side;
    bool floats, isDressed;

    /// <summary>Those of all players in the scene.</summary>
    public static List<Bearing> All => NylFactoryMgr.playerComponents.FindAll(unit => unit.Exists() && unit.NetId != 0).ConvertAll(Of);

    public long Guid => unit.NetId;

    public string PlayerName => unit.GetCustomComponent<NylNetAgent>()?.NetName ?? "";

    /// <summary>Hangs over his head, and ends with him.</summary>
    public Transform? Tag { get => field.OrNone(); set; }

    public static Bearing? Find(long guid) => NylFactoryMgr.GetUnitByGuid(guid).OrNone() is { } unit ? Of(unit) : null;

    public void Stand() => (piece, partner) = (null, null);

    /// <param name="place">His among so many, from 0.</param>
    public void Sit(YardPiece seat, int place, int places) => (piece, partner, side, floats) = (seat, null, (place - (places - 1) / 2f) * SeatWidth, false);

    public void Float(YardPiece spring, int place, int places)
    {
        Sit(spring, place, places);
        floats = true;
    }

    public void Dance(Bearing with) => (piece, partner) = (null, with);

    /// <summary>Walks the own player straight towards a point, and calls back if he gets that near.</summary>
    public void WalkTo(Vector3 point, float near, Action? arrived)
    {
        if (unit.GetCustomComponent<NylAStar>() is not { CanFollow: true } path)
            return;
        path.DropPath();
        path.SearchPoint(point with { Y = 0 }, near, null, () =>
        {
            unit.GetCustomComponent<NylMoveMgr>()?.StopMove();
            if (path.SearchOver(path.EndDistance))
                arrived?.Invoke();
        });
    }

    public void OnLateFrame()
    {
        if (unit.RendererTransform.OrNone() is not { } body)
            return;
        if (!isDressed)
            Dress(body);
        var (place, turn) = Pose((float)(World.Current.Time.Now % 3600));
        float share = 1 - MathF.Exp(-Easing * World.Current.Time.Delta);
        body.LocalPosition = Vector3.Lerp(body.LocalPosition, Transform.ToLocal(place), share);
        body.LocalRotation = Quaternion.Slerp(body.LocalRotation, Quaternion.Inverse(Transform.Rotation) * turn, share);
        if (Tag is { } tag)
            GroundMark.Place(tag, body.Position + Vector3.UnitY * (unit.CharacterHeight + 0.7f));
    }

    protected override void OnCreated() => unit = Object.GetComponent<NylUnit>()!;

    protected override void OnDestroyed() => Tag?.Object.Destroy();

    static Bearing Of(NylUnit unit) => unit.Object.GetOrAddComponent<Bearing>();

    /// <summary>Mounts stay outside: nobody sits on a bench astride a seahorse.</summary>
    void Dress(Transform body)
    {
        isDressed = true;
        if (unit.GetCustomComponent<NylNetAgent>()?.AvatarAgent?.FashionDressData is not { } dresses
            || body.Object.GetComponent<Wardrobe>() is not { } wardrobe)
            return;
        wardrobe.WearAll(dresses.CurOnDressDict);
        wardrobe.Wear((int)ZqPartType.Mount, 0);
    }

    (Vector3 Place, Quaternion Turn) Pose(float time)
    {
        if (piece.Exists())
        {
            float height = floats ? piece.Top + 0.25f * MathF.Sin(time * 2 + side * 2) : piece.Top - HipHeight;
            var lean = floats ? new Vector3(0, 0, 9 * MathF.Sin(time * 1.3f + side)) : new Vector3(-6, 0, 0);
            return (piece.Transform.ToWorld(new Vector3(side, height, floats ? 0 : 0.12f)), piece.Transform.Rotation * Angles.ToRotation(lean));
        }
        if (!partner.Exists())
            return (Transform.Position, Transform.Rotation);
        // The two go round the point between them, face to face.
        var (sin, cos) = MathF.SinCos(time * 2.2f + (Guid < partner.Guid ? 0 : MathF.PI));
        var outwards = new Vector3(sin, 0, cos);
        var middle = (Transform.Position + partner.Transform.Position) / 2;
        return (middle + outwards * 0.85f + Vector3.UnitY * (0.45f * Math.Abs(MathF.Sin(time * 5))), Angles.Look(-outwards));
    }
}
