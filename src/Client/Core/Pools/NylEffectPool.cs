/*
 * Copies effect templates and readies the copies for use and for rest. CreateModel registers a
 * fresh copy, hides it and starts its late parts and its hook. OnNodeSetting shows a node and
 * starts them again, while OnNodeRest hides it and stops them. Three maps, keyed by the object,
 * hold the parts found on the first search, until OnInit or UnInit empties them.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps the effects of the table. An effect in the pool is hidden, but never switched off as an object: that would cost more than it saves.</summary>
public sealed class NylEffectPool : NylEnginePool
{
    readonly Dictionary<SceneObject, List<Trail>> trailMap = new(150);
    readonly Dictionary<SceneObject, List<DelayEx>> delayExMap = new(150);
    readonly Dictionary<SceneObject, NylEffectTools?> effectToolMap = new(150);

    public override void OnInit()
    {
        ForgetParts();
        base.OnInit();
    }

    public override void UnInit()
    {
        // With empty maps DeletDelayExp and DeletEffect would do nothing, so the parts are
        // forgotten only after the base has finished.
        base.UnInit();
        ForgetParts();
    }

    public override void Create<T>(int id, Action<T?>? callback)
        where T : class
    {
        if (Config_Effect.GetData(id) is not { Path.Length: > 0 } row)
        {
            callback?.Invoke(null);
            return;
        }
        Resources.Load<SceneObject>(row.Path, template =>
        {
            // The pool's transform may be gone when the template arrives; then nothing is copied
            // and the callback gets null.
            var made = template.Exists() && PoolTransform.Exists() ? template.Copy() : null;
            if (made != null)
                CreateModel(id, made, null);
            // A copy without a T gives null too, though it stays registered in AllObjects.
            callback?.Invoke(made?.GetComponent<T>());
        });
    }

    /// <summary>Makes a copy for the pool in one of the next frames.</summary>
    public void CreateAsync(int id, string? path, Action<Transform?> callback)
    {
        if (string.IsNullOrEmpty(path))
        {
            callback(null);
            return;
        }
        Resources.OnAsyncCreate(path, copy =>
        {
            if (copy.Exists() && PoolTransform.Exists())
                CreateModel(id, copy, callback);
            else
                callback(null);
        });
    }

    protected override void OnCreateModel(int id, Queue<Component> kept, Action? callback) =>
        CreateAsync(id, Config_Effect.GetData(id)?.Path, made => Keep(made, kept, callback));

    protected override void OnNodeSetting(int id, Component node)
    {
        OnNodeSetting(node);
        DelayExp(id, node.Object);
        AdditionalEffect(id, node.Object, null);
        ClearTrail(node.Object);
    }

    protected override void OnNodeSetting(Component node)
    {
        base.OnNodeSetting(node);
        SetVisiable(node.Object, true);
    }

    protected override void OnNodeRest(Component node)
    {
        SetVisiable(node.Object, false);
        // An alarm left running would switch the part on while the effect rests.
        DeletDelayExp(node.Object);
        DeletEffect(node.Object);
        ClearTrail(node.Object);
    }

    void CreateModel(int id, SceneObject made, Action<Transform>? callback)
    {
        AllObjects.Add(made);
        made.Name = id.ToString();
        made.Transform.LocalScale = System.Numerics.Vector3.One;
        SetVisiable(made, false);
        // The callback comes before the late parts and the hook start, whereas Create calls its
        // own after both.
        callback?.Invoke(made.Transform);
        DelayExp(id, made);
        AdditionalEffect(id, made, null);
    }

    /// <summary>Its late parts begin to wait.</summary>
    void DelayExp(int id, SceneObject obj)
    {
        // Searched once per object, so parts added later are not seen.
        if (!delayExMap.TryGetValue(obj, out var delayed))
            delayExMap[obj] = delayed = obj.GetComponentsBelow<DelayEx>();
        foreach (var part in delayed)
            part.OnInit(id);
    }

    void DeletDelayExp(SceneObject obj)
    {
        if (!delayExMap.TryGetValue(obj, out var delayed))
            return;
        foreach (var part in delayed)
            part.UnInit();
    }

    /// <summary>Its own hook begins to work.</summary>
    void AdditionalEffect(int id, SceneObject obj, Transform? slot)
    {
        // A missing hook is stored as null, which also spares the next search.
        if (!effectToolMap.TryGetValue(obj, out var tool))
            effectToolMap[obj] = tool = obj.GetComponent<NylEffectTools>();
        tool.OrNone()?.OnReset(id, slot);
    }

    void DeletEffect(SceneObject obj) => effectToolMap.GetValueOrDefault(obj).OrNone()?.OnCustomDisable();

    /// <summary>
    /// Runs when a node is set up and when it is put to rest, so that no old streak shows in the
    /// next use.
    /// </summary>
    void ClearTrail(SceneObject obj)
    {
        if (!trailMap.TryGetValue(obj, out var trails))
            trailMap[obj] = trails = obj.GetComponentsBelow<Trail>();
        foreach (var trail in trails)
            trail.Clear();
    }

    void ForgetParts()
    {
        trailMap.Clear();
        delayExMap.Clear();
        effectToolMap.Clear();
    }
}
