using System.Text;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Desktop;

/// <summary>A player's folder, and updates that wait for it: patch 1 brings a text, patch 2 another login scene, patch 3 the text anew.</summary>
public abstract class UpdateFixture : IDisposable
{
    protected const string Failure = "Resource download failed!", Login = "sce_game_login_new";

    protected UpdateFixture()
    {
        var scene = Changed(Login, "\n+ Patched");
        var text = Bundle("explorer_extra", "txt", "news");
        Pack("TotalRes", scene, text);
        Pack("1", Bundle("explorer_extra", "txt", "old news"));
        Pack("2", scene);
        // Some tools put a list of the bundles beside them.
        Pack("3", text, ("AssetPath.txt", List));
        IsInstalled = true;
    }

    /// <summary>The data that came with the program.</summary>
    protected static string Data { get; } = Path.Combine(AppContext.BaseDirectory, "Data");

    protected string Updates { get; } = Directory.CreateTempSubdirectory("oxnyl").FullName;

    protected string User { get; } = Directory.CreateTempSubdirectory("oxnyl").FullName;

    /// <summary>The list of patches.</summary>
    protected string List => Path.Combine(Updates, PatchList.FileName);

    protected string Installed => Path.Combine(User, "Updates");

    /// <summary>An earlier start has been through.</summary>
    protected bool IsInstalled
    {
        set
        {
            using var copy = AnotherCopy(out _);
            using var turn = copy.TryTakeTurn()!;
            if (value)
                copy.Settle();
            else
                copy.Drop();
        }
    }

    public virtual void Dispose()
    {
        Directory.Delete(Updates, recursive: true);
        Directory.Delete(User, recursive: true);
    }

    protected ClientFixture Start() => new(new Settings { Updates = Updates }, User);

    /// <summary>What another copy of the program sees in the player's folder.</summary>
    protected InstalledResources AnotherCopy(out Application application, Action<ZqGameHeadCode>? change = null)
    {
        application = new Application(Data, User, User);
        var record = BootRecords.Read<ZqGameHeadCode>(application, "HeadCode.json");
        change?.Invoke(record);
        return new InstalledResources(application, record);
    }

    /// <summary>Does in this copy's turn what the launcher does with an archive. Needs a world.</summary>
    protected void Install(InstalledResources copy, string archive, string version)
    {
        string set = copy.NextSet();
        using (copy.MakeSet(set))
            copy.Fill(set, [Path.Combine(Updates, archive + ".7z")], new int[2], CancellationToken.None);
        File.Copy(List, Path.Combine(set, PatchList.FileName), overwrite: true);
        Assert.Null(copy.Adopt(set, Task.CompletedTask, version));
        copy.Use(new BundleStore());
    }

    protected void ExpectPatched(ClientFixture client)
    {
        Assert.NotNull(client.World.Scenes.FindObject("Patched"));
        Assert.Equal("news", client.World.Bundles.Find("explorer_extra")!.Load<TextAsset>("explorer_extra")!.Text);
        Assert.Equal("1.0.3", NylGameCore.Instance!.Version);
        Assert.Empty(Directory.GetFiles(Installed, "*.7z"));
        // Nothing is left of earlier updates, nor of those that were broken off.
        Assert.Single(Directory.GetDirectories(Installed));
    }

    /// <summary>The archives that the client has fetched.</summary>
    protected static IEnumerable<string> Fetched(ClientFixture client) =>
        client.Lines.Where(line => line.StartsWith("Info: Downloading ")).Select(line => line.Split(' ')[2]);

    /// <summary>Makes a file for a patch: a bundle with one asset.</summary>
    protected (string Name, string File) Bundle(string name, string ending, string text, string? asset = null)
    {
        string file = Path.Combine(Updates, Path.GetRandomFileName());
        BundleFile.Write(file, [($"content/resourcesx/{name}/{asset ?? name}.{ending}", "", Encoding.UTF8.GetBytes(text))]);
        return (name, file);
    }

    /// <summary>One of the program's scenes with more at its end.</summary>
    protected (string Name, string File) Changed(string scene, string more)
    {
        using var file = File.OpenRead(Path.Combine(Data, "Res", scene));
        return Bundle(scene, "scene", Encoding.UTF8.GetString(BundleFile.Read(file, BundleFile.ReadTable(file)[0])) + more);
    }

    /// <summary>Makes an archive and lists it.</summary>
    protected void Pack(string name, params (string Name, string File)[] files)
    {
        string archive = Path.Combine(Updates, name + ".7z");
        Util_Zip.Pack(archive, files);
        var others = File.Exists(List) ? File.ReadAllLines(List).Where(line => !line.StartsWith(name + "|")) : [];
        File.WriteAllLines(List, [.. others, $"{name}|{ZqTools.Md5File(archive)}"]);
    }
}
