namespace Oxnyl.Engine;

/// <summary>
/// An open bundle. An entry is asked for by its short name (the last part of its path without the ending, whatever its case) and the class
/// that it should become; each is loaded once.
/// </summary>
public sealed class Bundle
{
    readonly FileStream _file;
    readonly List<BundleEntry> _entries;
    readonly Dictionary<(BundleEntry Entry, Type Type), EngineObject> _loaded = [];

    internal Bundle(BundleStore store, string name, FileStream file)
    {
        Store = store;
        Name = name;
        _file = file;
        _entries = BundleFile.ReadTable(file);
    }

    /// <summary>The name of its file.</summary>
    public string Name { get; }

    public bool IsOpen { get; private set; } = true;

    /// <summary>The project paths of its entries, in lower case.</summary>
    public IEnumerable<string> AssetNames => _entries.Select(entry => entry.Name);

    internal BundleStore Store { get; }

    public T? Load<T>(string name)
        where T : EngineObject => (T?)Load(name, typeof(T));

    /// <summary>The asset, or null when there is none of this name and class, or when it is damaged, which the log tells.</summary>
    public EngineObject? Load(string name, Type type)
    {
        foreach (var entry in _entries)
        {
            if (ShortNameIs(entry, name) && AssetKinds.Fits(type, entry))
                return Load(entry, type);
        }
        return null;
    }

    /// <summary>The same in a later frame.</summary>
    public AssetRequest LoadLater(string name, Type type) => new(() => Load(name, type));

    /// <summary>All assets of a class, with their project paths.</summary>
    public List<(string Name, T Asset)> LoadAll<T>()
        where T : EngineObject
    {
        var result = new List<(string, T)>();
        foreach (var entry in _entries)
        {
            if (AssetKinds.Fits(typeof(T), entry) && Load(entry, typeof(T)) is { } asset)
                result.Add((entry.Name, (T)asset));
        }
        return result;
    }

    /// <summary>Closes the file. Assets that were loaded stay usable unless they go with it.</summary>
    public void Close(bool destroyAssets)
    {
        if (!IsOpen)
            return;
        IsOpen = false;
        Store.Forget(this);
        _file.Dispose();
        if (destroyAssets)
        {
            foreach (var asset in _loaded.Values)
                asset.DestroyNow();
        }
        _loaded.Clear();
    }

    internal EngineObject? Load(BundleEntry entry, Type type)
    {
        if (_loaded.TryGetValue((entry, type), out var asset) && asset.Exists())
            return asset;
        if (!IsOpen)
            return null;
        try
        {
            return _loaded[(entry, type)] = AssetKinds.Read(this, entry, type);
        }
        catch (ContentException e)
        {
            Log.Error(e.At($"{Name}/{entry.Name}"));
        }
        catch (Exception e) when (e is InvalidDataException or IOException)
        {
            Log.Error($"{_file.Name}: {e.Message}");
        }
        return null;
    }

    internal byte[] ReadBytes(BundleEntry entry) => BundleFile.Read(_file, entry);

    internal string ShortName(BundleEntry entry) => Path.GetFileNameWithoutExtension(entry.Name);

    static bool ShortNameIs(BundleEntry entry, string name) =>
        Path.GetFileNameWithoutExtension(entry.Name.AsSpan()).Equals(name, StringComparison.OrdinalIgnoreCase);
}
