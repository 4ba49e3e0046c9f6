/*
 * Combines local position, rotation and scale with the parent's pose into a world matrix that is
 * computed on demand and cached. Setters of local values call ForgetPose, which drops the cached
 * matrices here and below; setters of world values convert into the parent's space and go through
 * the local ones. SetParent keeps the parent link, child lists, scene roots, poses and active
 * state in step, while Detach only cuts the links. RectTransform replaces how the local position
 * is stored by overriding its read and write methods.
 */
using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Place, turn and size of an object, and its place in the tree. Left-handed, y up, z forward; angles in degrees.</summary>
public class Transform : Component
{
    /// <summary>
    /// Shared by all objects that have had no child, so nothing may be added to it; SetParent
    /// creates a list of the parent's own first.
    /// </summary>
    static readonly List<Transform> _none = [];

    List<Transform>? _children;
    /// <summary>
    /// Read it through ReadLocalPosition: a RectTransform overrides that and derives its position
    /// from anchors instead.
    /// </summary>
    Vector3 _localPosition;
    Quaternion _localRotation = Quaternion.Identity;
    Vector3 _localScale = Vector3.One;
    Matrix4x4 _toWorld = Matrix4x4.Identity;
    bool _isPoseKnown;
    float _swell = 1;

    public Transform? Parent { get; private set; }

    public ChildList Children => new(_children ?? _none);

    public int ChildCount => _children?.Count ?? 0;

    public Transform GetChild(int index) => Children[index];

    internal bool ActiveInHierarchy { get; private set; } = true;

    [Setting]
    public Vector3 LocalPosition
    {
        get => ReadLocalPosition();
        set
        {
            WriteLocalPosition(value);
            ForgetPose();
        }
    }

    [Setting]
    public Quaternion LocalRotation
    {
        get => _localRotation;
        set
        {
            _localRotation = value;
            ForgetPose();
        }
    }

    [Setting]
    public Vector3 LocalScale
    {
        get => _localScale;
        set
        {
            _localScale = value;
            ForgetPose();
        }
    }

    /// <summary>A factor of the scale for the answer of a control to the hand, apart from what the game sets.</summary>
    internal float Swell
    {
        get => _swell;
        set
        {
            if (_swell == value)
                return;
            _swell = value;
            ForgetPose();
        }
    }

    /// <summary>Turns around x, y and z in degrees; applied in the order z, x, y.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.From(_localRotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Vector3 Position
    {
        get => ToWorldMatrix.Translation;
        // Undoes the parent's whole matrix: under an unturned parent at x = 10 with scale 2, a
        // world x of 14 becomes a local x of 2.
        set => LocalPosition = Parent == null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get => Parent == null ? _localRotation : Parent.Rotation * _localRotation;
        // The getter applies the own turn first and the parent's after it, so the parent's inverse
        // has to stand on the left to cancel out.
        set => LocalRotation = Parent == null ? value : Quaternion.Inverse(Parent.Rotation) * value;
    }

    public Vector3 WorldAngles
    {
        get => Angles.From(Rotation);
        set => Rotation = Angles.ToRotation(value);
    }

    /// <summary>The scale that all above and the own one make together; exact while nothing is skewed.</summary>
    public Vector3 WorldScale => Parent == null ? _localScale : Parent.WorldScale * _localScale;

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>Setting it turns the object the shortest way, in the picture plane for a direction without depth.</summary>
    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set
        {
            // Replaces the whole world rotation, so an earlier turn around the up axis is lost. A
            // zero vector names no direction and is ignored.
            if (value.LengthSquared() > 0)
                Rotation = Angles.Between(Vector3.UnitY, value);
        }
    }

    public ref readonly Matrix4x4 ToWorldMatrix
    {
        get
        {
            if (!_isPoseKnown)
            {
                // Vectors are rows here, so the factors act in reading order: scale, turn, move,
                // then the parent's matrix. Swell enters only at this point: it enlarges the
                // children too, but does not show in LocalScale or WorldScale.
                _toWorld = Matrix4x4.CreateScale(_localScale * _swell) * Matrix4x4.CreateFromQuaternion(_localRotation)
                    * Matrix4x4.CreateTranslation(ReadLocalPosition());
                if (Parent != null)
                    _toWorld *= Parent.ToWorldMatrix;
                _isPoseKnown = true;
            }
            return ref _toWorld;
        }
    }

    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            // Roots have no sibling list here: setting their index does nothing, and reading it
            // gives 0.
            if (Siblings is not { } siblings)
                return;
            siblings.Remove(this);
            // Clamped after the removal: of three siblings two are left, so int.MaxValue becomes
            // 2, the end.
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    List<Transform>? Siblings => Parent?._children;

    public void SetAsFirst() => SiblingIndex = 0;

    public void SetAsLast() => SiblingIndex = int.MaxValue;

    /// <summary>Moves the object below another one, or to the roots of the active scene.</summary>
    public void SetParent(Transform? parent, bool keepWorldPose = true)
    {
        // A new object has a null parent already but no scene yet, so it must go on to be added to
        // the roots.
        if (parent == Parent && (parent != null || Object.Scene != null))
            return;
        // Checked before anything is changed, so a refused move leaves the tree as it was.
        for (var at = parent; at != null; at = at.Parent)
        {
            if (at == this)
                throw new InvalidOperationException($"{this} cannot hang below itself");
        }
        // Must be read while the old parent is still linked. Without keepWorldPose the local
        // values stay and the world pose follows the new parent.
        var (position, rotation, scale) = keepWorldPose ? (Position, Rotation, WorldScale) : default;
        Detach();
        Object.Scene?.Remove(Object);
        Parent = parent;
        if (parent != null)
            (parent._children ??= []).Add(this);
        else if (!Object.IsTemplate)
            World.Current.Scenes.Active.Add(Object);
        // Comes before the pose is restored, because a RectTransform needs its new parent's size
        // to turn a position into an anchored one. For a plain transform it does nothing, hence
        // the separate ForgetPose.
        OnRectChanged();
        ForgetPose();
        if (keepWorldPose)
        {
            Rotation = rotation;
            var above = parent?.WorldScale ?? Vector3.One;
            // A world scale of 2 below a parent of 4 gives 0.5; below a scale of 0 no factor can
            // restore it, and 0 is taken.
            LocalScale = new Vector3(Ratio(scale.X, above.X), Ratio(scale.Y, above.Y), Ratio(scale.Z, above.Z));
            Position = position;
        }
        RefreshActive();

        static float Ratio(float size, float above) => above == 0 ? 0 : size / above;
    }

    /// <summary>A descendant by its names joined with "/", also an inactive one; null when there is none.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var part in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan()[part];
            Transform? next = null;
            foreach (var child in at.Children)
            {
                if (name.SequenceEqual(child.Object.Name))
                {
                    // The first child of that name decides. A later sibling of the same name is
                    // not tried, even if the rest of the path exists only below it.
                    next = child;
                    break;
                }
            }
            if (next == null)
                return null;
            at = next;
        }
        return at;
    }

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, ToWorldMatrix);

    /// <summary>
    /// A matrix without an inverse, as with a scale of 0 on one axis, gives the origin.
    /// </summary>
    public Vector3 ToLocal(Vector3 world) =>
        Matrix4x4.Invert(ToWorldMatrix, out var inverse) ? Vector3.Transform(world, inverse) : Vector3.Zero;

    public void LookAt(Vector3 point) => Rotation = Angles.Look(point - Position);

    /// <summary>
    /// Leaves the scene's roots, the cached pose and the active state alone; SetParent brings those
    /// up to date itself.
    /// </summary>
    internal void Detach()
    {
        Parent?._children?.Remove(this);
        Parent = null;
    }

    internal void RefreshActive()
    {
        bool active = Object.IsActive && (Parent?.ActiveInHierarchy ?? true);
        // What lies below depends on this object only through this value, so the walk can end
        // where it stays the same.
        if (active == ActiveInHierarchy)
            return;
        ActiveInHierarchy = active;
        if (!Object.IsTemplate)
        {
            // The new state is stored before the components hear of it. Walking by index tolerates
            // lists that change during these calls, where foreach would throw.
            for (int i = 0; i < Object.Components.Count; i++)
                Object.Components[i].RefreshEnabled();
        }
        for (int i = 0; i < Children.Count; i++)
            Children[i].RefreshActive();
    }

    /// <summary>The children in their order, walked without allocation.</summary>
    public readonly struct ChildList(List<Transform> children)
    {
        public int Count => children.Count;

        public Transform this[int index] => children[index];

        public List<Transform>.Enumerator GetEnumerator() => children.GetEnumerator();
    }

    private protected virtual Vector3 ReadLocalPosition() => _localPosition;

    private protected virtual void WriteLocalPosition(Vector3 value) => _localPosition = value;

    /// <summary>The size of the parent's rectangle may have changed.</summary>
    private protected virtual void OnRectChanged() { }

    private protected void TellChildrenOfRect()
    {
        // The news ends at a plain transform, whose OnRectChanged is empty: rectangles below it
        // count their parent's size as zero.
        foreach (var child in Children)
            child.OnRectChanged();
    }

    private protected void ForgetPose()
    {
        // Computing a matrix also computes those of all ancestors, so an unknown pose here means
        // that none below is known either, and the subtree can be skipped.
        if (!_isPoseKnown)
            return;
        _isPoseKnown = false;
        if (_children == null)
            return;
        foreach (var child in _children)
            child.ForgetPose();
    }
}
