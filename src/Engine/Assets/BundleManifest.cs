using System.Text.Json;

namespace Oxnyl.Engine;

/// <summary>All bundles with the bundles that each needs, directly or not.</summary>
public sealed class BundleManifest : DataAsset
{
    Dictionary<string, string[]> _bundles = [];

    public IReadOnlyCollection<string> AllBundles => _bundles.Keys;

    public string[] DependenciesOf(string bundle) => _bundles.GetValueOrDefault(bundle) ?? [];

    public override void Read(ReadOnlySpan<byte> bytes) => _bundles = JsonSerializer.Deserialize<Dictionary<string, string[]>>(bytes) ?? [];

    /// <summary>Completes direct needs to all needs and gives them the form that <see cref="Read"/> takes.</summary>
    public static byte[] Write(IReadOnlyDictionary<string, HashSet<string>> direct)
    {
        var all = new SortedDictionary<string, string[]>(StringComparer.Ordinal);
        foreach (string bundle in direct.Keys)
        {
            var found = new HashSet<string>();
            Follow(bundle, found);
            found.Remove(bundle);
            all[bundle] = [.. found.Order(StringComparer.Ordinal)];
        }
        return JsonSerializer.SerializeToUtf8Bytes(all);

        void Follow(string bundle, HashSet<string> found)
        {
            foreach (string need in direct.GetValueOrDefault(bundle) ?? [])
            {
                if (found.Add(need))
                    Follow(need, found);
            }
        }
    }
}
