namespace Oxnyl.Client;

/// <summary>Rules for versions of the form "major.minor.patch". What is missing or no number counts as 0.</summary>
public static class NylVersion
{
    public static int GetVersionIndex(string version, int index)
    {
        var parts = version.Split('.');
        return index < parts.Length && int.TryParse(parts[index], out int number) ? number : 0;
    }

    public static int Patch(string version) => GetVersionIndex(version, 2);

    /// <summary>Whether the package itself is too old; a newer patch alone does not count.</summary>
    public static bool OnDownloadVersion(string local, string remote) => Release(local).CompareTo(Release(remote)) < 0;

    public static bool IsSameRelease(string local, string remote) => Release(local) == Release(remote);

    /// <summary>The same version, or a later one.</summary>
    public static bool IsUpToDate(string local, string remote) => (Release(local), Patch(local)).CompareTo((Release(remote), Patch(remote))) >= 0;

    public static string WithPatch(string version, int patch) => $"{GetVersionIndex(version, 0)}.{GetVersionIndex(version, 1)}.{patch}";

    static (int Major, int Minor) Release(string version) => (GetVersionIndex(version, 0), GetVersionIndex(version, 1));
}
