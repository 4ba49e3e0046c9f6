using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using Oxnyl.Engine;
using SkiaSharp;
using Svg.Skia;

namespace Oxnyl.ContentBuilder;

/// <summary>How one kind of source file becomes the bytes of a bundle entry, with the settings that go with them.</summary>
/// <param name="ResultEnding">The ending of the entry; null when it keeps its own.</param>
/// <param name="Makes">The class of the assets that the game loads from it.</param>
sealed record Converter(string? ResultEnding, Type Makes, Func<byte[], string, (byte[] Bytes, string Settings)> Convert)
{
    /// <summary>The class that does the work when that takes long: results are kept from one build to the next until its assembly changes.</summary>
    public Type? SlowPart { get; init; }
}

static class Converters
{
    static readonly Converter _asItIs = new(null, typeof(TextAsset), (bytes, _) => (bytes, ""));

    static readonly Dictionary<string, Converter> _byEnding = new()
    {
        [".svg"] = new(".png", typeof(Sprite), (bytes, _) => Draw(bytes)) { SlowPart = typeof(Converters) },
        [".png"] = _asItIs with { Makes = typeof(Sprite) },
        [".jpg"] = _asItIs with { Makes = typeof(Sprite) },
        [".font"] = new(".ttf", typeof(FontAsset), (bytes, _) => FontRecipe.Convert(bytes)),
        [".ttf"] = _asItIs with { Makes = typeof(FontAsset) },
        [".otf"] = _asItIs with { Makes = typeof(FontAsset) },
        [".json"] = _asItIs,
        [".txt"] = _asItIs,
        [".model"] = new(null, typeof(Model), (bytes, _) => (Checked(bytes, Model.Check), "")),
        [".anim"] = new(null, typeof(AnimationSet), (bytes, _) => (Checked(bytes, AnimationSet.Check), "")),
        [".synth"] = new(".wav", typeof(SoundClip), (bytes, _) => (Synth.Render(bytes), "")) { SlowPart = typeof(Synth) },
        [".wav"] = _asItIs with { Makes = typeof(SoundClip) },
        [".ogg"] = _asItIs with { Makes = typeof(SoundClip) },
        [".lua"] = new(".bytes", typeof(TextAsset), (bytes, key) => (Encipher(Checked(bytes, ScriptGrammar.Check), key), "")),
    };

    public static Converter? Find(string ending) => _byEnding.GetValueOrDefault(ending);

    public static bool MakesA(Type type, string ending) => type == typeof(SceneObject)
        ? ending == ".tree"
        : Find(ending) is { } converter && (converter.Makes == type || (type == typeof(Texture) && converter.Makes == typeof(Sprite)));

    /// <summary>Draws an SVG at its own size. Its root may say how the game shows it: data-border for stretching, data-scale for finer pixels.</summary>
    static (byte[], string) Draw(byte[] svg)
    {
        var root = ParseXml(svg);
        using var picture = new SKSvg();
        using var stream = new MemoryStream(svg);
        if (picture.Load(stream) is not { } drawing || drawing.CullRect.IsEmpty)
            throw new ContentException("it is not a drawing that can be read");
        string scaleText = root.Attribute("data-scale")?.Value ?? "1";
        if (!float.TryParse(scaleText, CultureInfo.InvariantCulture, out float scale) || scale is not (> 0 and <= 16))
            throw new ContentException($"data-scale is \"{scaleText}\", not a number up to 16");
        using var bitmap = new SKBitmap(new SKImageInfo(
            (int)MathF.Ceiling(drawing.CullRect.Width * scale), (int)MathF.Ceiling(drawing.CullRect.Height * scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear();
            canvas.Scale(scale);
            canvas.Translate(-drawing.CullRect.Left, -drawing.CullRect.Top);
            canvas.DrawPicture(drawing);
        }
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        string border = root.Attribute("data-border")?.Value is { } value ? $" border={value.Replace(' ', ',')}" : "";
        return (png.ToArray(), FormattableString.Invariant($"scale={scale}{border}"));
    }

    static byte[] Checked(byte[] recipe, Action<byte[]> check)
    {
        check(recipe);
        return recipe;
    }

    static XElement ParseXml(byte[] text)
    {
        try
        {
            return XDocument.Load(new MemoryStream(text)).Root!;
        }
        catch (XmlException e)
        {
            throw new ContentException(e.Message, e.LineNumber);
        }
    }

    static byte[] Encipher(byte[] script, string key)
    {
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes.EncryptEcb(script, PaddingMode.PKCS7);
    }
}
