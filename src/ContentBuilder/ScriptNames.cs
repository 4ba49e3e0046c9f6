using System.Text.RegularExpressions;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Finds names that a script uses and declares nowhere: typing errors, which would otherwise show only when their line runs. It looks at no scopes.
/// </summary>
static partial class ScriptNames
{
    static readonly HashSet<string> _everywhere = [.. """
        and break do else elseif end false for function goto if in local nil not or repeat return then true until while self const close
        _G _VERSION assert collectgarbage coroutine debug error getmetatable ipairs load math next os package pairs pcall print rawequal rawget rawlen rawset
        require select setmetatable string table tonumber tostring type utf8 xpcall
        CS Pointer Time exists
        """.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)];

    public static IEnumerable<string> Mistakes(SourceFile script)
    {
        string code = ScriptPaths.Literals().Replace(File.ReadAllText(script.FullPath), text => " " + new string('\n', text.ValueSpan.Count('\n')));
        var declared = Declarations().Matches(code).SelectMany(found => found.Groups["name"].Captures).Select(name => name.Value).ToHashSet();
        return from use in Uses().Matches(code)
               where !declared.Contains(use.Value) && !_everywhere.Contains(use.Value)
               select new ContentException($"\"{use.Value}\" is declared nowhere in this script", code.AsSpan(0, use.Index).Count('\n') + 1).At(script.FullPath);
    }

    /// <summary>Variables, functions with their parameters, globals, labels.</summary>
    [GeneratedRegex("""
        \b(?:local|for)\s+(?!function\b) (?<name>\w+) (?:\s*<\w+>)? (?:\s*,\s*(?<name>\w+)(?:\s*<\w+>)?)*
        | \bfunction\b\s* (?:(?<name>\w+)(?=\s*\())? [^(]* \( (?:\s*(?<name>\w+)\s*,?)*
        | ^(?<name>\w+)\s*=
        | ::\s*(?<name>\w+)
        """, RegexOptions.IgnorePatternWhitespace | RegexOptions.Multiline)]
    private static partial Regex Declarations();

    /// <summary>Neither fields and methods, which follow a single dot or a colon, nor the keys of tables.</summary>
    [GeneratedRegex(@"(?<![\w:]|(?<!\.)\.)[A-Za-z_]\w*\b(?!\s*=[^=])")]
    private static partial Regex Uses();
}
