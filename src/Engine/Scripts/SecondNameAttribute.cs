using System.Reflection;

namespace Oxnyl.Engine;

/// <summary>Scripts know each field of the class, and of the classes within it, by a second name as well: with this ending.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SecondNameAttribute(string ending) : Attribute
{
    public string Ending => ending;

    /// <summary>The field that has this second name, or null.</summary>
    internal static FieldInfo? Find(Type type, string name)
    {
        for (var outer = type; outer != null; outer = outer.DeclaringType)
        {
            if (outer.GetCustomAttribute<SecondNameAttribute>() is { } second && name.EndsWith(second.Ending, StringComparison.Ordinal))
                return type.GetField(name[..^second.Ending.Length]);
        }
        return null;
    }
}
