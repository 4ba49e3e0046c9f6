using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Loads assets, whole bundles and scenes, keeps them for their next use, and releases them. An asset is named by its path: "UI/Common/button"
/// lies in the bundle "explorer_ui_common". What has to be read arrives in a later frame.
/// </summary>
public sealed partial class NylExplorerMgr : Component
{
    const string Root = "Explorer/";

    readonly Dictionary<string, EngineObject?> exploersMap = new(2000);
    readonly Dictionary<string, AssetInfo> assetInfoMap = new(2000);

    /// <summary>The assets of bundles that were loaded whole; null while they are on their way.</summary>
    readonly Dictionary<string, EngineObject[]?> exploerMaps = [];
    readonly Queue<(string Path, Action<SceneObject?>? Action)> asyncCreateMap = new(200);
    BundleHolds _bundles = null!;
    Routine? _nextScene;

    public NylSceneMgr? SceneMgr { get; private set; }

    protected override void OnCreated()
    {
        _bundles = new BundleHolds(World.Current.Bundles);
        ZqBaseDataSerializer.Load = OnGameConfigLoading;
    }

    /// <summary>Hands over one asset: inside the call when it is already there, otherwise in a later frame. Null when it cannot be had.</summary>
    /// <param name="isUnload">The next change of scene releases it. The first call for an asset decides.</param>
    public void Load<T>(string path, Action<T?>? callback, bool isUnload = true)
        where T : EngineObject
    {
        string key = Root + path;
        if (exploersMap.TryGetValue(key, out var known) && known.Exists())
            callback?.Invoke(known as T);
        else
            StartRoutine(LoadLater(key, FindInfo(key, isUnload), callback));
    }

    /// <summary>The same, but the asset is read inside the call.</summary>
    public void LoadNoSync<T>(string path, Action<T?>? callback, bool isUnload = true)
        where T : EngineObject
    {
        string key = Root + path;
        if (!exploersMap.TryGetValue(key, out var asset) || !asset.Exists())
        {
            var info = FindInfo(key, isUnload);
            if (_bundles.Take(info.Bundle, info.Bundle) is { IsOpen: true } bundle)
                exploersMap[key] = asset = bundle.Load<T>(info.Name);
        }
        callback?.Invoke(asset.OrNone() as T);
    }

    /// <summary>Loads all assets of one kind from a bundle; <see cref="GetAsset"/> and <see cref="GetAssets"/> find them afterwards.</summary>
    /// <param name="unload">Closes the bundle when they are read.</param>
    /// <param name="isOverride">The bundle lies below "Explorer/".</param>
    public void LoadAll<T>(string bundlePath, Action? callback, bool unload, bool isOverride)
        where T : EngineObject
    {
        string key = isOverride ? Root + bundlePath : bundlePath;
        if (exploerMaps.GetValueOrDefault(key) != null)
            callback?.Invoke();
        else
            StartRoutine(LoadAllLater<T>(key, callback, unload));
    }

    public T? GetAsset<T>(string name)
        where T : EngineObject => GetLoaded(Root + name) as T;

    public T?[]? GetAssets<T>(string name)
        where T : EngineObject => exploerMaps.GetValueOrDefault(Root + name) is { } assets ? Array.ConvertAll(assets, asset => asset as T) : null;

    /// <summary>A script by its path: "Lua/ui/login".</summary>
    public TextAsset? GetLuaAsset(string name) => GetLoaded(name) as TextAsset;

    /// <summary>The names of the scripts in a folder, in the order of the alphabet.</summary>
    public string[] GetLuaNames(string folder)
    {
        string start = $"lua/{folder}/".ToLowerInvariant();
        return [.. exploersMap.Keys.Where(key => key.StartsWith(start, StringComparison.Ordinal)).Select(key => key["lua/".Length..]).Order()];
    }

    /// <summary>Loads a scene from the bundle of its name. Its objects are awake when the callback is called.</summary>
    public void LoadScene(string name, Action? callback, bool additive = false)
    {
        assetInfoMap.TryAdd(name, new AssetInfo(SceneKey(name), name, true));
        // One that is still on its way would come after this one and take its place.
        if (!additive)
            _nextScene?.Stop();
        var load = StartRoutine(LoadSceneLater(name, callback, additive));
        if (!additive)
            _nextScene = load;
    }

    public void OnUnLoadScene(string name)
    {
        var scenes = World.Current.Scenes;
        if (scenes.Find(name) is { } scene)
            MainThread.Post(() => scenes.Unload(scene));
    }

    /// <summary>Releases an asset that may go with its scene, or a bundle that was loaded whole.</summary>
    public void UnLoad(string path)
    {
        string key = Root + path;
        if (assetInfoMap.TryGetValue(key, out var info))
        {
            if (info.IsUnload)
                Release(key, info);
        }
        else if (exploerMaps.ContainsKey(key) && _bundles.Release(BundleFile(key)))
            exploerMaps.Remove(key);
    }

    public void MustUnLoad(string path)
    {
        if (assetInfoMap.TryGetValue(Root + path, out var info))
            Release(Root + path, info);
    }

    /// <summary>Releases every asset that goes with its scene.</summary>
    public void UnAsset()
    {
        foreach (var (key, info) in assetInfoMap)
        {
            if (info.IsUnload)
                Release(key, info);
        }
    }

    /// <summary>Keeps what an asset is made of until the game ends: its copies outlive their scene.</summary>
    public void Keep(string path) => _bundles.Keep(BundleStore.BundleOf(Root + path));

    /// <summary>Releases everything: the game ends.</summary>
    public void UnLoad()
    {
        exploersMap.Clear();
        exploerMaps.Clear();
        SkillDatas.Clear();
        ExpressionDatas.Clear();
        asyncCreateMap.Clear();
        CleanTables();
        _bundles.CloseAll();
    }

    /// <summary>Hands over a copy of a template. At most one a frame is made, and only while a scene is entered.</summary>
    public void OnAsyncCreate(string path, Action<SceneObject?>? callback) => asyncCreateMap.Enqueue((path, callback));

    public void OnClearAsyncCreate() => asyncCreateMap.Clear();

    public void OnUpdate()
    {
        if (SceneMgr?.currentScene is { IsEnter: true } && asyncCreateMap.TryDequeue(out var request))
            Create(request.Path, request.Action);
    }

    /// <summary>Learns which bundles need which others.</summary>
    public void OnLoadAssetManifest()
    {
        if (World.Current.Bundles.Find("Res") is not { } bundle)
            return;
        if (bundle.Load<BundleManifest>("AssetBundleManifest") is { } manifest)
            _bundles.Read(manifest);
        bundle.Close(destroyAssets: true);
        // Parts of the first scene stay for as long as the game runs, and so do their pictures.
        _bundles.Take("start", "start");
    }

    /// <summary>A routine that fetches a picture from a web address and hands its bytes to the load callback.</summary>
    public IEnumerator OnLoadUrlIcon(string url, Image? image, Action<string, byte[], Image?, Action?>? load, Action? callback)
    {
        yield return null;
        var request = WebRequest.Get(url, sizeLimit: 16 << 20);
        yield return request;
        if (request.Error != null)
            Log.Error($"{url},{request.Error}");
        else
            load?.Invoke(url, request.Bytes, image, callback);
    }

    void Create(string path, Action<SceneObject?>? callback) => Load<SceneObject>(path, template => callback?.Invoke(template.OrNone()?.Copy()));

    IEnumerator LoadLater<T>(string key, AssetInfo info, Action<T?>? callback)
        where T : EngineObject
    {
        AssetRequest? request = null;
        if (_bundles.Take(info.Bundle, info.Bundle) is { IsOpen: true } bundle)
            yield return request = bundle.LoadLater(info.Name, typeof(T));
        else
            yield return null;
        if (request != null)
            exploersMap[key] = request.Asset;
        callback?.Invoke(request?.Asset as T);
    }

    IEnumerator LoadAllLater<T>(string key, Action? callback, bool unload)
        where T : EngineObject
    {
        exploerMaps.TryAdd(key, null);
        string file = BundleFile(key);
        var bundle = _bundles.Take(file, file);
        yield return null;
        if (bundle is { IsOpen: true })
            KeepAll<T>(key, bundle, unload);
        callback?.Invoke();
    }

    IEnumerator LoadSceneLater(string name, Action? callback, bool additive)
    {
        var request = _bundles.Take(BundleFile(name), SceneKey(name))?.LoadLater(name, typeof(SceneAsset));
        yield return request;
        if (request?.Asset is SceneAsset scene)
        {
            World.Current.Scenes.Load(scene, additive);
            // At the next visit it is read anew: the pictures that it shows may have been released by then.
            scene.DestroyNow();
        }
        else
            Log.Error($"There is no scene \"{name}\"");
        callback?.Invoke();
    }

    void KeepAll<T>(string key, Bundle bundle, bool unload)
        where T : EngineObject
    {
        var assets = bundle.LoadAll<T>();
        foreach (var (name, asset) in assets)
            exploersMap[AssetKey(name)] = asset;
        exploerMaps[key] = assets.ConvertAll<EngineObject>(entry => entry.Asset).ToArray();
        if (unload)
            bundle.Close(destroyAssets: false);
    }

    AssetInfo FindInfo(string key, bool isUnload)
    {
        if (!assetInfoMap.TryGetValue(key, out var info))
            assetInfoMap[key] = info = new AssetInfo(BundleStore.BundleOf(key), key[(key.LastIndexOf('/') + 1)..], isUnload);
        return info;
    }

    void Release(string key, AssetInfo info)
    {
        exploersMap.Remove(key);
        _bundles.Release(info.Bundle);
    }

    EngineObject? GetLoaded(string key) => exploersMap.GetValueOrDefault(key.ToLowerInvariant()).OrNone();

    /// <summary>A scene's own bundle stays open for its next visit: what is released under this key is only what it needs.</summary>
    static string SceneKey(string name) => "scene " + name;

    static string BundleFile(string path) => path.Replace('/', '_').ToLowerInvariant();

    /// <summary>What follows "resourcesx/" in a project path, without the ending.</summary>
    internal static string AssetKey(string projectPath) => Path.ChangeExtension(projectPath.Split("resourcesx/", 2)[^1], null);

    /// <param name="Bundle">The bundle file that holds the asset.</param>
    /// <param name="Name">Its name there.</param>
    /// <param name="IsUnload">It goes with its scene.</param>
    readonly record struct AssetInfo(string Bundle, string Name, bool IsUnload);
}
