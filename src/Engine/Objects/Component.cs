using System.Collections;

namespace Oxnyl.Engine;

/// <summary>
/// A part of a scene object: what it shows, or what it does. The hooks run in this order: <see cref="OnCreated"/> inside the call that
/// adds the component (for a template: once its whole tree stands), <see cref="OnEnabled"/>, <see cref="OnStart"/> before its first frame.
/// A component that works every frame implements <see cref="IFrameStep"/> or <see cref="ILateFrameStep"/>.
/// </summary>
public abstract class Component : EngineObject
{
    bool _enabled = true;
    bool _hooksOn;
    bool _isEnding;

    /// <summary>The object this component belongs to.</summary>
    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public override string Name
    {
        get => Object.Name;
        set => Object.Name = value;
    }

    [Setting]
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value)
                return;
            _enabled = value;
            RefreshEnabled();
        }
    }

    /// <summary>Enabled itself, on an object that is active together with all above it.</summary>
    public bool IsActive => _enabled && !IsDestroyed && Object.IsActiveInHierarchy;

    internal bool IsCreated { get; private set; }
    internal bool IsStarted { get; set; }
    internal List<Routine>? Routines { get; set; }

    protected virtual void OnCreated() { }

    protected virtual void OnEnabled() { }

    protected virtual void OnStart() { }

    protected virtual void OnDisabled() { }

    protected virtual void OnDestroyed() { }

    /// <summary>The window gained or lost the keyboard.</summary>
    protected virtual void OnFocus(bool focused) { }

    /// <summary>Starts a routine that ends with this component. It runs up to its first wait inside this call.</summary>
    public Routine StartRoutine(IEnumerator steps) => Object.World.Routines.Start(this, steps);

    public void StopRoutines()
    {
        for (int i = (Routines?.Count ?? 0) - 1; i >= 0; i--)
            Routines![i].Stop();
    }

    internal void Create()
    {
        if (IsCreated || IsDestroyed)
            return;
        IsCreated = true;
        Guard(static self => self.OnCreated());
        if (IsDestroyed)
            return;
        Object.World.Register(this);
        RefreshEnabled();
    }

    internal void Start()
    {
        IsStarted = true;
        Guard(static self => self.OnStart());
    }

    internal void RefreshEnabled()
    {
        bool active = IsCreated && IsActive;
        if (active == _hooksOn)
            return;
        _hooksOn = active;
        Guard(active ? static self => self.OnEnabled() : static self => self.OnDisabled());
    }

    internal void TellFocus(bool focused)
    {
        try
        {
            OnFocus(focused);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void End()
    {
        // A hook may destroy its own object, which leads back here.
        if (_isEnding)
            return;
        _isEnding = true;
        if (_hooksOn)
        {
            _hooksOn = false;
            Guard(static self => self.OnDisabled());
        }
        StopRoutines();
        if (IsCreated)
            Guard(static self => self.OnDestroyed());
        IsDestroyed = true;
    }

    /// <summary>Effects come and go many times a second, so hooks are static and make no delegates.</summary>
    void Guard(Action<Component> hook)
    {
        try
        {
            hook(this);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}

/// <summary>A component with work in every frame pass.</summary>
public interface IFrameStep
{
    void OnFrame();
}

/// <summary>A component with work after all frame passes and routines, before drawing.</summary>
public interface ILateFrameStep
{
    void OnLateFrame();
}

/// <summary>
/// Marks a field or property that a template may set and that a copy of the object takes over. References into the same tree point into
/// the copy.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class SettingAttribute : Attribute;
