/*
 * Turns a bundle entry into an asset through a table that gives each class its reader and name
 * endings. Fits checks an entry's ending against the class, and Read makes the object. Sprites and
 * object trees go back to the bundle or its store for the assets they build on.
 */
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>How the entries of a bundle become assets: by the class asked for and the ending of the entry's name.</summary>
static class AssetKinds
{
    /// <summary>
    /// Classes are matched exactly, so a subclass of a listed one is not found. Texture and Sprite
    /// share their endings: the class asked for decides what a .png becomes.
    /// </summary>
    static readonly Dictionary<Type, Kind> _kinds = new()
    {
        [typeof(Texture)] = new((bundle, entry) => new Texture(bundle.ShortName(entry), bundle.ReadBytes(entry)), ".png", ".jpg"),
        [typeof(Sprite)] = new(ReadSprite, ".png", ".jpg"),
        [typeof(FontAsset)] = new(ReadFont, ".ttf", ".otf"),
        [typeof(TextAsset)] = new((bundle, entry) => new TextAsset(bundle.ShortName(entry), bundle.ReadBytes(entry)), ".bytes", ".json", ".txt"),
        [typeof(Model)] = new((bundle, entry) => new Model(bundle.ShortName(entry), bundle.ReadBytes(entry)), ".model"),
        [typeof(AnimationSet)] = new((bundle, entry) => new AnimationSet(bundle.ShortName(entry), bundle.ReadBytes(entry)), ".anim"),
        [typeof(SoundClip)] = new((bundle, entry) => new SoundClip(bundle.ShortName(entry), bundle.ReadBytes(entry)), ".wav", ".ogg"),
        [typeof(SceneObject)] = new(ReadTemplate, ".tree"),
        [typeof(SceneAsset)] = new(ReadScene, ".scene"),
    };

    /// <summary>
    /// Only the ending is used, since Read handles data classes before it would reach this reader.
    /// </summary>
    static readonly Kind _data = new((_, _) => throw new InvalidOperationException(), ".data");

    public static bool Fits(Type type, BundleEntry entry) => Find(type)?.Endings.Any(ending => entry.Name.EndsWith(ending, StringComparison.Ordinal)) ?? false;

    public static EngineObject Read(Bundle bundle, BundleEntry entry, Type type)
    {
        if (!type.IsSubclassOf(typeof(DataAsset)))
            return Find(type)!.Read(bundle, entry);
        // The class needs a public constructor without parameters. The name is set first, so it is
        // there while the data is read.
        var data = (DataAsset)Activator.CreateInstance(type)!;
        data.Name = bundle.ShortName(entry);
        data.Read(bundle.ReadBytes(entry));
        return data;
    }

    static Kind? Find(Type type) => type.IsSubclassOf(typeof(DataAsset)) ? _data : _kinds.GetValueOrDefault(type);

    static Sprite ReadSprite(Bundle bundle, BundleEntry entry)
    {
        // "border=4" gives 4 on all sides and "border=1,2,3,4" one number for each; with any other
        // count, only the first number is used.
        var edges = Setting(entry, "border=", 0);
        var border = edges.Length == 4 ? new Vector4(edges) : new Vector4(edges[0]);
        return new Sprite(bundle.ShortName(entry), (Texture)bundle.Load(entry, typeof(Texture))!, Setting(entry, "scale=", 1)[0], border);
    }

    static FontAsset ReadFont(Bundle bundle, BundleEntry entry) =>
        new(bundle.ShortName(entry), bundle.ReadBytes(entry), Setting(entry, "scale=", 1)[0], Setting(entry, "round=", 0)[0]);

    /// <summary>
    /// Settings are parted by spaces and their numbers by commas; the first match wins. A missing
    /// setting gives an array with just the default, so callers can take [0].
    /// </summary>
    static float[] Setting(BundleEntry entry, string name, float otherwise) =>
        Array.Find(entry.Settings.Split(' '), setting => setting.StartsWith(name)) is { } found
            ? Array.ConvertAll(found[name.Length..].Split(','), part => float.Parse(part, CultureInfo.InvariantCulture))
            : [otherwise];

    static SceneObject ReadTemplate(Bundle bundle, BundleEntry entry) => ReadTrees(bundle, entry)[0];

    static SceneAsset ReadScene(Bundle bundle, BundleEntry entry) => new(bundle.ShortName(entry), ReadTrees(bundle, entry));

    static List<SceneObject> ReadTrees(Bundle bundle, BundleEntry entry)
    {
        // Paths inside the tree are looked up in the whole store, with this entry's name passed
        // along.
        var reader = new TemplateReader((path, type) => bundle.Store.FindAsset(path, type, entry.Name));
        return TreeText.Parse(Encoding.UTF8.GetString(bundle.ReadBytes(entry))).ConvertAll(reader.Read);
    }

    sealed record Kind(Func<Bundle, BundleEntry, EngineObject> Read, params string[] Endings);
}
