/*
 * Converts a template or scene once and remembers the outcome. Build reads the trees with their
 * bases merged in, resolves asset names, checks the result and writes it as text. A base goes
 * through ConvertOnce before anything is taken from it, so conversions nest, and _open tells which
 * are under way. Read keeps the merged trees and hands out copies, because Resolve, PointInto and
 * Merge change trees in place. Needs grows with each resolved name, so it covers only the files
 * converted so far.
 */
using System.Text;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Checks views, scenes and models against the component classes, puts in the templates that they begin with, and notes which bundles they need.
/// </summary>
sealed class TemplateConverter(AssetIndex assets)
{
    /// <summary>
    /// Merged trees in which the file's own asset names are still as written; parts that came from
    /// a base are resolved already. A file with an entry in _done has its trees here, which
    /// RootNameOf relies on.
    /// </summary>
    readonly Dictionary<SourceFile, List<TreeNode>> _trees = [];
    readonly HashSet<SourceFile> _open = [];
    /// <summary>
    /// An entry alone is a success, a mistake alone is the file's own, and neither means that a
    /// base failed.
    /// </summary>
    readonly Dictionary<SourceFile, (BuiltEntry? Entry, ContentException? Mistake)> _done = [];

    /// <summary>The bundles that each bundle needs.</summary>
    public Dictionary<string, HashSet<string>> Needs { get; } = [];

    public static bool Takes(SourceFile file) => file.Ending is ".tree" or ".scene";

    /// <summary>Null when the file begins as one with a mistake, which is told there.</summary>
    public BuiltEntry? Convert(SourceFile file)
    {
        var (entry, mistake) = ConvertOnce(file);
        return mistake == null ? entry : throw mistake;
    }

    /// <summary>Null for a file with a mistake.</summary>
    public string? RootNameOf(SourceFile file) => ConvertOnce(file).Entry == null ? null : _trees[file][0].Name;

    (BuiltEntry? Entry, ContentException? Mistake) ConvertOnce(SourceFile file)
    {
        if (_done.TryGetValue(file, out var known))
            return known;
        // Must come before Build, which reaches the check for circles in PutInBases.
        _open.Add(file);
        try
        {
            return _done[file] = (Build(file), null);
        }
        catch (ContentException e)
        {
            return _done[file] = (null, e);
        }
        catch (BrokenBasisException)
        {
            // If A begins as B and B as C, and C has a mistake, only C keeps the exception; B and
            // A end here, and Convert gives null for them.
            return _done[file] = (null, null);
        }
        finally
        {
            _open.Remove(file);
        }
    }

    BuiltEntry Build(SourceFile file)
    {
        var trees = Read(file);
        // A scene may have several roots, a ".tree" just one.
        if (trees.Count == 0 || (trees.Count > 1 && file.Ending == ".tree"))
            throw new ContentException("a template has one object at its root");
        var reader = new TemplateReader((_, _) => null);
        foreach (var tree in trees)
        {
            // Names from a base are whole paths by now and are looked up again, which notes their
            // bundles for this file's bundle too.
            Resolve(tree, file);
            reader.Read(tree);
            CheckNeeds(tree);
        }
        return new BuiltEntry(file.Bundle, file.AssetName, "", Encoding.UTF8.GetBytes(TreeText.Write(trees)));
    }

    /// <summary>
    /// Works on merged trees, so a needed setting may come from a base. The base must have its own
    /// complete as well, since it passes through Build first.
    /// </summary>
    static void CheckNeeds(TreeNode node)
    {
        foreach (var component in node.Components)
        {
            // Components of an unknown kind are passed over here.
            var missing = ComponentShape.FindType(component.Kind) is { } type
                ? ComponentShape.For(type).Settings.FirstOrDefault(member =>
                    !component.Settings.Exists(setting => setting.Key.Equals(member.Name, StringComparison.OrdinalIgnoreCase)) && member.IsNeeded)
                : null;
            if (missing != null)
                throw new ContentException($"{component.Kind} needs the setting \"{missing.Name}\"", component.Line);
        }
        node.Children.ForEach(CheckNeeds);
    }

    /// <summary>The objects of a file, with all bases put in. Each is read once; users get copies of their own.</summary>
    List<TreeNode> Read(SourceFile file)
    {
        if (_trees.TryGetValue(file, out var known))
            return known.ConvertAll(Copy);
        var trees = TreeText.Parse(File.ReadAllText(file.FullPath)).ConvertAll(node => PutInBases(node, file, ""));
        // Kept before Build resolves anything, and only if parsing and all bases succeeded.
        _trees[file] = trees;
        return trees.ConvertAll(Copy);
    }

    /// <summary>
    /// The path is the node's place below the root of the file, such as "Body/Fin/", and "" for the
    /// root itself.
    /// </summary>
    TreeNode PutInBases(TreeNode node, SourceFile file, string path)
    {
        for (int i = 0; i < node.Children.Count; i++)
            node.Children[i] = PutInBases(node.Children[i], file, $"{path}{node.Children[i].Name}/");
        if (node.Base == null)
            return node;
        var source = assets.Find(node.Base, file, node.Line, Takes);
        // Has to stand before ConvertOnce, which knows no outcome yet for an open file and would
        // go round without end. If A begins as B and B as A, converting A first puts the mistake
        // on B.
        if (_open.Contains(source))
            throw new ContentException($"\"{source.Key}\" begins as itself", node.Line);
        if (ConvertOnce(source).Entry == null)
            throw new BrokenBasisException();
        // Of a scene with several roots, the first is the basis.
        var basis = Read(source)[0];
        // Its pictures are named from its own folder.
        Resolve(basis, source);
        // Done before Merge, because the references that the node itself brings already start from
        // this file's root.
        if (path != "")
            PointInto(path, basis);
        return Merge(basis, node);
    }

    /// <summary>References of a template that stands within another one start from its own place there.</summary>
    static void PointInto(string path, TreeNode node)
    {
        foreach (var component in node.Components)
        {
            for (int i = 0; i < component.Settings.Count; i++)
                component.Settings[i] = component.Settings[i] with { Value = PointInto(path, component.Settings[i].Value) };
        }
        foreach (var child in node.Children)
            PointInto(path, child);
    }

    /// <summary>
    /// With the path "Body/", the reference "Fin" becomes "Body/Fin" and "." becomes "Body".
    /// </summary>
    static TreeValue PointInto(string path, TreeValue value) => value.Kind switch
    {
        TreeValueKind.Reference => value with { Text = value.Text == "." ? path.TrimEnd('/') : path + value.Text },
        TreeValueKind.List => value with { Items = [.. value.Items.Select(item => PointInto(path, item))] },
        _ => value,
    };

    /// <summary>What the node says is added to the basis; components of one kind and children of one name are taken as the same.</summary>
    static TreeNode Merge(TreeNode basis, TreeNode node)
    {
        // Takes over the lists of the basis and changes them, so the basis must be a copy. Two
        // children of one name within the node also end up as one.
        var result = new TreeNode(node.Name, node.Line)
        {
            Settings = Merge(basis.Settings, node.Settings),
            Components = basis.Components,
            Children = basis.Children,
        };
        foreach (var component in node.Components)
        {
            int at = result.Components.FindIndex(other => other.Kind == component.Kind);
            if (at < 0)
                result.Components.Add(component);
            else
                result.Components[at] = new TreeComponent(component.Kind, component.Line, Merge(result.Components[at].Settings, component.Settings));
        }
        foreach (var child in node.Children)
        {
            int at = result.Children.FindIndex(other => other.Name == child.Name);
            if (at < 0)
                result.Children.Add(child);
            else
                result.Children[at] = Merge(result.Children[at], child);
        }
        return result;
    }

    /// <summary>
    /// A changed setting moves to the end: a=1, b=2 with the changes b=3, c=4 gives a=1, b=3, c=4.
    /// </summary>
    static List<TreeSetting> Merge(List<TreeSetting> basis, List<TreeSetting> changes) =>
        [.. basis.Where(setting => !changes.Exists(change => change.Key == setting.Key)), .. changes];

    /// <summary>
    /// Base is not carried over, as PutInBases has already dealt with it. The lists are new, while
    /// the settings in them are shared and get replaced, not altered.
    /// </summary>
    static TreeNode Copy(TreeNode node) => new(node.Name, node.Line)
    {
        Settings = [.. node.Settings],
        Components = node.Components.ConvertAll(component => component with { Settings = [.. component.Settings] }),
        Children = node.Children.ConvertAll(Copy),
    };

    /// <summary>Replaces the names of assets by their whole paths, which the game looks up.</summary>
    void Resolve(TreeNode node, SourceFile file)
    {
        foreach (var component in node.Components)
        {
            if (ComponentShape.FindType(component.Kind) is not { } type)
                continue;
            for (int i = 0; i < component.Settings.Count; i++)
            {
                var setting = component.Settings[i];
                // Only settings whose member holds assets are touched; other texts stay as
                // written.
                if (ComponentShape.For(type).Find(setting.Key) is { } member && AssetTypeOf(member.Type) is { } assetType)
                    component.Settings[i] = setting with { Value = Resolve(setting.Value, assetType, file, setting.Line) };
            }
        }
        foreach (var child in node.Children)
            Resolve(child, file);
    }

    TreeValue Resolve(TreeValue value, Type type, SourceFile file, int line)
    {
        if (value.Kind == TreeValueKind.List)
            return value with { Items = [.. value.Items.Select(item => Resolve(item, type, file, line))] };
        if (value.Kind == TreeValueKind.Reference || value.Text == "none")
            return value;
        var found = assets.Find(value.Text, file, line, candidate => Converters.MakesA(type, candidate.Ending));
        // A bundle is not noted as needing itself.
        if (found.Bundle != file.Bundle)
        {
            if (!Needs.TryGetValue(file.Bundle, out var needs))
                Needs[file.Bundle] = needs = [];
            needs.Add(found.Bundle);
        }
        return new TreeValue(TreeValueKind.Word, found.Key, []);
    }

    /// <summary>
    /// Looks inside arrays and the first type argument, so T[] and List&lt;T&gt; both count as T.
    /// Null means that the setting holds no asset.
    /// </summary>
    static Type? AssetTypeOf(Type type)
    {
        type = type.IsArray ? type.GetElementType()! : type.IsGenericType ? type.GetGenericArguments()[0] : type;
        return type == typeof(SceneObject) || type.IsSubclassOf(typeof(Asset)) ? type : null;
    }

    sealed class BrokenBasisException : Exception;
}
