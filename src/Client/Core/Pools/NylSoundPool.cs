using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Plays the sounds of the table, and turns them down and up with the player's two switches: looped sounds are music, all others go by the
/// switch for sounds.
/// </summary>
public sealed class NylSoundPool : NylEnginePool
{
    const string Template = "Sound/audion";

    /// <summary>What every button answers with.</summary>
    const int PressSound = 11017;

    readonly List<int> DeathAudio = [];
    readonly HashSet<LockAudio> bgmSources = [];
    readonly HashSet<LockAudio> audioSources = [];

    /// <summary>Sources that their users keep for good.</summary>
    readonly HashSet<LockAudio> StrippingAudio = [];

    /// <summary>When the sounds that were played once come back.</summary>
    readonly Dictionary<SoundSource, int> _ends = [];

    /// <summary>What starts each sound and ends each source is made once: a table plays dozens in a second.</summary>
    readonly Dictionary<int, Action<SoundSource?>> _starts = [];
    readonly Dictionary<SoundSource, Func<bool>> _returns = [];

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    public override void OnInit()
    {
        base.OnInit();
        World.Current.Pointer.ButtonClicked.Remove(PlayPress);
        World.Current.Pointer.ButtonClicked.Add(PlayPress);
    }

    public override void UnInit()
    {
        bgmSources.Clear();
        audioSources.Clear();
        _returns.Clear();
        base.UnInit();
    }

    public override void Push(int id, EngineObject? obj)
    {
        base.Push(id, obj);
        if (obj is not Component entry || !entry.Exists() || entry.Object.GetComponent<SoundSource>() is not { } source)
            return;
        source.Stop();
        if (_ends.Remove(source, out int timer))
            Timers.RemoveTimer(timer);
    }

    public override void Create<T>(int id, Action<T?>? callback)
        where T : class
    {
        if (Config_Sound.GetData(id) is not { Path.Length: > 0 } row)
        {
            callback?.Invoke(null);
            return;
        }
        Resources.Load<SceneObject>(Template, template => CreateModel(row, template.Exists() && PoolTransform.Exists() ? template.Copy() : null, callback));
    }

    /// <summary>Plays a sound; a looped one until it is given back.</summary>
    public void OnAutoPlayAudio(int audioId)
    {
        if (audioId < 1)
            return;
        if (!_starts.TryGetValue(audioId, out var start))
            _starts[audioId] = start = StartOf(audioId);
        Load(audioId, start);
    }

    /// <summary>Gives back the first source that was made for a sound; music is not among them.</summary>
    public void OnPushSingleAudio(int audioId)
    {
        if (audioId < 1)
            return;
        foreach (var audio in audioSources)
        {
            if (audio.AudioId != audioId)
                continue;
            Push(audioId, audio.Source);
            return;
        }
    }

    /// <summary>Leaves a source to its user, who keeps it beyond the end of the pool. The switches still reach it.</summary>
    public void OnStrippingAudio(int id, SoundSource? source)
    {
        if (!source.Exists() || Config_Sound.GetData(id) is not { } row)
            return;
        AllObjects.Remove(source.Object);
        StrippingAudio.Add(new LockAudio(id, source, 0, row.AudioVolume));
    }

    /// <summary>Applies the switches.</summary>
    public void OnSettingAudio()
    {
        Apply(bgmSources, NylCoreSetting.EnableBgm);
        Apply(audioSources, NylCoreSetting.EnableAudio);
        Apply(StrippingAudio, NylCoreSetting.EnableAudio);
    }

    [ForOthers]
    public void OnPlayDeathAudio()
    {
        if (DeathAudio.Count == 0)
        {
            foreach (var (id, row) in Config_Sound.Datas)
            {
                if (row.IsDeath)
                    DeathAudio.Add(id);
            }
        }
        if (DeathAudio.Count > 0)
            OnAutoPlayAudio(DeathAudio[Random.Shared.Next(DeathAudio.Count)]);
    }

    /// <summary>Forgets a source: the switches do not reach it any more.</summary>
    [ForOthers]
    public void OnPushAudio(int id, SoundSource? source)
    {
        foreach (var sources in (ReadOnlySpan<HashSet<LockAudio>>)[bgmSources, audioSources, StrippingAudio])
            sources.RemoveWhere(audio => audio.AudioId == id && audio.Source == source);
    }

    protected override void OnCreateModel(int id, Queue<Component> kept, Action? callback) =>
        CreateAsync<Transform>(Config_Sound.GetData(id), made => Keep(made, kept, callback));

    static void Apply(HashSet<LockAudio> sources, bool isOn)
    {
        foreach (var audio in sources)
        {
            if (audio.Source.Exists())
                audio.Source.Volume = isOn ? audio.MaxVolume : audio.MinVolume;
        }
    }

    Action<SoundSource?> StartOf(int id) => source =>
    {
        if (!source.Exists())
            return;
        source.Play();
        if (source.Loops)
            return;
        if (!_returns.TryGetValue(source, out var end))
            _returns[source] = end = ReturnOf(id, source);
        int timer = Timers.AddTimer(end, source.Clip.OrNone()?.Length ?? 0, 0, 0);
        if (timer >= 0)
            _ends[source] = timer;
    };

    Func<bool> ReturnOf(int id, SoundSource source) => () =>
    {
        _ends.Remove(source);
        Push(id, source);
        return false;
    };

    void PlayPress(Button button) => OnAutoPlayAudio(PressSound);

    void CreateAsync<T>(Config_Sound? row, Action<T?> callback)
        where T : Component
    {
        if (row is { Path.Length: > 0 })
            Resources.OnAsyncCreate(Template, copy => CreateModel(row, PoolTransform.Exists() ? copy : null, callback));
        else
            callback(null);
    }

    void CreateModel<T>(Config_Sound row, SceneObject? made, Action<T?>? callback)
        where T : Component
    {
        if (made?.GetComponent<SoundSource>() is not { } source)
        {
            callback?.Invoke(null);
            return;
        }
        AllObjects.Add(made);
        made.Transform.SetParent(PoolTransform, keepWorldPose: false);
        Resources.Keep(row.Path);
        Resources.Load<SoundClip>(row.Path, clip =>
        {
            if (source.Exists())
                (source.Clip, source.Loops, source.PlaysOnWake) = (clip, row.IsLoop, false);
            (row.IsLoop ? bgmSources : audioSources).Add(new LockAudio(row.UID, source, 0, row.AudioVolume));
            source.Volume = (row.IsLoop ? NylCoreSetting.EnableBgm : NylCoreSetting.EnableAudio) ? row.AudioVolume : 0;
            callback?.Invoke(source.OrNone()?.Object.GetComponent<T>());
        });
    }

    /// <summary>A source with its volume when its switch is off, and when it is on.</summary>
    readonly record struct LockAudio(int AudioId, SoundSource Source, float MinVolume, float MaxVolume);
}
