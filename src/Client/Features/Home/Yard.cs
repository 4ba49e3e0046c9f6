using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The pieces on a plot and the pointer's way with them, for furniture and custom units alike. It lies on the part of a view that covers the scene, and
/// knows nothing of servers: scripts show it what is there, and hear what the player has chosen or put down.
/// </summary>
[ForScripts]
public sealed class Yard : Component, IPressable, IDropTarget, ILateFrameStep
{
    /// <summary>In pixels: a press that moves less is a click.</summary>
    const float LeastDrag = 8;
    const float Grid = 0.25f, TurnStep = 45, Facing = 180;

    static readonly Color fits = new(0.4f, 1, 0.6f), clashes = new(1, 0.35f, 0.35f), marks = new(1, 0.86f, 0.3f);

    readonly Dictionary<long, YardPiece> pieces = [];
    Transform? root;
    ModelVisual? ring;
    YardPiece? pressed;
    Vector2 pressedAt, grip;

    /// <summary>The piece that was clicked, or none with the point of the ground.</summary>
    public Action<YardPiece?, Vector3>? onClick;

    /// <summary>A piece has been put down, new or moved or turned. It stays there unless it is shown elsewhere, or removed.</summary>
    public Action<YardPiece>? onPut;

    /// <summary>Hangs above the chosen piece.</summary>
    [Setting]
    public RectTransform? Card { get; set; }

    public bool IsEditing { get; set; }

    public YardPiece? Chosen { get => field.OrNone(); set; }

    /// <summary>The piece that follows the pointer.</summary>
    public YardPiece? Carried { get => field.OrNone(); private set; }

    static Camera? Eye => NylCamController.Instance?.mCam;

    static Vector2 Pointer => World.Current.Pointer.Position;

    public YardPiece? Find(long key) => pieces.GetValueOrDefault(key);

    /// <summary>The piece of this key, made or changed to look like this.</summary>
    public YardPiece Show(long key, string template, float radius)
    {
        // Not when the view is made: that happens before the level stands.
        if (!root.Exists())
        {
            root = new SceneObject("Yard").Transform;
            ring = Figurine.Make("Home/Ring", root)?.GetComponent<ModelVisual>();
        }
        if (Find(key) is not { } piece)
        {
            piece = pieces[key] = new SceneObject("Piece").AddComponent<YardPiece>();
            piece.Transform.SetParent(root, keepWorldPose: false);
            (piece.Key, piece.Angle) = (key, Facing);
        }
        piece.Dress(template, radius);
        return piece;
    }

    /// <summary>A piece that was put down under a key of the client's own has got that of the servers.</summary>
    public void Rename(long key, long lasting)
    {
        if (!pieces.ContainsKey(lasting) && pieces.Remove(key, out var piece))
            pieces[piece.Key = lasting] = piece;
    }

    public void Remove(long key)
    {
        if (!pieces.Remove(key, out var piece))
            return;
        if (Chosen == piece)
            Chosen = null;
        if (Carried == piece)
            Carried = null;
        if (pressed == piece)
            pressed = null;
        piece.Vanish();
    }

    /// <summary>Lets a new piece follow the pointer until the player clicks.</summary>
    public void Carry(YardPiece piece) => (Carried, Chosen, grip) = (piece, null, Vector2.Zero);

    public void Turn(YardPiece piece)
    {
        piece.Angle += TurnStep;
        if (piece != Carried)
            onPut?.Invoke(piece);
    }

    public void OnPress(PointerEvent pointer)
    {
        (pressed, pressedAt) = (Carried == null ? PieceUnder(pointer.Position, _ => true) : null, pointer.Position);
        if (pressed != null)
            grip = pressed.At - GroundUnder(pointer.Position, pressed.Transform.Position.Y);
    }

    public void OnRelease(PointerEvent pointer)
    {
        var clicked = pressed;
        pressed = null;
        if (Carried != null)
        {
            OnDrop(pointer);
            return;
        }
        var ground = Plot.Nearest(GroundUnder(pointer.Position, 0), 0);
        onClick?.Invoke(clicked, new Vector3(ground.X, 0, ground.Y));
    }

    /// <summary>A new piece may also be dragged here from where it was chosen.</summary>
    public void OnDrop(PointerEvent pointer)
    {
        if (Carried is not { } piece)
            return;
        Follow(piece, pointer.Position);
        Carried = null;
        onPut?.Invoke(piece);
    }

    public void OnLateFrame()
    {
        if (Eye is not { } eye)
            return;
        if (IsEditing && pressed is { IsFixed: false } && Vector2.Distance(Pointer, pressedAt) > LeastDrag)
            (Carried, pressed) = (pressed, null);
        if (Carried is { } carried)
        {
            Follow(carried, Pointer);
            NylCamController.Instance!.KeepInSight(carried.Transform.Position);
        }
        else if (!IsEditing)
        {
            NylCamController.Instance!.LookBack();
        }
        ShowRing(Carried ?? Chosen);
        ShowCard(Carried == null ? Chosen : null, eye);
    }

    protected override void OnDestroyed() => root.OrNone()?.Object.Destroy();

    /// <summary>Where the line of sight through a pixel comes down to this height.</summary>
    static Vector2 GroundUnder(Vector2 pixel, float height)
    {
        if (Eye?.PixelsToRay(pixel) is not { } sight)
            return default;
        var point = sight.At((height - sight.Origin.Y) / sight.Direction.Y);
        return new Vector2(point.X, point.Z);
    }

    /// <summary>Each piece counts as an oval in the picture; of several, that whose middle is nearest.</summary>
    YardPiece? PieceUnder(Vector2 pixel, Func<YardPiece, bool> counts)
    {
        if (Eye is not { } eye)
            return null;
        var (nearest, least) = ((YardPiece?)null, 1.1f);
        foreach (var piece in pieces.Values.Where(counts))
        {
            var foot = piece.Transform.Position;
            var middle = eye.WorldToPixels(foot + Vector3.UnitY * (piece.Height / 2));
            var half = eye.WorldToPixels(foot + new Vector3(Math.Max(piece.Radius, 0.5f), piece.Height, piece.Radius * 0.8f)) - middle;
            float distance = ((pixel - middle) / half).Length();
            if (distance < least)
                (nearest, least) = (piece, distance);
        }
        return nearest;
    }

    void Follow(YardPiece piece, Vector2 pixel)
    {
        var table = piece.IsSmall ? PieceUnder(pixel, other => other.IsTable && !pieces.Values.Any(on => on != piece && on.Father == other.Key)) : null;
        var at = table?.At ?? Plot.Nearest(Vector2.Round((GroundUnder(pixel, 0) + grip) / Grid) * Grid, piece.Radius);
        (piece.Transform.Position, piece.Father) = (new Vector3(at.X, table?.Top ?? 0, at.Y), table?.Key ?? 0);
        foreach (var child in pieces.Values.Where(other => other.Father == piece.Key))
            child.Transform.Position = new Vector3(at.X, piece.Top, at.Y);
    }

    bool Clashes(YardPiece piece) =>
        piece.Father == 0 && pieces.Values.Any(other =>
            other != piece && other is { Father: 0, IsFixed: false } && Plot.Clash(piece.At, piece.Radius, other.At, other.Radius));

    void ShowRing(YardPiece? piece)
    {
        if (!ring.Exists() || !(ring.Enabled = piece != null))
            return;
        (ring.Transform.Position, ring.Transform.LocalScale) = (piece!.Transform.Position, new Vector3(piece.Radius + 0.12f, 1, piece.Radius + 0.12f));
        ring.Color = piece != Carried ? marks : Clashes(piece) ? clashes : fits;
    }

    /// <summary>Below the piece where there is no room above it, and never beyond the window's sides.</summary>
    void ShowCard(YardPiece? piece, Camera eye)
    {
        if (!Card.Exists() || !(Card.Object.IsActive = piece != null) || Card.Parent is not RectTransform view)
            return;
        Vector2 Seen(Vector3 offset) => (eye.WorldToViewport(piece!.Transform.Position + offset).AsVector4().AsVector2() - new Vector2(0.5f)) * view.Size;

        var half = Card.Size / 2;
        var most = view.Size / 2 - half - new Vector2(170, 130);
        var at = Seen(new Vector3(0, Math.Max(piece!.Height, piece.Top + 1), piece.Radius)) + new Vector2(0, half.Y);
        if (at.Y > most.Y)
            at = Seen(new Vector3(0, -piece.Transform.Position.Y, -piece.Radius - 0.4f)) - new Vector2(0, half.Y);
        Card.AnchoredPosition = Vector2.Clamp(at, -most, most);
    }
}
