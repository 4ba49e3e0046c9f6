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
            var made = template.Exists() && PoolTransform.Exists() ? template.Copy() : null;
            if (made != null)
                CreateModel(id, made, null);
            callback?.Invoke(made?.GetComponent<T>());
        });
    }

    protected override void OnCreateModel(int id, Queue<Component> kept, Action? callback)
    {
        if (Config_Effect.GetData(id) is not { Path.Length: > 0 } row)
        {
            callback?.Invoke();
            return;
        }
        Resources.OnAsyncCreate(row.Path, copy =>
        {
            if (copy.Exists() && PoolTransform.Exists())
                CreateModel(id, copy, kept.Enqueue);
            callback?.Invoke();
        });
    }

    protected override void OnNodeSetting(int id, Component node)
    {
        OnNodeSetting(node);
        Begin(id, node.Object);
        ClearTrail(node.Object);
    }

    protected override void OnNodeSetting(Component node)
    {
        base.OnNodeSetting(node);
        Controller(node.Object).SetActive(true);
    }

    protected override void OnNodeRest(Component node)
    {
        Hide(node.Object);
        if (delayExMap.TryGetValue(node.Object, out var delayed))
        {
            foreach (var part in delayed)
                part.UnInit();
        }
        effectToolMap.GetValueOrDefault(node.Object).OrNone()?.OnCustomDisable();
        ClearTrail(node.Object);
    }

    static NylEffectPoolController Controller(SceneObject obj) => obj.GetOrAddComponent<NylEffectPoolController>();

    void CreateModel(int id, SceneObject made, Action<Transform>? callback)
    {
        AllObjects.Add(made);
        made.Name = id.ToString();
        made.Transform.LocalScale = System.Numerics.Vector3.One;
        Hide(made);
        callback?.Invoke(made.Transform);
        Begin(id, made);
    }

    void Hide(SceneObject obj)
    {
        Controller(obj).SetActive(false);
        Park(obj.Transform);
    }

    /// <summary>Its late parts begin to wait, and its own hook to work.</summary>
    void Begin(int id, SceneObject obj)
    {
        if (!delayExMap.TryGetValue(obj, out var delayed))
            delayExMap[obj] = delayed = obj.GetComponentsBelow<DelayEx>();
        foreach (var part in delayed)
            part.OnInit(id);
        if (!effectToolMap.TryGetValue(obj, out var tool))
            effectToolMap[obj] = tool = obj.GetComponent<NylEffectTools>();
        tool.OrNone()?.OnReset(id, null);
    }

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
