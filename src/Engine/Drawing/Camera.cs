using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Sees the world along its forward direction and shows it in a part of the window.</summary>
public sealed class Camera : Component
{
    /// <summary>The layers that it shows, one bit each.</summary>
    [Setting]
    public int CullingMask { get; set; } = -1;

    /// <summary>Cameras draw in ascending order.</summary>
    [Setting]
    public int Depth { get; set; }

    [Setting]
    public bool IsOrthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees, in world units.</summary>
    [Setting]
    public float OrthographicSize { get; set; } = 5;

    /// <summary>The angle from lower to upper edge in degrees.</summary>
    [Setting]
    public float FieldOfView { get; set; } = 60;

    [Setting]
    public float Near { get; set; } = 0.1f;

    [Setting]
    public float Far { get; set; } = 500;

    /// <summary>The part of the window, 0 to 1 from the lower left corner.</summary>
    [Setting]
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Paints the window first when set; otherwise draws over what is there.</summary>
    [Setting]
    public Color? ClearColor { get; set; }

    /// <summary>Nearer things hide farther ones, whatever their order. The interface's camera goes by order alone.</summary>
    [Setting]
    public bool TestsDepth { get; set; } = true;

    /// <summary>A picture that it draws into in place of the window.</summary>
    public Texture? TargetTexture { get; set; }

    /// <summary>The camera's part of the window in whole pixels, from its lower left corner.</summary>
    public Rect Pixels
    {
        get
        {
            var window = TargetTexture is { } target ? new Vector2(target.Width, target.Height) : World.Current.Drawing.Device.Size;
            var min = Vector2.Round(Viewport.Min * window);
            return new Rect(min, Vector2.Round(Viewport.Max * window) - min);
        }
    }

    public Matrix4x4 ViewProjection
    {
        get
        {
            var pixels = Pixels;
            float aspect = pixels.Height > 0 ? pixels.Width / pixels.Height : 1;
            var at = Transform.Position;
            // Left-handed all through: the device takes corners in either sense, so this is the only place that knows.
            var view = Matrix4x4.CreateLookAtLeftHanded(at, at + Transform.Forward, Transform.Up);
            var projection = IsOrthographic
                ? Matrix4x4.CreateOrthographicLeftHanded(2 * OrthographicSize * aspect, 2 * OrthographicSize, Near, Far)
                : Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * Angles.ToRadians, aspect, Near, Far);
            return view * projection;
        }
    }

    /// <summary>x and y from 0 to 1 over the camera's part of the window, z the distance along the line of sight (negative behind).</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var clip = Vector4.Transform(point, ViewProjection);
        float w = IsOrthographic || clip.W == 0 ? 1 : clip.W;
        float distance = Vector3.Dot(point - Transform.Position, Transform.Forward);
        return new Vector3((clip.X / w + 1) / 2, (clip.Y / w + 1) / 2, distance);
    }

    /// <summary>The point at this place of the window and this distance along the line of sight.</summary>
    public Vector3 ViewportToWorld(Vector3 point)
    {
        var pixels = Pixels;
        float aspect = pixels.Height > 0 ? pixels.Width / pixels.Height : 1;
        float halfHeight = IsOrthographic ? OrthographicSize : MathF.Tan(FieldOfView * Angles.ToRadians / 2) * point.Z;
        var offset = new Vector2(point.X * 2 - 1, point.Y * 2 - 1) * new Vector2(halfHeight * aspect, halfHeight);
        return Transform.Position + Transform.Right * offset.X + Transform.Up * offset.Y + Transform.Forward * point.Z;
    }

    /// <summary>From window pixels (y up) to the point of the world at this distance.</summary>
    public Vector3 PixelsToWorld(Vector2 point, float distance = 0)
    {
        var pixels = Pixels;
        var place = (point - pixels.Min) / Vector2.Max(pixels.Size, Vector2.One);
        return ViewportToWorld(new Vector3(place, distance));
    }

    /// <summary>The line of sight through a point of the window.</summary>
    public Ray PixelsToRay(Vector2 point)
    {
        var near = PixelsToWorld(point, IsOrthographic ? 0 : 1);
        return IsOrthographic ? new Ray(near, Transform.Forward) : new Ray(Transform.Position, Vector3.Normalize(near - Transform.Position));
    }

    public Vector2 WorldToPixels(Vector3 point)
    {
        var pixels = Pixels;
        var place = WorldToViewport(point);
        return pixels.Min + new Vector2(place.X, place.Y) * pixels.Size;
    }

    protected override void OnCreated() => World.Current.Drawing.Add(this);

    protected override void OnDestroyed() => World.Current.Drawing.Remove(this);
}
