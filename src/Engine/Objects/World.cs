namespace Oxnyl.Engine;

/// <summary>
/// Everything that lives: scenes with their objects, routines, and the passes of a frame. A program has one at a time; a test makes its own
/// and disposes of it.
/// </summary>
public sealed class World : IDisposable
{
    static World? _current;

    readonly StepList<Component> _starting = new();
    readonly StepList<IFrameStep> _frameSteps = new();
    readonly StepList<ILateFrameStep> _lateSteps = new();
    readonly List<Component> _focusListeners = [];
    readonly List<EngineObject> _dying = [];

    public World(Application? application = null, IDrawingDevice? drawing = null, IInputDevice? input = null)
    {
        if (_current != null)
            throw new InvalidOperationException("Another world still lives");
        _current = this;
        Application = application ?? new Application();
        Time = new Time();
        Scenes = new SceneList();
        Drawing = new PictureMaker(drawing ?? new EmptyDrawingDevice());
        Input = input ?? new ManualInputDevice();
        Pointer = new PointerSystem(this);
    }

    public static World Current => _current ?? throw new InvalidOperationException("No world lives: the engine has not started, or has ended");

    public Time Time { get; }

    public SceneList Scenes { get; }

    public Application Application { get; }

    public BundleStore Bundles { get; } = new();

    public IInputDevice Input { get; }

    public PictureMaker Drawing { get; }

    public PointerSystem Pointer { get; }

    public SoundMixer Sound { get; } = new();

    public PhysicsSpace Physics { get; } = new();

    internal GlyphAtlas Glyphs => field ??= new GlyphAtlas();

    internal RoutineRunner Routines { get; } = new();

    internal TweenRunner Tweens { get; } = new();

    /// <summary>
    /// One frame: first frames, pointer events, tweens, frame passes, routines, late passes, the picture, what waits for its end, and the destroying of what has ended.
    /// </summary>
    public void RunFrame(float seconds)
    {
        Time.Advance(seconds);
        MainThread.RunPosted();
        _starting.Run(static component =>
        {
            if (!component.IsActive)
                return false;
            component.Start();
            return true;
        });
        Sound.RunFrame(seconds);
        Pointer.Step();
        Tweens.Step(Time.Delta);
        _frameSteps.Run(static step =>
        {
            if (((Component)step).IsActive)
                step.OnFrame();
            return false;
        });
        Routines.RunFrame();
        _lateSteps.Run(static step =>
        {
            if (((Component)step).IsActive)
                step.OnLateFrame();
            return false;
        });
        Drawing.Draw(this);
        Routines.RunEndOfFrame();
        for (int i = 0; i < _dying.Count; i++)
            _dying[i].DestroyNow();
        _dying.Clear();
    }

    public void TellFocus(bool focused)
    {
        for (int i = _focusListeners.Count - 1; i >= 0; i--)
        {
            if (i < _focusListeners.Count)
                _focusListeners[i].TellFocus(focused);
        }
    }

    /// <summary>Destroys everything, children before parents, lasting objects last.</summary>
    public void Clear()
    {
        Scenes.DestroyAll();
        Bundles.CloseAll();
        MainThread.Clear();
    }

    public void Dispose()
    {
        if (_current != this)
            return;
        Clear();
        _current = null;
    }

    internal void DestroyLater(EngineObject obj)
    {
        if (!_dying.Contains(obj))
            _dying.Add(obj);
    }

    internal void Register(Component component)
    {
        _starting.Add(component);
        if (component is IFrameStep frame)
            _frameSteps.Add(frame);
        if (component is ILateFrameStep late)
            _lateSteps.Add(late);
        if (ComponentShape.For(component.GetType()).ListensToFocus)
        {
            _focusListeners.RemoveAll(static listener => listener.IsDestroyed);
            _focusListeners.Add(component);
        }
    }

    /// <summary>Calls each entry once a frame, in the order of joining; what joins during a pass is called in the next one.</summary>
    sealed class StepList<T>
        where T : class
    {
        readonly List<T> _items = [];

        public void Add(T item) => _items.Add(item);

        /// <summary>Drops entries whose call returns true or whose component is gone.</summary>
        public void Run(Func<T, bool> call)
        {
            int count = _items.Count;
            int kept = 0;
            for (int i = 0; i < count; i++)
            {
                var item = _items[i];
                bool done = ((Component)(object)item).IsDestroyed;
                try
                {
                    done = done || call(item);
                }
                catch (Exception e)
                {
                    Log.Exception(e);
                }
                if (!done)
                    _items[kept++] = item;
            }
            _items.RemoveRange(kept, count - kept);
        }
    }
}
