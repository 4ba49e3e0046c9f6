using System.Security.Cryptography;
using System.Text;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Judges what an update has unpacked before anybody plays with it.</summary>
static class ResourceCheck
{
    /// <summary>
    /// Lets pass what holds bundles only (with perhaps a list of them, which has an ending), and what the game can start with: with a launcher, which
    /// could fetch something better, with the login screen, and with scripts that this program can read.
    /// </summary>
    /// <param name="folder">What was unpacked.</param>
    /// <param name="program">The program's own bundles, which complete it.</param>
    /// <exception cref="InvalidDataException">It does not pass.</exception>
    public static void Check(string folder, string program)
    {
        var bundles = new BundleStore { Folders = { folder, program } };
        try
        {
            foreach (string entry in Directory.GetFileSystemEntries(folder))
                Demand(Path.HasExtension(entry) || bundles.Open(entry) != null, $"{Path.GetFileName(entry)} is no bundle");
            var start = LoadScene("start");
            Demand(Has<NylGameCore>(start) && Has<NylGameStart>(start), "it has no launcher");
            Demand(Has<NylRegistered>(LoadScene(NylSceneMgr.LoginScene)), "it has no login screen");
            var scripts = bundles.Find("lua")?.LoadAll<TextAsset>() ?? [];
            Demand(scripts.Exists(script => NylExplorerMgr.AssetKey(script.Name) == "lua/game"), "it lacks the script Game");
            foreach (var (name, script) in scripts)
                Demand(CanRead(script), $"{name} is under another key");
        }
        finally
        {
            bundles.CloseAll();
        }

        SceneAsset? LoadScene(string name) => bundles.Find(name)?.Load<SceneAsset>(name);
    }

    static void Demand(bool isMet, string otherwise)
    {
        if (!isMet)
            throw new InvalidDataException(otherwise);
    }

    static bool Has<T>(SceneAsset? scene)
        where T : Component => scene?.Roots.Any(root => root.GetComponentBelow<T>() != null) == true;

    static bool CanRead(TextAsset script)
    {
        try
        {
            NylDataAes.AesDecrypt(script.Bytes, Encoding.UTF8.GetBytes(BootRecords.HeadCode.HeadCodePassword));
            return true;
        }
        catch (CryptographicException)
        {
            return false;
        }
    }
}
