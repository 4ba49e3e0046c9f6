using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Counts who uses which bundle. A bundle is held together with those that it needs; one that nobody holds any more is closed with its assets.
/// </summary>
sealed class BundleHolds(BundleStore store)
{
    readonly Dictionary<string, Hold> _holds = new(400);
    readonly Dictionary<string, string[]> _needs = [];
    readonly Dictionary<string, string[]> _takenAlong = [];
    readonly HashSet<string> _kept = [];

    public void Read(BundleManifest manifest)
    {
        foreach (string bundle in manifest.AllBundles)
            _needs[bundle] = manifest.DependenciesOf(bundle);
    }

    /// <summary>Opens the bundle, unless it is open, and holds it. Null when there is none.</summary>
    /// <param name="key">What <see cref="Release"/> is told later.</param>
    public Bundle? Take(string bundle, string key)
    {
        var needs = _needs.GetValueOrDefault(bundle) ?? [];
        foreach (string need in needs)
            Raise(need);
        _takenAlong.TryAdd(key, needs);
        return Raise(bundle);
    }

    /// <summary>Holds the bundle for good.</summary>
    public void Keep(string bundle)
    {
        if (_kept.Add(bundle))
            Take(bundle, "kept " + bundle);
    }

    /// <summary>Gives one hold back, however many there are since the last release. False when there is none.</summary>
    public bool Release(string key)
    {
        if (!_takenAlong.Remove(key, out var needs))
            return false;
        foreach (string need in needs)
            Lower(need);
        Lower(key);
        return true;
    }

    public void CloseAll()
    {
        foreach (var hold in _holds.Values)
            hold.Bundle?.Close(destroyAssets: true);
        _holds.Clear();
        _takenAlong.Clear();
        _kept.Clear();
        _needs.Clear();
    }

    Bundle? Raise(string bundle)
    {
        if (!_holds.TryGetValue(bundle, out var hold))
            _holds[bundle] = hold = new Hold(store.Find(bundle));
        hold.Count++;
        return hold.Bundle;
    }

    void Lower(string bundle)
    {
        if (!_holds.TryGetValue(bundle, out var hold) || --hold.Count > 0)
            return;
        _holds.Remove(bundle);
        hold.Bundle?.Close(destroyAssets: true);
    }

    sealed class Hold(Bundle? bundle)
    {
        public Bundle? Bundle => bundle;

        public int Count { get; set; }
    }
}
