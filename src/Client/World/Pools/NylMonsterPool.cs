using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps the objects of ended units with their models, by the id of their row. It makes none: the factory does.</summary>
public sealed class NylMonsterPool : NylEnginePool
{
    public override void OnInit()
    {
        base.OnInit();
        PoolTransform!.LocalPosition += new Vector3(1000);
    }

    public override void Push(int id, EngineObject? obj)
    {
        base.Push(id, obj);
        (obj as NylUnit).OrNone()?.OnActive();
    }

    public override void Create<T>(int id, Action<T?>? callback)
        where T : class => callback?.Invoke(null);

    /// <summary>The unit's object ends with the pool, wherever it is then.</summary>
    public void OnPopMap(NylUnit unit) => AllObjects.Add(unit.Object);

    protected override void OnCreateModel(int id, Queue<Component> kept, Action? callback) => callback?.Invoke();
}
