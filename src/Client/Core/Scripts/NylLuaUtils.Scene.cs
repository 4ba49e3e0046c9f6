/*
 * Gives scripts null-tolerant helpers for scene objects, timers that are known by their number,
 * and loading that answers through callbacks. Objects may disappear while something loads, so they
 * are checked again when the asset comes. The battle switches take one of two ways: in the fishing
 * scene they send an event through NylEventTrigger, elsewhere they call the NylAutoAttack
 * component of the current scene's Master, if there is one.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Timers, assets, and what scripts do in the scene.</summary>
public static partial class NylLuaUtils
{
    /// <summary>
    /// Holds one entry, which may be null, for a sprite, prefab or font, and no entry for a scene.
    /// </summary>
    public delegate void LoadCallback(object?[] assets);

    public delegate void AddTimerCallback();

    public delegate bool AddLoopTimerCallback();

    public static void OnSetActive(SceneObject? obj, bool active)
    {
        if (obj.Exists())
            obj.IsActive = active;
    }

    public static void OnSetActive(Component? component, bool active) => OnSetActive(component.OrNone()?.Object, active);

    /// <summary>
    /// The parent is a component itself, so this ends in the overload above. An object without a
    /// parent gives null, and nothing happens.
    /// </summary>
    [ForOthers]
    public static void OnSetParentActive(Component? component, bool active) => OnSetActive(component.OrNone()?.Transform.Parent, active);

    [ForOthers]
    public static Component? AddComponent(SceneObject? obj, Type type) => obj.OrNone()?.AddComponent(type);

    [ForOthers]
    public static Component? AddComponent(Component? component, Type type) => AddComponent(component.OrNone()?.Object, type);

    /// <summary>
    /// A missing component gives 0, which a script cannot tell from a real height of 0.
    /// </summary>
    [ForOthers]
    public static float GetComponentY(Component? component) => component.OrNone()?.Transform.LocalPosition.Y ?? 0;

    /// <summary>Runs until the script answers false.</summary>
    [ForOthers]
    public static int AddLoopTimer(AddLoopTimerCallback callback, float delay, float interval, float duration) =>
        Core.TimerMgr.AddTimer(() => callback(), delay, interval, duration);

    /// <summary>
    /// The script's callback returns nothing, so Once wraps it into the form that the timer manager
    /// takes. The number returned is the one for RemoveTimer and ModifyTimerInterval.
    /// </summary>
    public static int AddTimer(AddTimerCallback callback, float delay, float interval, float duration) =>
        Core.TimerMgr.AddTimer(NylTimerMgr.Once(callback.Invoke), delay, interval, duration);

    [ForOthers]
    public static int AddIntsTimer(AddTimerCallback callback, long delay, long interval, long duration) =>
        Core.TimerMgr.AddIntsTimer(NylTimerMgr.Once(callback.Invoke), delay, interval, duration);

    public static void RemoveTimer(int id) => Core.TimerMgr.RemoveTimer(id);

    [ForOthers]
    public static void ModifyTimerInterval(int id, float interval) => Core.TimerMgr.ModifyTimerInterval(id, interval);

    /// <summary>Loads a "Sprite", "Prefab", "Font" or "Scene"; a template comes as it is, not as a copy.</summary>
    [ForOthers]
    public static void Load(string type, string path, LoadCallback? callback)
    {
        // The names must match exactly: for another one, such as "sprite", nothing is loaded and
        // callback is not called.
        switch (type)
        {
            case "Sprite":
                Core.ExplorerMgr.LoadNoSync<Sprite>(path, Deliver);
                break;
            case "Prefab":
                Core.ExplorerMgr.LoadNoSync<SceneObject>(path, Deliver);
                break;
            case "Font":
                Core.ExplorerMgr.LoadNoSync<FontAsset>(path, Deliver);
                break;
            case "Scene":
                Core.ExplorerMgr.LoadScene(path, () => callback?.Invoke([]));
                break;
        }

        void Deliver(EngineObject? asset) => callback?.Invoke([asset]);
    }

    public static void Unload(string path) => Core.ExplorerMgr.UnLoad(path);

    /// <summary>Shows a picture; none hides the image.</summary>
    public static void LoadSprite(string? path, Image? image, bool native)
    {
        // An empty path only disables the image and leaves its sprite in place; the next
        // successful load enables it again.
        if (string.IsNullOrEmpty(path))
        {
            if (image.Exists())
                image.Enabled = false;
            return;
        }
        Core.ExplorerMgr.LoadNoSync<Sprite>(path, sprite =>
        {
            // The image may have gone while the picture was loading. If the picture itself is
            // missing, the image stays as it was.
            if (!image.Exists() || !sprite.Exists())
                return;
            (image.Enabled, image.Sprite) = (true, sprite);
            // Comes after the sprite is set, because the native size is taken from the sprite
            // shown.
            if (native)
                image.SetNativeSize();
        });
    }

    /// <summary>Shows a picture from a web address.</summary>
    public static void CreateSprite(string? url, Image? image, Action? callback) =>
        NylFactoryMgr.OnCreateAvatarSprite((url ?? "").Replace("\\/", "/"), image, callback);

    /// <summary>Whether an update has brought the bundle that holds the asset.</summary>
    [ForOthers]
    public static bool CheckFileExists(string path)
    {
        if (!path.Contains('/'))
            throw new ArgumentException($"\"{path}\" names no folder");
        // Looks for the bundle and not for the asset in it: "Icons/a" asks for the bundle of
        // "Explorer/Icons/a".
        return InstalledResources.Current.Has(BundleStore.BundleOf("Explorer/" + path));
    }

    [ForOthers]
    public static string GetProtoPath() => UserFolder + "/Proto";

    /// <summary>Lets the player's gun shoot by itself, or his captain fight.</summary>
    public static void OnAutoAttack(bool isOn)
    {
        if (NylFishingScene.IsCurrent)
            NylEventTrigger.Diepatch(EventTriggerType.ActiveAutoAttack, isOn);
        else
            AutoBattle?.OnSettingAuto(isOn);
    }

    public static void OnStopAutoAttack()
    {
        // In the fishing scene stopping is the same as switching off. Elsewhere it calls
        // OnStopAttack, not OnSettingAuto(false), so the two must be kept apart.
        if (NylFishingScene.IsCurrent)
            OnAutoAttack(false);
        else
            AutoBattle?.OnStopAttack();
    }

    /// <summary>Keeps the player's gun on the fish that he chooses. Does nothing away from the tables.</summary>
    public static void OnLockTarget(bool isOn)
    {
        // Passing Master satisfies the check in the overload below, and the 0 is not used in this
        // scene.
        if (NylFishingScene.IsCurrent)
            OnLockTarget(Core.SceneMgr.currentScene?.Master, isOn, 0);
    }

    /// <param name="value">Away from the tables: the expression that marks the enemy.</param>
    public static void OnLockTarget(NylUnit? unit, bool isOn, int value)
    {
        // Only the player's own unit is accepted. Without a current scene the comparison is with
        // null, so any existing unit is turned away as well.
        if (!unit.Exists() || unit != Core.SceneMgr.currentScene?.Master)
            return;
        if (NylFishingScene.IsCurrent)
            NylEventTrigger.Diepatch(EventTriggerType.ActiveLockTarget, isOn);
        else
            AutoBattle?.OnSettingLockTarget(isOn, value);
    }

    public static void OnGotoCompleteGuide(int guide) => Core.GuideMgr.OnAutoComplete(guide);

    /// <summary>
    /// Looked up at each use, because scene and Master can change. It is null if either or the
    /// component is missing, and the callers then do nothing.
    /// </summary>
    static NylAutoAttack? AutoBattle => Core.SceneMgr.currentScene?.Master.OrNone()?.GetCustomComponent<NylAutoAttack>();

    static string UserFolder => World.Current.Application.UserFolder;
}
