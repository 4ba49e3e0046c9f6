using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>Finds the assets that templates and tables name.</summary>
sealed class AssetIndex(IReadOnlyList<SourceFile> files)
{
    readonly ILookup<string, SourceFile> _byKey = files.ToLookup(file => file.Key);

    /// <summary>The files at a whole path, whatever their endings.</summary>
    public IEnumerable<SourceFile> At(string path) => _byKey[path.ToLowerInvariant()];

    /// <summary>Whether the whole path of any file begins like this.</summary>
    public bool HasBelow(string start) => files.Any(file => file.Key.StartsWith(start, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Finds a file by its name in the folder of the one that names it, by its path below "explorer", or by its whole path; the ending is left out.
    /// </summary>
    public SourceFile Find(string path, SourceFile from, int line, Func<SourceFile, bool>? fits = null)
    {
        string name = path.ToLowerInvariant();
        string folder = from.Key[..(from.Key.LastIndexOf('/') + 1)];
        foreach (string key in (string[])[folder + name, "explorer/" + name, name])
        {
            foreach (var file in _byKey[key])
            {
                if (fits == null || fits(file))
                    return file;
            }
        }
        throw new ContentException($"there is no \"{path}\" in this folder or below \"explorer\"", line);
    }
}
