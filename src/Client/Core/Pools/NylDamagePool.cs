using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps the texts that show won gold.</summary>
public sealed class NylDamagePool
{
    static readonly Vector3 _far = new(500, 500, 500);

    readonly Queue<NylUIDamageNumber> DamagePool = new(20);

    /// <summary>Every text that was made.</summary>
    readonly HashSet<NylUIDamageNumber> GenerateSet = [];

    SceneObject? _pool;
    SceneObject? emptyDamage;

    public void OnInit()
    {
        DamagePool.Clear();
        GenerateSet.Clear();
        _pool = new SceneObject("DamagePool", NylSingle.root?.Transform, rect: true);
        _pool.Transform.LocalPosition = _far;
        NylSingle.GetSingle<NylExplorerMgr>()!.Load<SceneObject>("UI/Common/View/DamageText", template => emptyDamage = template, isUnload: false);
    }

    /// <summary>Hands over a text; none while the template is still on its way.</summary>
    public void Load(Action<NylUIDamageNumber?>? callback)
    {
        if (!_pool.Exists())
            return;
        if (DamagePool.TryDequeue(out var number))
            callback?.Invoke(number);
        else
            Create(callback);
    }

    public void Create(Action<NylUIDamageNumber?>? callback)
    {
        if (NylUITools.AddChild(_pool.OrNone()?.Transform, emptyDamage) is not { } made)
        {
            callback?.Invoke(null);
            return;
        }
        var number = new NylUIDamageNumber();
        GenerateSet.Add(number);
        number.OnAwake(made.Transform);
        callback?.Invoke(number);
    }

    public void Push(NylUIDamageNumber number)
    {
        if (!_pool.Exists() || !number.node.Exists() || DamagePool.Contains(number))
            return;
        DamagePool.Enqueue(number);
        number.Stop();
        // The pool lies outside of the canvas, where one that has not faded would be drawn a hundred times as large in every frame.
        number.DamageText.OrNone()?.Color = Color.White.WithAlpha(0);
        number.node.SetParent(_pool.Transform, keepWorldPose: false);
        (number.node.LocalPosition, number.node.Rotation) = (Vector3.Zero, Quaternion.Identity);
    }

    /// <summary>Calls all texts back.</summary>
    public void Push()
    {
        foreach (var number in GenerateSet)
            Push(number);
    }
}
