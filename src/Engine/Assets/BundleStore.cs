namespace Oxnyl.Engine;

/// <summary>The open bundles. Templates find the pictures, fonts and sounds that they name here.</summary>
public sealed class BundleStore
{
    readonly Dictionary<string, Bundle> _open = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Where bundle files lie. A file in an earlier folder stands in for one of the same name in a later folder.</summary>
    public List<string> Folders { get; } = [];

    /// <summary>Opens the bundle of this file name in the first folder that has it. Null when none has.</summary>
    public Bundle? Find(string name)
    {
        if (_open.TryGetValue(name, out var open))
            return open;
        foreach (string folder in Folders)
        {
            if (Open(Path.Combine(folder, name)) is { } bundle)
                return bundle;
        }
        return null;
    }

    /// <summary>Null when there is no such file; also when it is damaged, which the log tells.</summary>
    public Bundle? Open(string path)
    {
        string name = Path.GetFileName(path);
        if (_open.TryGetValue(name, out var open))
            return open;
        FileStream? file = null;
        try
        {
            file = File.OpenRead(path);
            return _open[name] = new Bundle(this, name, file);
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            file?.Dispose();
            Log.Error($"{path} cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Closes the files; later loads see what lies in the folders then.</summary>
    public void CloseAll(bool destroyAssets = true)
    {
        foreach (var bundle in _open.Values.ToArray())
            bundle.Close(destroyAssets);
    }

    /// <summary>The bundle that holds an asset: the path's folders joined with "_".</summary>
    public static string BundleOf(string assetPath)
    {
        int slash = assetPath.LastIndexOf('/');
        return assetPath[..Math.Max(0, slash)].Replace('/', '_').ToLowerInvariant();
    }

    /// <summary>An asset by its whole path, from whichever bundle holds it.</summary>
    internal EngineObject? FindAsset(string path, Type type, string user)
    {
        var asset = Find(BundleOf(path))?.Load(path[(path.LastIndexOf('/') + 1)..], type);
        if (asset == null)
            Log.Error($"{user} shows no \"{path}\": there is no such {type.Name}");
        return asset;
    }

    internal void Forget(Bundle bundle) => _open.Remove(bundle.Name);
}
