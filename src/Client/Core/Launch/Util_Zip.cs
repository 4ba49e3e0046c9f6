using SharpCompress.Archives.SevenZip;
using SharpCompress.Common;
using SharpCompress.Readers;
using SharpCompress.Writers.SevenZip;

namespace Oxnyl.Client;

/// <summary>Packs and unpacks 7z archives.</summary>
public static class Util_Zip
{
    /// <summary>Unpacks an archive with its folders. Of one that is not sound some files may have been written.</summary>
    /// <param name="archivePath">The archive.</param>
    /// <param name="folder">Where its files go, and none goes elsewhere.</param>
    /// <param name="progress">The entries done and the entries in the archive.</param>
    /// <param name="stop">Breaks off after an entry.</param>
    /// <exception cref="InvalidDataException">The archive is not sound.</exception>
    public static void ExtractLzma(string archivePath, string folder, int[] progress, CancellationToken stop = default)
    {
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
                    string target = Path.Combine(folder, CheckName(reader.Entry)), parent = Path.GetDirectoryName(target)!;
                    if (File.Exists(parent) || Directory.Exists(target))
                        throw new InvalidDataException($"{reader.Entry.Key} would be both a file and a folder");
                    Directory.CreateDirectory(parent);
                    reader.WriteEntryToFile(target, new ExtractionOptions { Overwrite = true, CheckCrc = true });
                }
                progress[0]++;
            }
        }
        catch (Exception e) when (e is not (OperationCanceledException or IOException or UnauthorizedAccessException))
        {
            throw Damaged(archivePath, e);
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

    /// <exception cref="InvalidDataException">The archive is not sound.</exception>
    public static List<string?> NamesIn(string archivePath)
    {
        try
        {
            using var archive = SevenZipArchive.OpenArchive(archivePath);
            return [.. archive.Entries.Select(entry => entry.Key)];
        }
        catch (Exception e) when (e is not (IOException or UnauthorizedAccessException))
        {
            throw Damaged(archivePath, e);
        }
    }

    /// <summary>Whatever the library stumbles over, down to an index out of range, means this.</summary>
    static InvalidDataException Damaged(string archivePath, Exception e) => new($"{Path.GetFileName(archivePath)} is damaged: {e.Message}", e);

    static string CheckName(IEntry entry)
    {
        string name = (entry.Key ?? "").Replace('\\', '/');
        bool staysInside = name.Length > 0 && !Path.IsPathRooted(name) && !name.Contains(':') && !name.Split('/').Contains("..");
        return staysInside && entry.LinkTarget == null ? name : throw new InvalidDataException($"\"{name}\" would lie outside of the folder");
    }
}
