namespace Oxnyl.ContentBuilder;

/// <summary>A file below "resourcesx".</summary>
/// <param name="FullPath">Where it lies.</param>
/// <param name="AssetName">Its project path in lower case, as bundles name their entries.</param>
/// <param name="Key">The part of the name behind "resourcesx/", without the ending.</param>
sealed record SourceFile(string FullPath, string AssetName, string Key)
{
    const string Root = "resourcesx";

    public string Ending => Path.GetExtension(AssetName);

    /// <summary>Scripts share one bundle; all else goes by folder.</summary>
    public string Bundle => Key.StartsWith("lua/") ? "lua" : Engine.BundleStore.BundleOf(Key);

    public static List<SourceFile> FindAll(string content)
    {
        string root = Path.Combine(content, Root);
        var files = Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories)
            .Select(path => From(path, Path.GetRelativePath(root, path).Replace('\\', '/').ToLowerInvariant()));
        return [.. files.Where(file => !Path.GetFileName(file.AssetName).StartsWith('.') && file.Ending != ".md")
            .OrderBy(file => file.AssetName, StringComparer.Ordinal)];
    }

    static SourceFile From(string path, string relative) => new(path, $"content/{Root}/{relative}", Path.ChangeExtension(relative, null));
}
