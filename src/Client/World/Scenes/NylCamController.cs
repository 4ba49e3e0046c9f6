using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Leads the main camera of a level. A scene counts as loaded once this component has woken, and the camera stays off until the player has entered.
/// </summary>
public sealed class NylCamController : Component
{
    /// <summary>A shake takes this long, whatever is asked for.</summary>
    const float ShakeTime = 0.6f;

    /// <summary>Scenes are built for a window of this shape.</summary>
    const float UsualShape = 16 / 9f;

    /// <summary>What is to stay in sight keeps within this share of the way from the middle to the side.</summary>
    const float CalmShare = 0.75f;

    static readonly Rect wholeWindow = new(0, 0, 1, 1);
    static NylCamController? instance;

    Tween? mShakeTween;
    Vector3? shown;
    Vector3 leftAt;

    /// <summary>That of the present level; none while a scene is on its way.</summary>
    public static NylCamController? Instance
    {
        get => instance.OrNone();
        set => instance = value;
    }

    public Camera mCam { get; private set; } = null!;

    /// <summary>At a fishing table: the camera that looks from the other side.</summary>
    public Camera? mirrorCam { get; private set; }

    public Transform mTransform => Transform;

    /// <summary>The player's own unit.</summary>
    public NylUnit? Master { get; private set; }

    /// <summary>The angles of a level's camera, and its place as seen from the player.</summary>
    [Setting]
    public Vector3 CameraAngle { get; set; } = new(45, 0, 0);

    [Setting]
    public Vector3 RelativeDir { get; set; } = new(0, 5, -5);

    [Setting]
    public Light? MainLight { get; set; }

    [Setting]
    public float PosChaseSpeed { get; set; } = 5;

    [Setting]
    [ForOthers]
    public float RotChaseSpeed { get; set; } = 5;

    public Vector3 CurPos { get; set; }

    public Quaternion CurRot { get; set; }

    [ForOthers]
    public bool CamTween { get; set; }

    [ForOthers]
    public bool IsRote { get; set; } = true;

    [ForOthers]
    public bool IsLockRotat { get; set; } = true;

    [ForOthers]
    public bool IsEditor { get; set; }

    /// <summary>The camera stays where it is.</summary>
    public bool IsStopController { get; set; }

    /// <summary>
    /// The camera goes with the player's own unit, as far as these corners reach. A narrow window shows less, and lets it go farther by as much. Tables
    /// are seen from one place.
    /// </summary>
    [Setting]
    public bool Follows { get; set; }

    [Setting]
    public Vector3 FollowFrom { get; set; } = new(float.MinValue);

    [Setting]
    public Vector3 FollowTo { get; set; } = new(float.MaxValue);

    /// <summary>How far a camera without perspective sees to each side, in world units.</summary>
    float HalfWidth => mCam.OrthographicSize * mCam.Pixels.Width / Math.Max(1, mCam.Pixels.Height);

    public void OnLateUpdate()
    {
        if (!Follows || IsStopController || !Master.Exists())
            return;
        if (shown != null && Master.NetPosition != leftAt)
            LookBack();
        var hidden = Vector3.UnitX * Math.Max(0, mCam.OrthographicSize * UsualShape - HalfWidth);
        var goal = Vector3.Clamp(shown ?? Master.NetPosition, FollowFrom - hidden, FollowTo + hidden) + RelativeDir;
        // From a place that is no number it would never come back.
        if (!float.IsFinite(goal.LengthSquared()))
            return;
        // While the player enters nobody sees it jump.
        Transform.Position = CurPos = Vector3.Lerp(Transform.Position, goal, mCam.Enabled ? 1 - MathF.Exp(-PosChaseSpeed * World.Current.Time.Delta) : 1);
    }

    /// <summary>Goes after a point that nears the side of the window, and stays there until the player walks on.</summary>
    public void KeepInSight(Vector3 point)
    {
        if (!Follows || !Master.Exists())
            return;
        float middle = Transform.Position.X - RelativeDir.X, calm = HalfWidth * CalmShare;
        if (Math.Abs(point.X - middle) > calm)
            (shown, leftAt) = (point with { X = point.X - Math.Sign(point.X - middle) * calm }, Master.NetPosition);
    }

    /// <summary>Returns to the player's own unit.</summary>
    public void LookBack() => shown = null;

    /// <summary>Switches the camera off for as long as the player enters.</summary>
    public void LoadShadow()
    {
        mCam.Enabled = false;
        OnQualitySetting();
    }

    public void OnQualitySetting()
    {
        if (MainLight.Exists())
            MainLight.CullingMask &= ~Layers.Mask("Role", "Obstacles");
        mCam.CullingMask &= ~Layers.Mask("RenderLevel1", "RenderLevel2");
    }

    /// <summary>Shakes the picture in the window.</summary>
    public void Shake(Vector3 strength, float duration)
    {
        CancelShake();
        mShakeTween = Tweens.Shake(
            () => new Vector3(mCam.Viewport.Min, 0),
            at => mCam.Viewport = new Rect(at.X, at.Y, 1, 1),
            strength * 0.15f, ShakeTime).OnDone(() => mCam.Viewport = wholeWindow);
    }

    public void CancelShake()
    {
        mShakeTween?.Stop();
        mShakeTween = null;
        mCam.Viewport = wholeWindow;
    }

    /// <summary>Sets up the second camera, which sees a fishing table from its other side.</summary>
    public void OnGenerateMirror()
    {
        if (mirrorCam.Exists() || World.Current.Scenes.FindObject("Camera/MiniCamera")?.GetComponent<Camera>() is not { } mirror)
            return;
        mirrorCam = mirror;
        (mirror.FieldOfView, mirror.OrthographicSize) = (mCam.FieldOfView, mCam.OrthographicSize);
        mirror.Transform.SetParent(Transform.Parent, keepWorldPose: false);
        CurPos = CurPos with { Z = 23.5f };
        CurRot = Angles.ToRotation(CameraAngle + new Vector3(0, 180, 0));
        (mirror.Transform.Position, mirror.Transform.Rotation) = (CurPos, CurRot);
        if (World.Current.Scenes.FindObject("sceneRoot/Quad")?.Transform is { } ground)
        {
            float stretch = NylGameCore.Instance!.ScreenRatio / 1.778f;
            ground.LocalScale = new Vector3(ground.LocalScale.X * stretch, ground.LocalScale.Y * stretch, 1);
        }
    }

    /// <summary>Changes sides: seats 2 and 3 look from the other end of the table.</summary>
    public void OnMirrorCamera()
    {
        if (!mirrorCam.Exists())
            return;
        IsStopController = true;
        (CurPos, CurRot) = (Transform.Position, Transform.Rotation);
        (Transform.Position, Transform.Rotation) = (mirrorCam.Transform.Position, mirrorCam.Transform.Rotation);
        (mirrorCam.Transform.Position, mirrorCam.Transform.Rotation) = (CurPos, CurRot);
        if (World.Current.Scenes.FindObject("sceneRoot/Quad")?.Transform is { } ground)
            (ground.LocalPosition, ground.LocalAngles) = (new Vector3(-0.2f, 0.5f, 12.5f), new Vector3(90, 180, 0));
        if (World.Current.Scenes.FindObject("sceneRoot/Light")?.Transform is { } light)
            light.LocalAngles = new Vector3(126.5f, 13.5f, 0);
    }

    protected override void OnCreated()
    {
        mCam = Object.GetComponent<Camera>() ?? throw new InvalidOperationException($"\"{Name}\" leads a camera and has none");
        Instance = this;
        CurPos = RelativeDir;
        CurRot = Angles.ToRotation(CameraAngle);
        NylEventTrigger.AddListener(EventTriggerType.CreateRole, OnCreateRole);
    }

    protected override void OnDestroyed() => NylEventTrigger.RemoveEvent(EventTriggerType.CreateRole, OnCreateRole);

    void OnCreateRole(object?[] args) => Master = args.FirstOrDefault() as NylUnit;
}
