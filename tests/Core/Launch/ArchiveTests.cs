/*
 * Checks packing and unpacking of archives, above all that a damaged or hostile one is refused.
 * Pack writes one source file per entry, with the entry's name in its text, so the content of an
 * unpacked file can be checked from its path alone. ExtractLzma then unpacks into Target, and
 * Unpacked lists what is there with paths relative to it. The archive lies beside Target in the
 * same temporary folder, so a file that escaped would be found there.
 */
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class ArchiveTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;

    string Archive => Path.Combine(_folder, "a.7z");

    string Target => Path.Combine(_folder, "Res");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void An_archive_replaces_files_and_counts_them()
    {
        Pack("lua", "deep/er/file");
        Directory.CreateDirectory(Target);
        File.WriteAllText(Path.Combine(Target, "lua"), "old");
        File.WriteAllText(Path.Combine(Target, "other"), "stays");
        var progress = new int[2];
        Util_Zip.ExtractLzma(Archive, Target, progress);
        // Both numbers end at the count of packed files. The file named other was there before and
        // is not counted, but it must survive.
        Assert.Equal([2, 2], progress);
        Assert.Equal(["deep/er/file", "lua", "other"], Unpacked());
        Assert.Equal("content of lua", File.ReadAllText(Path.Combine(Target, "lua")));
    }

    [Theory]
    [InlineData("../outside")]
    [InlineData("deep/../../outside")]
    [InlineData("..\\outside")]
    public void An_archive_that_reaches_outside_is_not_sound(string name)
    {
        Pack("lua", name);
        Assert.Throws<InvalidDataException>(() => Util_Zip.ExtractLzma(Archive, Target, new int[2]));
        // Searches the whole temporary folder, since a name may lead out of Target directly,
        // through a subfolder or with a backslash.
        Assert.Empty(Directory.GetFiles(_folder, "outside", SearchOption.AllDirectories));
    }

    [Fact]
    public void No_broken_byte_goes_unseen()
    {
        Pack("lua", "other");
        var sound = File.ReadAllBytes(Archive);
        int refused = 0;
        for (int at = 0; at < sound.Length; at++)
        {
            var broken = sound.ToArray();
            // Flips one bit of a single byte, and the loop does so for each position in turn. The
            // second loop cuts the archive off at each length from zero up.
            broken[at] ^= 4;
            Unpack(broken);
        }
        for (int length = 0; length < sound.Length; length++)
            Unpack(sound[..length]);
        // A few bytes of the format say nothing about the content.
        Assert.InRange(refused, sound.Length * 19 / 10, sound.Length * 2);

        void Unpack(byte[] archive)
        {
            File.WriteAllBytes(Archive, archive);
            // A damaged archive may end in two ways: refused with InvalidDataException, or
            // accepted with each unpacked file still matching its name. Another kind of exception
            // fails the test.
            if (Record.Exception(() => Util_Zip.ExtractLzma(Archive, Target, new int[2])) is { } error)
            {
                Assert.IsType<InvalidDataException>(error);
                refused++;
            }
            else
                Assert.All(Unpacked(), file => Assert.Equal("content of " + file, File.ReadAllText(Path.Combine(Target, file))));
            // The next attempt must start without files from this one, or old content could pass
            // for new. The folder may be missing if the archive was refused early.
            if (Directory.Exists(Target))
                Directory.Delete(Target, recursive: true);
        }
    }

    void Pack(params string[] names)
    {
        Util_Zip.Pack(Archive, names.Select((name, i) =>
        {
            string file = Path.Combine(_folder, "source" + i);
            File.WriteAllText(file, "content of " + name);
            // The list is completed before Pack is called, so the source files exist by the time
            // they are read.
            return (name, file);
        }).ToList());
    }

    IEnumerable<string> Unpacked() => Directory.EnumerateFiles(Target, "*", SearchOption.AllDirectories)
        .Select(file => Path.GetRelativePath(Target, file)).Order(StringComparer.Ordinal);
}
