using SharpCompress.Archives.SevenZip;
using SharpCompress.Common;
using SharpCompress.Readers;
using SharpCompress.Writers.SevenZip;

namespace Oxnyl.Client;

/// <summary>Packs and unpacks 7z archives.</summary>
public static class Util_Zip
{
    /// <summary>Where files stay until the whole archive has proved sound. No bundle has such a name.</summary>
    const string Waiting = ".unpacking";

    /// <summary>
    /// Unpacks an archive with its folders. The target sees only whole files, and none at all of an archive that is damaged or that names a place
    /// outside of it.
    /// </summary>
    /// <param name="progress">The entries done and the entries in the archive.</param>
    /// <exception cref="InvalidDataException">The archive is not sound.</exception>
    public static void ExtractLzma(string archivePath, string folder, int[] progress, CancellationToken stop = default)
    {
        string waiting = Path.Combine(folder, Waiting);
        if (Directory.Exists(waiting))
            Directory.Delete(waiting, recursive: true);
        Directory.CreateDirectory(waiting);
        try
        {
            foreach (string file in Extract(archivePath, waiting, progress, stop))
            {
                string target = Path.Combine(folder, file);
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.Move(Path.Combine(waiting, file), target, overwrite: true);
            }
        }
        finally
        {
            // On a full disk the room is needed.
            Directory.Delete(waiting, recursive: true);
        }
    }

    public static void Pack(string archivePath, IEnumerable<(string Name, string File)> files)
    {
        using var archive = File.Create(archivePath);
        using var writer = new SevenZipWriter(archive, new SevenZipWriterOptions(CompressionType.LZMA));
        foreach (var (name, file) in files)
        {
            using var source = File.OpenRead(file);
            writer.Write(name, source, null);
        }
    }

    static List<string> Extract(string archivePath, string folder, int[] progress, CancellationToken stop)
    {
        var files = new List<string>();
        try
        {
            using var file = File.OpenRead(archivePath);
            using var archive = SevenZipArchive.OpenArchive(file);
            (progress[0], progress[1]) = (0, archive.Entries.Count());
            using var reader = archive.ExtractAllEntries();
            while (reader.MoveToNextEntry())
            {
                stop.ThrowIfCancellationRequested();
                if (!reader.Entry.IsDirectory)
                {
                    string name = CheckName(reader.Entry);
                    string target = Path.Combine(folder, name);
                    Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                    reader.WriteEntryToFile(target, new ExtractionOptions { Overwrite = true, CheckCrc = true });
                    files.Add(name);
                }
                progress[0]++;
            }
        }
        catch (Exception e) when (e is not (OperationCanceledException or IOException or UnauthorizedAccessException))
        {
            // Whatever the library stumbles over, down to an index out of range, means this.
            throw new InvalidDataException($"{Path.GetFileName(archivePath)} is damaged: {e.Message}", e);
        }
        return files;
    }

    static string CheckName(IEntry entry)
    {
        string name = (entry.Key ?? "").Replace('\\', '/');
        bool staysInside = name.Length > 0 && !Path.IsPathRooted(name) && !name.Contains(':') && !name.Split('/').Contains("..");
        return staysInside && entry.LinkTarget == null ? name : throw new InvalidDataException($"\"{name}\" would lie outside of the folder");
    }
}
