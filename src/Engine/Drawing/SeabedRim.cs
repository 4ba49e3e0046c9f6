using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Keeps its children, which go with the camera, where they stand on the picture of a <see cref="Seabed"/>. Their places are those in a window of the
/// picture's own shape.
/// </summary>
public sealed class SeabedRim : Component, IFrameStep
{
    const float PictureShape = 16 / 9f;

    Vector3[] _places = [];
    Vector2 _window;

    public void OnFrame()
    {
        var window = World.Current.Drawing.Device.Size;
        if (window == _window || window.Y < 1)
            return;
        _window = window;
        var stretch = new Vector3(Seabed.Stretch(window.X / window.Y / PictureShape), 1);
        for (int i = 0; i < _places.Length; i++)
            Transform.GetChild(i).LocalPosition = _places[i] * stretch;
    }

    protected override void OnStart()
    {
        _places = [.. Enumerable.Range(0, Transform.ChildCount).Select(i => Transform.GetChild(i).LocalPosition)];
        OnFrame();
    }
}
