namespace Oxnyl.Engine;

/// <summary>Is on or off, and changes when it is clicked.</summary>
public sealed class Toggle : Button
{
    bool _isOn;

    [Setting]
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value)
                return;
            _isOn = value;
            if (!IsCreated)
                return;
            Show(atOnce: false);
            if (value && Set.Exists())
                Set.TurnOffOthers(this);
            Changed.Raise(value);
        }
    }

    /// <summary>Seen only while it is on.</summary>
    [Setting]
    public SceneObject? Mark { get; set; }

    /// <summary>Slides from left to right when it is switched on, each time this far from its anchors.</summary>
    [Setting]
    public RectTransform? Knob { get; set; }

    [Setting]
    public float KnobReach { get; set; } = 24;

    /// <summary>Of the toggles of a set one is on: tabs, choices.</summary>
    [Setting]
    public ToggleSet? Set { get; set; }

    public Signal<bool> Changed { get; } = new();

    protected override void OnCreated()
    {
        Show(atOnce: true);
        if (Set.Exists())
            Set.Add(this);
    }

    /// <summary>Who builds it in code sets its parts only after its creation.</summary>
    protected override void OnStart() => Show(atOnce: true);

    private protected override void OnClicked()
    {
        if (!_isOn || !Set.Exists())
            IsOn = !_isOn;
        base.OnClicked();
    }

    void Show(bool atOnce)
    {
        if (Mark.Exists())
            Mark.IsActive = _isOn;
        if (!Knob.Exists())
            return;
        var place = Knob.AnchoredPosition with { X = _isOn ? KnobReach : -KnobReach };
        Knob.KillTweens();
        if (atOnce)
            Knob.AnchoredPosition = place;
        else
            Knob.SlideTo(place, 0.14f);
    }
}

/// <summary>Keeps one of its toggles on.</summary>
public sealed class ToggleSet : Component
{
    readonly List<Toggle> _toggles = [];

    public Toggle? Current => _toggles.Find(static toggle => toggle.Exists() && toggle.IsOn);

    internal void Add(Toggle toggle)
    {
        _toggles.RemoveAll(static old => old.IsDestroyed);
        _toggles.Add(toggle);
        if (toggle.IsOn)
            TurnOffOthers(toggle);
    }

    internal void TurnOffOthers(Toggle chosen)
    {
        for (int i = 0; i < _toggles.Count; i++)
        {
            if (_toggles[i].Exists() && _toggles[i] != chosen)
                _toggles[i].IsOn = false;
        }
    }
}
