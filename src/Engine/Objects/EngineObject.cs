using System.Diagnostics.CodeAnalysis;

namespace Oxnyl.Engine;

/// <summary>Whatever the engine creates and can destroy: scene objects, components, assets.</summary>
public abstract class EngineObject
{
    public virtual string Name { get; set; } = "";

    /// <summary>Set from the moment of destruction on. Test it through <see cref="EngineObjects.Exists"/>, which also covers null.</summary>
    public bool IsDestroyed { get; private protected set; }

    public override string ToString() => IsDestroyed ? $"{GetType().Name} (destroyed)" : $"{GetType().Name} \"{Name}\"";
}

public static class EngineObjects
{
    /// <summary>The one test for an object that can be used: a destroyed one counts as none.</summary>
    public static bool Exists([NotNullWhen(true)] this EngineObject? obj) => obj is { IsDestroyed: false };

    /// <summary>The object, or null when it was destroyed: <c>target.OrNone()?.Hide()</c>.</summary>
    public static T? OrNone<T>(this T? obj)
        where T : EngineObject => obj.Exists() ? obj : null;

    /// <summary>Destroys a scene object with its children, or a single component, at the end of the frame.</summary>
    public static void Destroy(this EngineObject? obj)
    {
        if (!CanEnd(obj))
            return;
        if (obj is Asset asset)
            asset.DestroyNow();
        else
            World.Current.DestroyLater(obj);
    }

    /// <summary>Destroys at once, inside the call.</summary>
    public static void DestroyNow(this EngineObject? obj)
    {
        if (!CanEnd(obj))
            return;
        switch (obj)
        {
            case SceneObject sceneObject: sceneObject.Tear(); break;
            case Component component: component.Object.RemoveComponent(component); break;
            case Asset asset: asset.DestroyNow(); break;
        }
    }

    static bool CanEnd([NotNullWhen(true)] EngineObject? obj) =>
        obj is Transform ? throw new InvalidOperationException("A transform lives as long as its object") : obj.Exists();
}
