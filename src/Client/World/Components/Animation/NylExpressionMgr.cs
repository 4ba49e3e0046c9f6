using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public enum ZqExpressionQueueType
{
    None, Buff, Skill, Wing, Weapon,
}

/// <summary>
/// Plays the rows of <see cref="Config_Expression"/> on one model: effects, sounds, a shake of the camera. Each play has a number, by which all that it
/// still shows is taken back.
/// </summary>
public sealed class NylExpressionMgr
{
    readonly Dictionary<int, Play> plays = [];

    /// <summary>The plays of buffs that cover each other, oldest first.</summary>
    readonly List<int> buffQueue = [];

    /// <summary>The unit; none for a model in a view.</summary>
    public NylUnit? own { get; private set; }

    /// <summary>The root of the model. When it is gone, another one may have this manager.</summary>
    public Transform? master { get; private set; }

    /// <summary>The number of the last play.</summary>
    public int Index { get; private set; }

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    public void OnInit(NylUnit unit)
    {
        OnInit(unit.Transform);
        own = unit;
    }

    public void OnInit(Transform root)
    {
        (master, own) = (root, null);
        ClearData();
    }

    /// <summary>Forgets all plays, and takes nothing back.</summary>
    public void ClearData()
    {
        plays.Clear();
        buffQueue.Clear();
    }

    /// <param name="position">Of the effects, as seen from where they hold on.</param>
    /// <returns>The number of the play; -1 when there is no such expression.</returns>
    public int Load(int id, Vector3 position, bool isHit, ZqExpressionQueueType queue) => Begin(master, id, position, queue == ZqExpressionQueueType.Buff);

    /// <summary>The same on a part of a model that a view shows.</summary>
    public int ChoseRoleLoad(Transform? slot, int id, ZqExpressionQueueType queue) => Begin(slot, id, Vector3.Zero, false);

    /// <summary>A play that has not begun yet comes all the same.</summary>
    public void UnLoad(int index)
    {
        if (!NylSingle.root.Exists() || !plays.Remove(index, out var play))
            return;
        buffQueue.Remove(index);
        foreach (int timer in play.TimerInts)
            Timers.RemoveTimer(timer);
        foreach (var (id, effect) in play.effectList)
            Pools.Push<NylEffectPool>(id, effect);
        foreach (var (id, sound) in play.soundList)
            Pools.Push<NylSoundPool>(id, sound);
    }

    public void UnLoad()
    {
        foreach (int index in plays.Keys)
            UnLoad(index);
        ClearData();
    }

    /// <summary>Ends all plays of one expression.</summary>
    [ForOthers]
    public void UnLoadExpression(int id)
    {
        foreach (var (index, play) in plays)
        {
            if (play.ExpressionId == id)
                UnLoad(index);
        }
    }

    /// <summary>Shows or hides the effects.</summary>
    public void SetActive(bool active)
    {
        foreach (var play in plays.Values)
        {
            foreach (var (_, effect) in play.effectList)
                ZqEngineTools.SetActive(effect, active);
        }
    }

    int Begin(Transform? slot, int id, Vector3 position, bool covers)
    {
        if (Config_Expression.GetData(id) is not { } row)
            return -1;
        int index = ++Index;
        var (unit, life) = (own, own?.Life ?? 0);
        int delay = NylSingle.GetSingle<NylExplorerMgr>()?.ExpressionDatas.GetValueOrDefault(id).FreeDelay ?? 0;
        Timers.AfterMilliseconds(delay, () =>
        {
            // The model may serve another unit by now.
            if (!slot.Exists() || unit?.Lasts(life) == false)
                return;
            var play = plays[index] = new Play(id);
            StartEffects(row.Expression?.Effect, play, index, slot, position);
            StartSounds(row.Expression?.Sound?.SoundSeting ?? [], play, index, slot);
            StartShake(row);
            if (covers)
                Cover(index);
        });
        return index;
    }

    void StartEffects(Config_Expression.ClassExpression.ClassEffect? effects, Play play, int index, Transform slot, Vector3 position)
    {
        for (int i = 0; i < effects?.PathId?.Length; i++)
        {
            int id = effects.PathId[i];
            if (id < 1)
                continue;
            var point = NylUnitTools.FindTransformByName(effects.Slot?.ElementAtOrDefault(i), slot);
            bool staysBehind = effects.Isfollow?.ElementAtOrDefault(i) ?? false;
            play.TimerInts.Add(Timers.After(effects.Delay?.ElementAtOrDefault(i) ?? 0, () => Pools.Load<NylEffectPool, Transform>(id, effect =>
            {
                if (!effect.Exists())
                    return;
                if (!IsPlaying(index))
                {
                    Pools.Push<NylEffectPool>(id, effect);
                    return;
                }
                Attach(effect, point.OrNone(), position, staysBehind);
                if (effect.Object.GetComponent<NylRecyclePool>() == null)
                    play.effectList.Add(new(id, effect));
            })));
        }
    }

    void Attach(Transform effect, Transform? point, Vector3 position, bool staysBehind)
    {
        ZqEngineTools.SetRenderLayer(own, effect.Object);
        if (own is { IsPlayer: true, IsMaster: true } && point != null && point.Object.Layer != effect.Object.Layer)
            ZqEngineTools.SetLayer(effect, point.Object.Layer, spareEffects: true);
        effect.Position = position;
        effect.SetParent(point, keepWorldPose: false);
        // The pool does not know where an effect will be put.
        effect.Object.GetComponent<NylFollowPoint>()?.OnReset(0, point);
        if (staysBehind)
            effect.SetParent(null);
    }

    void StartSounds(Config_Expression.ClassExpression.ClassSound.ClassSoundSeting[] sounds, Play play, int index, Transform slot)
    {
        foreach (var sound in sounds)
        {
            int id = sound.PathId;
            if (id < 1)
                continue;
            play.TimerInts.Add(Timers.After(sound.Delay, () => Pools.Load<NylSoundPool, SoundSource>(id, source =>
            {
                if (!source.Exists())
                    return;
                if (!IsPlaying(index) || !slot.Exists() || own is { IsHide: true })
                {
                    Pools.Push<NylSoundPool>(id, source);
                    return;
                }
                source.Transform.SetParent(slot, keepWorldPose: false);
                source.Play();
                // A sound with an end rings out whatever becomes of the play: that is what brings it back.
                if (source.Loops)
                    play.soundList.Add(new(id, source));
                else
                    Timers.After(source.Clip.OrNone()?.Length ?? 0, () => Pools.Push<NylSoundPool>(id, source));
            })));
        }
    }

    /// <summary>Only what the player has caught himself shakes his picture.</summary>
    void StartShake(Config_Expression row)
    {
        if (!NylCoreSetting.EnableVibration || (own != null && (own.BeKillTarget == null || own.BeKillTarget != NylCamController.Instance?.Master)))
            return;
        var root = master;
        if (row.Shake is { } shake && new Vector3(shake.X, shake.Y, shake.Z) is var strength && strength != Vector3.Zero)
        {
            Timers.After(shake.Delay, () =>
            {
                if (root.Exists())
                    NylCamController.Instance?.Shake(strength, shake.SheekTime);
            });
        }
        if (row.Vibrate is { VibrateTime: > 0 } vibrate)
            Timers.After(vibrate.Delay, World.Current.Application.Vibrate);
    }

    /// <summary>A unit shows only so many buffs: the oldest makes way.</summary>
    void Cover(int index)
    {
        if (buffQueue.Count > 0 && buffQueue.Count >= (int)NylGameCommon.GetConstantConfValue(ZqConstantType.ExpressionQueueCapacity))
            UnLoad(buffQueue[0]);
        buffQueue.Add(index);
    }

    bool IsPlaying(int index) => master.Exists() && plays.ContainsKey(index);

    /// <summary>An object of a pool, and the id under which it goes back.</summary>
    readonly record struct PamerData(int id, Component effect);

    sealed class Play(int expressionId)
    {
        public readonly int ExpressionId = expressionId;
        public readonly List<PamerData> effectList = [], soundList = [];
        public readonly List<int> TimerInts = [];
    }
}
