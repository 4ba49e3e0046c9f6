using System.Reflection;
using System.Text;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>Takes the face that a ".font" file names out of the package of fonts, and tells how the game draws it.</summary>
static class FontRecipe
{
    static readonly Lazy<Dictionary<string, byte[]>> _faces = new(ReadFaces);

    public static (byte[] Bytes, string Settings) Convert(byte[] recipe)
    {
        if (RecipeLine.Read(Encoding.UTF8.GetString(recipe)).ToList() is not [{ Keyword: "face" } line])
            throw new ContentException("a font is one line that begins with \"face\"");
        string name = line.Word();
        if (!_faces.Value.TryGetValue(name, out var face))
            throw line.Error($"there is no face \"{name}\", only {string.Join(", ", _faces.Value.Keys)}");
        string settings = FormattableString.Invariant($"scale={line.Number("scale", 1)} round={line.Number("round", 0)}");
        line.End();
        return (face, settings);
    }

    /// <summary>The package keeps its files in one resource: the length of a table, the table of their places, then their bytes.</summary>
    static Dictionary<string, byte[]> ReadFaces()
    {
        var package = Assembly.LoadFile(Path.Combine(AppContext.BaseDirectory, "Fonts", "faces.bin"));
        using var reader = new BinaryReader(package.GetManifestResourceStream(package.GetManifestResourceNames().Single())!);
        int start = sizeof(int) + reader.ReadInt32();
        if (reader.ReadInt32() != 2)
            throw new ContentException("the package of fonts has a form that is not known");
        var files = new (string Path, int Offset, int Length)[reader.ReadInt32()];
        for (int i = 0; i < files.Length; i++)
            files[i] = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32());
        var faces = new Dictionary<string, byte[]>();
        foreach (var (path, offset, length) in files.Where(file => file.Path.EndsWith(".ttf")))
        {
            reader.BaseStream.Position = start + offset;
            faces[Path.GetFileNameWithoutExtension(path)] = reader.ReadBytes(length);
        }
        return faces;
    }
}
