using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A cell of a <see cref="UIGroup"/>.</summary>
public sealed class UIGroupContentItem : Component
{
    UIGroup? _owner;
    Group _group = null!;
    int _index = -1;

    public UIGroup? warpContent
    {
        get => _owner;
        internal set
        {
            _owner = value;
            Object.IsActive = true;
            _group = Object.GetOrAddComponent<Group>();
        }
    }

    public RectTransform mTransform => Object.Rect!;

    /// <summary>The entry that it shows; -1 while it is idle.</summary>
    public int index
    {
        get => _index;
        internal set
        {
            _index = value;
            // Its upper left corner lies at the place, so that a cell may swell round its middle.
            var corner = mTransform.Rect;
            mTransform.LocalPosition = _owner!.GetLocalPositionByIndex(value) - new System.Numerics.Vector3(corner.Min.X, corner.Max.Y, 0);
            bool isShown = value >= 0 && _owner.onInitializeItem != null;
            (_group.Alpha, _group.IsTouchable) = (isShown ? 1 : 0, isShown);
            if (isShown)
                _owner.Fill(this);
        }
    }

    protected override void OnDestroyed() => _owner = null;
}
