using System.Security.Cryptography;
using System.Text;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Judges what an update has unpacked before anybody plays with it.</summary>
static class ResourceCheck
{
    /// <summary>
    /// Whether a folder holds bundles only, and the game can start with them: with a launcher, which could fetch something better, with scripts that
    /// this program can read, and with the login.
    /// </summary>
    /// <param name="folder">What was unpacked.</param>
    /// <param name="program">The program's own bundles, which complete it.</param>
    public static bool Passes(string folder, string program)
    {
        var bundles = new BundleStore { Folders = { folder, program } };
        try
        {
            return Directory.GetDirectories(folder).Length == 0 && Directory.GetFiles(folder).All(file => bundles.Open(file) != null)
                && LoadScene("start") is { } start && Has<NylGameCore>(start) && Has<NylGameStart>(start) && LoadScene(NylSceneMgr.LoginScene) != null
                && bundles.Find("lua")?.LoadAll<TextAsset>() is { Count: > 0 } scripts && scripts.TrueForAll(script => CanRead(script.Asset));
        }
        finally
        {
            bundles.CloseAll();
        }

        SceneAsset? LoadScene(string name) => bundles.Find(name)?.Load<SceneAsset>(name);
    }

    static bool Has<T>(SceneAsset scene)
        where T : Component => scene.Roots.Any(root => root.GetComponentBelow<T>() != null);

    static bool CanRead(TextAsset script)
    {
        try
        {
            NylDataAes.AesDecrypt(script.Bytes, Encoding.UTF8.GetBytes(BootRecords.HeadCode.HeadCodePassword));
            return true;
        }
        catch (CryptographicException e)
        {
            Log.Error($"The script {script.Name} cannot be read: {e.Message}");
            return false;
        }
    }
}
