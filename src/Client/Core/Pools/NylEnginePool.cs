using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Keeps the copies of templates under an object far from every scene. They are never switched off or destroyed while the pool lives, whichever
/// scenes come and go.
/// </summary>
public abstract class NylEnginePool : INylPoolMgr
{
    static readonly Vector3 _far = new(1500, 1500, 1500);

    /// <summary>What lies in the pool, oldest first. An entry is the component under which an object was given back.</summary>
    protected Dictionary<int, Queue<Component>> PoolMap { get; } = new(150);

    /// <summary>Every object that the pool has made.</summary>
    protected HashSet<SceneObject> AllObjects { get; } = [];

    protected Transform? PoolTransform { get; private set; }

    protected static NylExplorerMgr Resources => NylSingle.GetSingle<NylExplorerMgr>()!;

    public virtual void OnInit()
    {
        var root = new SceneObject("PoolRoot", NylSingle.GetSingle<NylSceneMgr>()!.SceneRoot?.Transform);
        PoolTransform = root.Transform;
        PoolTransform.LocalPosition = _far;
    }

    public virtual void UnInit()
    {
        foreach (var obj in AllObjects)
            obj.Destroy();
        AllObjects.Clear();
        PoolMap.Clear();
    }

    public virtual void Load<T>(int id, Action<T?>? callback)
        where T : Component
    {
        if (PoolMap.TryGetValue(id, out var kept) && kept.TryDequeue(out var entry) && entry is T known && known.Exists())
        {
            OnNodeSetting(id, known);
            callback?.Invoke(known);
        }
        else
            Make(id, callback);
    }

    public virtual void Push(int id, EngineObject? obj)
    {
        if (obj is not Component entry || !entry.Exists())
            return;
        var kept = QueueOf(id);
        if (kept.Contains(entry))
            return;
        kept.Enqueue(entry);
        OnNodeRest(entry);
    }

    public abstract void Create<T>(int id, Action<T?>? callback)
        where T : Component;

    public void Create(int id, Action? callback)
    {
        if (id < 1 || !PoolTransform.Exists() || PoolMap.ContainsKey(id))
            callback?.Invoke();
        else
            OnCreateModel(id, QueueOf(id), callback);
    }

    protected abstract void OnCreateModel(int id, Queue<Component> kept, Action? callback);

    /// <summary>An object leaves the pool.</summary>
    protected virtual void OnNodeSetting(int id, Component node) => OnNodeSetting(node);

    /// <summary>A new object goes to whoever asked for it.</summary>
    protected virtual void OnNodeSetting(Component node)
    {
        var transform = node.Transform;
        transform.SetParent(null, keepWorldPose: false);
        node.Object.SurviveSceneLoads();
        (transform.LocalScale, transform.LocalPosition) = (Vector3.One, Vector3.Zero);
    }

    protected virtual void OnNodeRest(Component node) => Park(node.Transform);

    /// <summary>What was made in advance joins its queue, if it could be made.</summary>
    protected static void Keep(Component? made, Queue<Component> kept, Action? callback)
    {
        if (made.Exists())
            kept.Enqueue(made);
        callback?.Invoke();
    }

    /// <summary>Shows an object by its parts, or hides and parks it.</summary>
    protected void SetVisiable(SceneObject obj, bool visible)
    {
        obj.GetOrAddComponent<NylEffectPoolController>().SetActive(visible);
        if (!visible)
            Park(obj.Transform);
    }

    protected void Park(Transform transform)
    {
        if (PoolTransform.Exists())
            transform.SetParent(PoolTransform);
        (transform.LocalPosition, transform.Rotation) = (Vector3.Zero, Quaternion.Identity);
    }

    void Make<T>(int id, Action<T?>? callback)
        where T : Component => Create<T>(id, made =>
    {
        if (made.Exists())
            OnNodeSetting(made);
        callback?.Invoke(made);
    });

    Queue<Component> QueueOf(int id)
    {
        if (!PoolMap.TryGetValue(id, out var kept))
            PoolMap[id] = kept = new Queue<Component>();
        return kept;
    }
}
