/*
 * Copies an object tree in three steps: CopyTree builds the new objects and notes the twin of each
 * source, CopySettings carries over the marked settings, and WakeTree comes last, when the
 * settings are in place. The settings wait for the whole tree because one may refer to an object
 * anywhere in it, whose twin must already be known.
 */
using System.Collections;

namespace Oxnyl.Engine;

/// <summary>Makes living copies of templates and of living objects.</summary>
static class ObjectCopier
{
    public static SceneObject Copy(SceneObject source, Transform? parent)
    {
        var twins = new Dictionary<EngineObject, EngineObject>();
        var copy = CopyTree(source, parent, twins);
        foreach (var (from, to) in twins)
        {
            if (from is Component component)
                CopySettings(component, (Component)to, twins);
        }
        copy.WakeTree();
        return copy;
    }

    static SceneObject CopyTree(SceneObject source, Transform? parent, Dictionary<EngineObject, EngineObject> twins)
    {
        var copy = new SceneObject(source.Name, parent, source.Rect != null) { Tag = source.Tag, Layer = source.Layer, IsActive = source.IsActive };
        twins[source] = copy;
        foreach (var component in source.Components)
        {
            // The new object already has its transform, so that one is paired instead of attached.
            // Other components need a constructor without parameters.
            twins[component] = component is Transform
                ? copy.Transform
                : copy.Attach((Component)Activator.CreateInstance(component.GetType())!);
        }
        foreach (var child in source.Transform.Children)
            CopyTree(child.Object, copy.Transform, twins);
        return copy;
    }

    static void CopySettings(Component from, Component to, Dictionary<EngineObject, EngineObject> twins)
    {
        foreach (var setting in ComponentShape.For(from.GetType()).Settings)
            setting.Set(to, Twin(setting.Get(from), twins));
    }

    /// <summary>References into the copied tree point into the copy; a list is copied, so that no two objects share one.</summary>
    static object? Twin(object? value, Dictionary<EngineObject, EngineObject> twins)
    {
        switch (value)
        {
            case EngineObject obj:
                // An object outside the copied tree has no twin and stays shared with the source.
                return twins.GetValueOrDefault(obj, obj);
            // Arrays have to be caught before IList, which they also implement, because their
            // length is fixed and Add would throw.
            case Array array:
                var copy = Array.CreateInstance(array.GetType().GetElementType()!, array.Length);
                for (int i = 0; i < array.Length; i++)
                    copy.SetValue(Twin(array.GetValue(i), twins), i);
                return copy;
            case IList list:
                var result = (IList)Activator.CreateInstance(list.GetType())!;
                foreach (object? item in list)
                    result.Add(Twin(item, twins));
                return result;
            default:
                return value;
        }
    }
}
