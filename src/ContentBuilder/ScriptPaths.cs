using System.Text.RegularExpressions;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// What scripts say about other files: each module that they require is there, and so is each asset whose path they spell out. Of a path that is put
/// together, only the beginning can be looked for.
/// </summary>
sealed partial class ScriptPaths(AssetIndex assets)
{
    public IEnumerable<string> Mistakes(SourceFile script)
    {
        string source = File.ReadAllText(script.FullPath);
        foreach (Match literal in Literals().Matches(source))
        {
            if (literal.Groups["text"].Success && Mistake(literal) is { } mistake)
                yield return new ContentException(mistake, source.AsSpan(0, literal.Index).Count('\n') + 1).At(script.FullPath);
        }
    }

    /// <summary>Comments and long strings are matched too, so that no quotation mark within them begins a text.</summary>
    [GeneratedRegex("""
        (?:--)?\[(?<level>=*)\[[\s\S]*?\]\k<level>\] | --.*
        | (?: (?<require>\brequire\s*\(?\s*) | (?<method>:\w+\() )? (?<quote>['"]) (?<text>(?:\\.|[^\\\n])*?) \k<quote> (?<more>\s*\.\.)?
        """, RegexOptions.IgnorePatternWhitespace)]
    internal static partial Regex Literals();

    [GeneratedRegex(@"^([\w-]+/)[\w/-]*$")]
    private static partial Regex PathShape();

    string? Mistake(Match literal)
    {
        string text = literal.Groups["text"].Value;
        bool IsThere(string folder) => literal.Groups["more"].Success ? assets.HasBelow(folder + text) : assets.At(folder + text).Any();
        if (literal.Groups["require"].Success)
            return IsThere("lua/") || ScriptHost.BuiltInModules.Contains(text) ? null : $"there is no script \"{text}\"";
        if (PathShape().Match(text) is not { Success: true } path || !assets.HasBelow("explorer/" + path.Groups[1].Value))
            return null;
        // A method's first argument names an object within a view, and that may be called like a folder: row:Write('Fish/Name', …).
        if (literal.Groups["method"].Success && !text.StartsWith("UI/", StringComparison.OrdinalIgnoreCase))
            return null;
        return IsThere("explorer/") || IsThere("lua/") ? null : $"there is no asset \"{text}\"";
    }
}
