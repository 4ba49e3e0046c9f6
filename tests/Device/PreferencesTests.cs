/*
 * Checks what `Preferences` and `ProtectedStore` keep when their files are shared, damaged,
 * occupied or impossible to write. Most tests read back through a new instance on the same path,
 * since that shows what reached the disk and not what the writing instance remembers.
 */
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Device;

public sealed class PreferencesTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;

    string FilePath => Path.Combine(_folder, "preferences.json");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Two_running_copies_lose_nothing_of_each_other()
    {
        Preferences[] copies = [new(FilePath), new(FilePath)];
        Parallel.For(0, 40, i =>
        {
            // The lock keeps each instance to one thread at a time, while the two still write to
            // the file at once: even keys through the first, odd ones through the second.
            lock (copies[i % 2])
                copies[i % 2].Set($"key{i}", i);
        });
        var after = new Preferences(FilePath);
        // The default of -1 tells a lost key from `key0`, whose value is 0.
        Assert.All(Enumerable.Range(0, 40), i => Assert.Equal(i, after.GetInt($"key{i}", -1)));
    }

    [Fact]
    public void A_damaged_file_begins_anew()
    {
        File.WriteAllText(FilePath, "{ \"a\": ");
        var preferences = new Preferences(FilePath);
        preferences.Set("b", "c");
        Assert.Equal("c", new Preferences(FilePath).GetString("b"));
    }

    [Fact]
    public void Settings_that_cannot_be_read_for_the_moment_are_not_lost()
    {
        new Preferences(FilePath).Set("volume", 3);
        // The second instance can neither read nor write the file while it is held. Had it taken
        // the file for empty and saved over it later, the volume would be gone.
        using (Occupy(FilePath))
            new Preferences(FilePath).Set("music", 5);
        Assert.Equal(3, new Preferences(FilePath).GetInt("volume"));
    }

    [Fact]
    public void A_setting_that_a_script_has_set_to_nothing_is_empty()
    {
        new Preferences(FilePath).Set("nick", null!);
        Assert.Equal("", new Preferences(FilePath).GetString("nick"));
    }

    [Fact]
    public void Where_nothing_can_be_saved_values_hold_for_this_run()
    {
        // A folder cannot lie in a file.
        File.WriteAllText(FilePath, "{}");
        // The log output is shared by the whole process, so it is silenced for the expected
        // complaints and put back even if an assertion fails.
        var output = Log.Output;
        Log.Output = (_, _) => { };
        try
        {
            var preferences = new Preferences(Path.Combine(FilePath, "settings.json"));
            preferences.Set("volume", 3);
            preferences.Set("music", 5);
            Assert.Equal((3, 5), (preferences.GetInt("volume"), preferences.GetInt("music")));
            var store = new ProtectedStore(FilePath, FilePath);
            store.Set("token", "secret");
            Assert.Equal("secret", store.Get("token"));
        }
        finally
        {
            Log.Output = output;
        }
    }

    [Fact]
    public void Credentials_are_unreadable_in_the_file_and_to_another_installation()
    {
        string keys = Path.Combine(_folder, "keys");
        var store = new ProtectedStore(_folder, keys);
        store.Set("token", "secret-token");
        Assert.Equal("secret-token", new ProtectedStore(_folder, keys).Get("token"));
        // Same data with another key folder: the answer is empty, not an error.
        Assert.Equal("", new ProtectedStore(_folder, Path.Combine(_folder, "others")).Get("token"));
        string path = Path.Combine(_folder, "protected.json");
        Assert.DoesNotContain("secret", File.ReadAllText(path));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(path));
    }

    [Theory]
    [InlineData("protected.json")]
    [InlineData("installation.key")]
    public async Task Credentials_that_cannot_be_read_for_the_moment_are_waited_for_and_never_replaced(string file)
    {
        new ProtectedStore(_folder, _folder).Set("token", "mine");
        var occupied = Occupy(Path.Combine(_folder, file));
        var store = new ProtectedStore(_folder, _folder);
        // This store gives up on the occupied file and answers with nothing. From then on it may
        // change its own values but must not save them.
        Assert.Equal("", store.Get("token"));
        var reading = Task.Run(() => new ProtectedStore(_folder, _folder).Get("token"));
        // Gives the reading task time to run into the occupied file before it is released.
        await Task.Delay(100);
        occupied.Dispose();
        Assert.Equal("mine", await reading);
        store.Set("token", "another");
        Assert.Equal("another", store.Get("token"));
        store.Delete("token");
        Assert.Equal("", store.Get("token"));
        // Neither the new value nor the deletion has replaced the token on disk.
        Assert.Equal("mine", new ProtectedStore(_folder, _folder).Get("token"));
    }

    /// <summary>What a virus scanner does for a moment.</summary>
    static FileStream Occupy(string path) => new(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
}
