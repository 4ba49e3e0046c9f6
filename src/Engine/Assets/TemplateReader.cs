/*
 * Builds a SceneObject with its children from a TreeNode in two passes. The first, ReadObject,
 * makes the objects from the root down, adds their components and notes each with its source in
 * _components. The second hands the settings to Apply, which tries the short words of Place for a
 * transform and otherwise looks up a member by its key. Both ways end in Read, which turns a
 * parsed value into the type that the target wants and calls itself for the items of lists and
 * records. The notes and the root are fields, so one reader handles one tree at a time.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Makes templates of parsed trees. A builder passes its own look-up of assets and so checks every name and value.</summary>
public sealed class TemplateReader(Func<string, Type, EngineObject?> findAsset)
{
    /// <summary>
    /// Shares of the parent's rectangle, X from the left and Y from the bottom, so top-left is (0,
    /// 1). The names must match in case.
    /// </summary>
    static readonly Dictionary<string, Vector2> _anchors = new()
    {
        ["center"] = new(0.5f, 0.5f),
        ["top"] = new(0.5f, 1),
        ["bottom"] = new(0.5f, 0),
        ["left"] = new(0, 0.5f),
        ["right"] = new(1, 0.5f),
        ["top-left"] = new(0, 1),
        ["top-right"] = new(1, 1),
        ["bottom-left"] = new(0, 0),
        ["bottom-right"] = new(1, 0),
    };

    /// <summary>
    /// In the order of the tree, an object's components before those of its children; their
    /// settings are applied in this order.
    /// </summary>
    readonly List<(Component Component, TreeComponent Source)> _components = [];
    /// <summary>
    /// Set when the first pass has ended. FindInTree starts here, so no reference can be resolved
    /// before that.
    /// </summary>
    SceneObject _root = null!;

    public SceneObject Read(TreeNode node)
    {
        _components.Clear();
        _root = ReadObject(node, null);
        // References may point anywhere in the tree, so the whole stands first.
        foreach (var (component, source) in _components)
        {
            // Settings apply in their written order, so a later one can overwrite what an earlier
            // one set.
            foreach (var setting in source.Settings)
                Apply(component, setting);
        }
        return _root;
    }

    SceneObject ReadObject(TreeNode node, SceneObject? parent)
    {
        // The kind of transform is chosen when the object is made, so a Rect line is looked for
        // ahead of reading the components. Children of a rect become rects too, even without such
        // a line.
        bool isRect = parent?.Rect != null || node.Components.Exists(component => component.Kind == "Rect");
        var obj = SceneObject.NewTemplate(node.Name, isRect);
        if (parent != null)
        {
            obj.Transform.SetParent(parent.Transform, keepWorldPose: false);
            // A start value that the object's own layer setting may replace. Children are read
            // last and so inherit the result: what stands below layer=UI is on UI too until an
            // object names another.
            obj.Layer = parent.Layer;
        }
        foreach (var setting in node.Settings)
        {
            switch (setting.Key)
            {
                case "layer":
                    obj.Layer = Layers.Number(setting.Value.Text);
                    // A number below zero means that the name is not known.
                    if (obj.Layer < 0)
                        throw new ContentException($"there is no layer \"{setting.Value.Text}\"", setting.Line);
                    break;
                case "tag":
                    obj.Tag = setting.Value.Text;
                    break;
                case "hidden":
                    obj.IsActive = false;
                    break;
                default:
                    throw new ContentException($"an object has no setting \"{setting.Key}\": there are layer, tag and hidden", setting.Line);
            }
        }
        foreach (var component in node.Components)
            _components.Add((AddComponent(obj, component), component));
        foreach (var child in node.Children)
            ReadObject(child, obj);
        return obj;
    }

    static Component AddComponent(SceneObject obj, TreeComponent source)
    {
        // The object has its transform from the start, so these lines add nothing; their settings
        // go to the one that is there.
        if (source.Kind is "Rect" or "Transform")
            return obj.Transform;
        var type = ComponentShape.FindType(source.Kind) ?? throw new ContentException($"there is no component \"{source.Kind}\"", source.Line);
        return obj.AddComponent(type);
    }

    void Apply(Component component, TreeSetting setting)
    {
        // Place comes first, so its short words win over members of the same name. A key that it
        // refuses goes on to the look-up of members.
        if (component is Transform transform && Place(transform, setting))
            return;
        var member = ComponentShape.For(component.GetType()).Find(setting.Key)
            ?? throw new ContentException($"{component.GetType().Name} has no setting \"{setting.Key}\"", setting.Line);
        member.Set(component, Read(setting.Value, member.Type, setting.Line));
    }

    /// <summary>The short words that place an object.</summary>
    bool Place(Transform transform, TreeSetting setting)
    {
        var value = setting.Value;
        switch (setting.Key)
        {
            case "turn":
                // One number turns about Z: turn=90 gives the angles (0, 0, 90).
                transform.LocalAngles = value.Kind == TreeValueKind.Tuple ? Read<Vector3>(setting) : new Vector3(0, 0, Read<float>(setting));
                return true;
            case "scale":
                transform.LocalScale = value.Kind == TreeValueKind.Tuple ? Read<Vector3>(setting) : new Vector3(Read<float>(setting));
                return true;
        }
        if (transform is not RectTransform rect)
        {
            // False is no error yet: it lets Apply look for a member of that name.
            if (setting.Key != "at")
                return false;
            transform.LocalPosition = Read<Vector3>(setting);
            return true;
        }
        switch (setting.Key)
        {
            case "at":
                rect.AnchoredPosition = Read<Vector2>(setting);
                return true;
            case "size":
                rect.SizeDelta = Read<Vector2>(setting);
                return true;
            case "stretch":
                rect.Stretch();
                return true;
            case "margin":
                // The order is left, bottom, right, top. The upper corner moves inwards by
                // negative offsets: margin=10 gives (10, 10) and (-10, -10), margin=(1, 2, 3, 4)
                // gives (1, 2) and (-3, -4).
                var margin = value.Kind == TreeValueKind.Tuple ? Read<Vector4>(setting) : new Vector4(Read<float>(setting));
                rect.OffsetMin = new Vector2(margin.X, margin.Y);
                rect.OffsetMax = new Vector2(-margin.Z, -margin.W);
                return true;
            // Four numbers set the two anchor corners apart and leave the pivot alone; (0, 0, 1,
            // 1) spans the parent. This case must stand before the general one, which would read
            // the tuple as a Vector2 and fail.
            case "anchor" when value.Kind == TreeValueKind.Tuple && value.Items.Length == 4:
                var anchors = Read<Vector4>(setting);
                (rect.AnchorMin, rect.AnchorMax) = (new Vector2(anchors.X, anchors.Y), new Vector2(anchors.Z, anchors.W));
                return true;
            case "anchor":
                // A word that is not in the table is read as a Vector2, so anchor=0.5 means (0.5,
                // 0.5), while a misspelt name fails there with its line.
                if (value.Kind != TreeValueKind.Word || !_anchors.TryGetValue(value.Text, out var anchor))
                    anchor = Read<Vector2>(setting);
                // The same point of the object meets it, so that "top-left" puts the corner into the corner.
                rect.AnchorMin = rect.AnchorMax = rect.Pivot = anchor;
                return true;
            default:
                return false;
        }
    }

    T Read<T>(TreeSetting setting) => (T)Read(setting.Value, typeof(T), setting.Line)!;

    /// <summary>
    /// The form of the value is looked at first, then the wanted type. Text that fits no case falls
    /// through to the error at the end.
    /// </summary>
    object? Read(TreeValue value, Type type, int line)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        // A quoted "none" is ordinary text.
        if (value is { Kind: TreeValueKind.Word, Text: "none" } && !type.IsValueType)
            return null;
        if (value.Kind == TreeValueKind.List)
            return ReadList(value, type, line);
        if (value.Kind == TreeValueKind.Reference)
            return FindInTree(value.Text, type, line);
        if (value.Kind == TreeValueKind.Tuple)
            return ReadRecord(value, type, line) ?? ReadTuple(value, type, line);
        string text = value.Text;
        if (type == typeof(string))
            return text;
        // The result of the look-up is passed on even when it is null, so refusing a missing asset
        // is up to findAsset.
        if (type.IsAssignableTo(typeof(Asset)) || type == typeof(SceneObject))
            return findAsset(text, type);
        if (type == typeof(bool) && bool.TryParse(text, out bool yes))
            return yes;
        if (type.IsEnum && Enum.TryParse(type, text, ignoreCase: true, out object? member))
            return member;
        if (type == typeof(Color) && Color.TryParse(text, out var color))
            return color;
        // One number fills all parts: size=90 is (90, 90).
        if (type == typeof(Vector2) && TryNumber(text, out float both))
            return new Vector2(both);
        if (type == typeof(Vector4) && TryNumber(text, out float all))
            return new Vector4(all);
        // For whole-number types the conversion rounds, halves to the even neighbour: 2.5 becomes
        // 2. A bool written as a number also ends here, 0 as false and 1 as true.
        if (type.IsPrimitive && double.TryParse(text, CultureInfo.InvariantCulture, out double number))
            return Convert.ChangeType(number, type, CultureInfo.InvariantCulture);
        throw new ContentException($"\"{text}\" is not {Describe(type)}", line);
    }

    static object ReadTuple(TreeValue value, Type type, int line)
    {
        Span<float> parts = stackalloc float[4];
        int count = value.Items.Length;
        // The buffer holds four parts, so a longer tuple must skip the loop and go straight to the
        // error.
        bool isRead = count <= 4;
        for (int i = 0; isRead && i < count; i++)
            isRead = TryNumber(value.Items[i].Text, out parts[i]);
        if (isRead)
        {
            if (type == typeof(Vector2) && count == 2)
                return new Vector2(parts);
            if (type == typeof(Vector3) && count is 2 or 3)
                return new Vector3(parts);
            if (type == typeof(Vector4) && count == 4)
                return new Vector4(parts);
            if (type == typeof(Rect) && count == 4)
                return new Rect(parts[0], parts[1], parts[2], parts[3]);
            // The fourth part is 1 when it is left out.
            if (type == typeof(Color) && count is 3 or 4)
                return new Color(parts[0], parts[1], parts[2], count == 4 ? parts[3] : 1);
            if (type == typeof(Quaternion) && count == 3)
                return Angles.ToRotation(new Vector3(parts));
        }
        throw new ContentException($"{count} numbers in brackets are not {Describe(type)}", line);
    }

    /// <summary>A record of a component's own is written as the arguments of its constructor. None for any other type.</summary>
    object? ReadRecord(TreeValue value, Type type, int line)
    {
        // This holds for types declared inside a component class with exactly one public
        // constructor; null sends the others on to ReadTuple.
        if (type.DeclaringType?.IsAssignableTo(typeof(Component)) != true || type.GetConstructors() is not [var constructor])
            return null;
        var parts = constructor.GetParameters();
        if (parts.Length != value.Items.Length)
            throw new ContentException($"{Describe(type)} is ({string.Join(", ", parts.Select(part => part.Name))})", line);
        // Each item is read as the type of its parameter, so it may itself be a tuple, a list or a
        // reference.
        return constructor.Invoke([.. value.Items.Zip(parts, (item, part) => Read(item, part.ParameterType, line))]);
    }

    object ReadList(TreeValue value, Type type, int line)
    {
        var itemType = type.IsArray ? type.GetElementType()! : type.IsGenericType ? type.GetGenericArguments()[0]
            : throw new ContentException($"a list is not {Describe(type)}", line);
        // The items go into an array first, which serves both results. A type that is no array
        // must be an IList that can be made without arguments.
        var array = Array.CreateInstance(itemType, value.Items.Length);
        for (int i = 0; i < array.Length; i++)
            array.SetValue(Read(value.Items[i], itemType, line), i);
        if (type.IsArray)
            return array;
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (object? item in array)
            list.Add(item);
        return list;
    }

    object FindInTree(string path, Type type, int line)
    {
        var found = path == "." ? _root : _root.Transform.Find(path)?.Object
            ?? throw new ContentException($"there is no object \"{path}\" below \"{_root.Name}\"", line);
        if (type == typeof(SceneObject))
            return found;
        return found.GetComponent(type) ?? throw new ContentException($"\"{path}\" has no {type.Name}", line);
    }

    /// <summary>
    /// The invariant culture keeps the dot as decimal point whatever the language of the machine.
    /// </summary>
    static bool TryNumber(string text, out float number) => float.TryParse(text, CultureInfo.InvariantCulture, out number);

    static string Describe(Type type) => type.IsEnum ? $"one of {string.Join(", ", Enum.GetNames(type))}" : type.Name switch
    {
        "Single" or "Double" => "a number",
        "Int32" or "Int64" => "a whole number",
        "Boolean" => "true or false",
        "Color" => "a colour like #ffd451",
        var name => $"a {name}",
    };
}
