using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>How much an animator does while nobody sees its model.</summary>
public enum AnimatorCulling
{
    AlwaysAnimate,

    /// <summary>Time goes on, but nothing is moved.</summary>
    CullTransforms,
    CullCompletely,
}

/// <summary>What an animator plays; all empty when it plays nothing.</summary>
public readonly record struct AnimatorState(string? Name, string? Tag, int Hash, float Length, float NormalizedTime, bool Loops)
{
    public bool IsName(string name) => Name == name;

    public bool IsTag(string tag) => Tag == tag;
}

/// <summary>
/// Plays the states of an <see cref="AnimationSet"/> on the object and what is below. Names that the set does not know are passed over: models
/// differ in what they can do.
/// </summary>
public sealed class Animator : Component, IFrameStep
{
    readonly Dictionary<string, bool> _parameters = [];
    readonly HashSet<string> _triggers = [];
    Target[] _targets = [];
    AnimationSet? _known;
    AnimationSet.State? _state;
    AnimationSet.State? _next;
    ModelVisual? _model;
    float _time;

    /// <summary>How often the present state plays; negative for as its set says.</summary>
    int _times = -1;
    float _nextTime;
    float _blend;
    float _blendLength;

    [Setting]
    public AnimationSet? Set { get; set; }

    /// <summary>0 freezes.</summary>
    [Setting]
    public float Speed { get; set; } = 1;

    [Setting]
    public AnimatorCulling CullingMode { get; set; }

    public AnimatorState CurrentState => Describe(_state, _time);

    /// <summary>The state that the present one is blending into.</summary>
    public AnimatorState NextState => Describe(_next, _nextTime);

    public bool IsInTransition => _next != null;

    /// <summary>The triggers and switches that the set asks for.</summary>
    public IReadOnlyList<string> Parameters => Set.OrNone()?.Parameters ?? [];

    /// <summary>The number that stands for a name, the same in every run.</summary>
    public static int ToHash(string name)
    {
        uint hash = 2166136261;
        foreach (char c in name)
            hash = (hash ^ c) * 16777619;
        return (int)hash;
    }

    /// <summary>Begins a state at once, at a part of its length from 0 to 1; there is one layer, 0 (also called -1).</summary>
    public void Play(string name, int layer = -1, float normalizedTime = float.NegativeInfinity) => Play(ToHash(name), layer, normalizedTime);

    public void Play(int hash, int layer = -1, float normalizedTime = float.NegativeInfinity)
    {
        if (layer is not (0 or -1) || !Prepare() || FindState(hash) is not { } state)
            return;
        // Without a time, a state that already plays goes on.
        if (!float.IsFinite(normalizedTime) && state == _state && _next == null)
            return;
        (_state, _next, _times) = (state, null, -1);
        _time = float.IsFinite(normalizedTime) ? normalizedTime * state.Length : 0;
        Apply();
    }

    /// <summary>Begins a state anew and plays it so many times, whether it loops or not: 0 without end, less than that as its set says.</summary>
    public void PlayTimes(string name, int times)
    {
        Play(name, 0, 0);
        if (_state?.Name == name)
            _times = times;
    }

    public void SetTrigger(string name) => _triggers.Add(name);

    public void ResetTrigger(string name) => _triggers.Remove(name);

    public void SetBool(string name, bool value) => _parameters[name] = value;

    public bool GetBool(string name) => _parameters.GetValueOrDefault(name);

    public void OnFrame()
    {
        if (!Prepare())
            return;
        bool isSeen = CullingMode == AnimatorCulling.AlwaysAnimate || !_model.Exists() || _model.WasSeen;
        if (!isSeen && CullingMode == AnimatorCulling.CullCompletely)
            return;
        Change();
        float step = World.Current.Time.Delta * Speed;
        _time += step;
        if (_next != null)
        {
            _nextTime += step;
            _blend += step;
            if (_blend >= _blendLength)
                (_state, _time, _next, _times) = (_next, _nextTime, null, -1);
        }
        else if (_state!.Then is { } then && _times != 0 && _time >= _state.Length * Math.Max(1, _times))
            Go(FindState(ToHash(then))!, 0);
        if (isSeen)
            Apply();
    }

    protected override void OnCreated() => Prepare();

    AnimationSet.State? FindState(int hash)
    {
        foreach (var state in _known!.States)
        {
            if (state.Hash == hash)
                return state;
        }
        return null;
    }

    static AnimatorState Describe(AnimationSet.State? state, float time) =>
        state == null ? default : new AnimatorState(state.Name, state.Tag, state.Hash, state.Length, time / state.Length, state.Loops);

    /// <summary>Finds what the set moves, and remembers the pose that all values go by.</summary>
    bool Prepare()
    {
        if (!Set.Exists())
            return false;
        if (_known == Set)
            return true;
        _known = Set;
        _state = Set.States[0];
        (_next, _time, _times) = (null, 0, -1);
        _model = Object.GetComponentBelow<ModelVisual>();
        _targets = [.. Set.Targets.Select(target => new Target(target.Path == "." ? Transform : Transform.Find(target.Path), target.Property))];
        return true;
    }

    void Change()
    {
        foreach (var change in _known!.Changes)
        {
            if (change.From != null && change.From != (_next ?? _state)!.Name)
                continue;
            bool isTriggered = change.IsOn && _triggers.Remove(change.Parameter);
            if (!isTriggered && (!_parameters.TryGetValue(change.Parameter, out bool isOn) || isOn != change.IsOn))
                continue;
            var target = FindState(ToHash(change.State))!;
            if (isTriggered || (_next ?? _state) != target)
                Go(target, change.Blend);
            return;
        }
    }

    void Go(AnimationSet.State state, float blend)
    {
        if (blend <= 0)
        {
            (_state, _time, _next, _times) = (state, 0, null, -1);
            return;
        }
        (_next, _nextTime, _blend, _blendLength) = (state, 0, 0, blend);
    }

    void Apply()
    {
        foreach (ref var target in _targets.AsSpan())
            target.Value = target.Neutral;
        Add(_state!, _time, _times);
        if (_next != null)
        {
            // The old state's pose gives way to the new one's, property by property.
            float share = _blend / _blendLength;
            foreach (ref var target in _targets.AsSpan())
                (target.Before, target.Value) = (target.Value, target.Neutral);
            Add(_next, _nextTime, -1);
            foreach (ref var target in _targets.AsSpan())
                target.Value = Vector4.Lerp(target.Before, target.Value, share);
        }
        foreach (ref var target in _targets.AsSpan())
            target.Apply(Speed);
    }

    void Add(AnimationSet.State state, float time, int times)
    {
        bool goesOn = times < 0 ? state.Loops : times == 0 || time < times * state.Length;
        float at = goesOn ? time % state.Length : Math.Min(time, state.Length);
        foreach (var track in state.Tracks)
            _targets[track.Target].Value = track.At(at);
    }

    struct Target
    {
        readonly Transform? _transform;
        readonly AnimatedProperty _property;
        readonly Visual? _visual;
        readonly Group? _group;
        readonly Vector3 _place, _angles, _scale;
        readonly Color _color;
        readonly float _own;

        public Target(Transform? transform, AnimatedProperty property)
        {
            _property = property;
            Neutral = property is AnimatedProperty.Move or AnimatedProperty.Turn or AnimatedProperty.Dissolve ? Vector4.Zero : Vector4.One;
            if (transform == null)
                return;
            _transform = transform;
            (_place, _angles, _scale) = (transform.LocalPosition, transform.LocalAngles, transform.LocalScale);
            _visual = transform.Object.GetComponentBelow<Visual>();
            _group = transform.Object.GetComponent<Group>();
            _color = _visual?.Color ?? Color.White;
            _own = property == AnimatedProperty.Swim ? (_visual as ModelVisual)?.SwimSpeed ?? 0 : _group?.Alpha ?? 1;
        }

        /// <summary>What leaves the object as it is.</summary>
        public Vector4 Neutral { get; }

        public Vector4 Value { get; set; }

        public Vector4 Before { get; set; }

        public readonly void Apply(float speed)
        {
            if (!_transform.Exists())
                return;
            var value = Value.AsVector3();
            switch (_property)
            {
                case AnimatedProperty.Move: _transform.LocalPosition = _place + value; break;
                case AnimatedProperty.Turn: _transform.LocalAngles = _angles + value; break;
                case AnimatedProperty.Scale: _transform.LocalScale = _scale * value; break;
                case AnimatedProperty.Alpha when _group.Exists(): _group.Alpha = _own * Value.X; break;
                case AnimatedProperty.Alpha when _visual.Exists(): _visual.Color = _visual.Color.WithAlpha(_color.A * Value.X); break;
                case AnimatedProperty.Color when _visual.Exists(): _visual.Color = _color * new Color(Value.X, Value.Y, Value.Z, Value.W); break;
                case AnimatedProperty.Swim when _visual is ModelVisual model: model.SwimSpeed = _own * Value.X * speed; break;
                case AnimatedProperty.Dissolve when _visual is ModelVisual model: model.Dissolve = Value.X; break;
            }
        }
    }
}
