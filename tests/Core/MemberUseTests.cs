/*
 * Reads the compiled code of the game and of the content builder to learn which game members are
 * called, and the scripts for the names they mention. Mistakes joins both: it compares what is
 * used with what carries the mark and returns a line for each contradiction. CalledBy decodes the
 * instructions of each method, and NameOf reduces a method to a key of type and name, by which
 * calls and declarations meet. One test demands an empty result for the real content, the other
 * feeds in a single invented script line.
 */
using System.Collections.Frozen;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Xunit;

namespace Oxnyl.Tests.Core;

/// <summary>
/// Finds methods and properties of the game that nothing uses though no <see cref="ForOthersAttribute"/> explains them, and marks that are not true.
/// Uses are those in the game's code, and what scripts call by its class. Another name in a script or template may mean it or not. Overloads count as one.
/// </summary>
public sealed partial class MemberUseTests
{
    /// <summary>
    /// DeclaredOnly leaves inherited members to the class that declares them, so none is judged
    /// twice.
    /// </summary>
    const BindingFlags Own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    static readonly Module _game = typeof(ForOthersAttribute).Module;

    /// <summary>
    /// Keyed by the value of the instruction. Those of two bytes begin with 0xFE and so have
    /// negative keys as a short.
    /// </summary>
    static readonly FrozenDictionary<short, OpCode> _instructions =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToFrozenDictionary(code => code.Value);

    [Fact]
    public void Members_of_the_game_that_only_others_use_are_marked_and_no_others() =>
        Assert.Empty(Mistakes(Directory.EnumerateFiles(ContentFolder(), "*", SearchOption.AllDirectories)
            .Where(file => Path.GetExtension(file) is ".lua" or ".tree")
            .Select(File.ReadAllText)));

    [Fact]
    public void A_mark_is_missed_or_false_by_what_scripts_call()
    {
        // With this line as the only script, the marked IsEditor becomes used, while OnOpenUrl
        // loses the real scripts that call it. So both kinds of mistake must appear.
        var mistakes = Mistakes(["return CS.NylLuaUtils.IsEditor()"]);
        Assert.Contains("Oxnyl.Client.NylLuaUtils.IsEditor: this is used, so it is not [ForOthers]", mistakes);
        Assert.Contains("Oxnyl.Client.NylLuaUtils.OnOpenUrl: nothing uses this: delete it, or mark it [ForOthers]", mistakes);
        Assert.DoesNotContain(mistakes, mistake => mistake.Contains("IsNylTest") || mistake.Contains("GetDicValue"));
    }

    static List<string> Mistakes(IEnumerable<string> content)
    {
        var types = _game.GetTypes();
        // Calls made by the content builder count as uses too, but only members of the game are
        // judged.
        var called = types.Concat(typeof(ContentBuild).Assembly.GetTypes()).AsParallel().SelectMany(CalledBy).ToHashSet();
        var named = content.SelectMany(text => Names().Matches(text))
            .SelectMany(name => (string[])[name.Groups[1].Value, name.Groups[1].Value + name.Groups[2].Value])
            .ToHashSet();
        // Overrides, implementations of interfaces and members made by the compiler are left out,
        // as they may exist without a visible call. A bare name in the content is ambiguous: it
        // spares an unmarked member from being reported but does not prove a marked one used.
        return
        [
            .. from type in types
               where !type.IsSubclassOf(typeof(Delegate)) && !type.IsDefined(typeof(CompilerGeneratedAttribute))
               from member in type.GetMembers(Own)
               let methods = MethodsOf(member)
               where methods.Length > 0 && !Array.Exists(methods, IsGiven)
               let isUsed = named.Contains($"{type.Name}.{member.Name}") || Array.Exists(methods, method => called.Contains(NameOf(method)))
               where member.IsDefined(typeof(ForOthersAttribute)) ? isUsed : !isUsed && !named.Contains(member.Name)
               select $"{type}.{member.Name}: " + (isUsed ? "this is used, so it is not [ForOthers]" : "nothing uses this: delete it, or mark it [ForOthers]"),
        ];
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the content folder is found from
    /// tests/Core two levels up. The sources must lie there when the test runs.
    /// </summary>
    static string ContentFolder([CallerFilePath] string path = "") => Path.GetFullPath("../../content", Path.GetDirectoryName(path)!);

    /// <summary>
    /// Accessors have special names and are reached through their property, which is reported once.
    /// Fields and constructors give an empty array and are not judged.
    /// </summary>
    static MethodInfo[] MethodsOf(MemberInfo member) => member switch
    {
        MethodInfo { IsSpecialName: false } method => [method],
        PropertyInfo property => property.GetAccessors(nonPublic: true),
        _ => [],
    };

    /// <summary>Whether a base class, an interface or the compiler asks for it.</summary>
    static bool IsGiven(MethodInfo method) =>
        method.IsFinal || method.GetBaseDefinition() != method || (method.IsDefined(typeof(CompilerGeneratedAttribute)) && !method.IsSpecialName);

    /// <summary>
    /// The token is the same for a generic class and its constructed forms, so a call on either
    /// matches the declaration. It is unique only within one module, which is why callers filter by
    /// module.
    /// </summary>
    static (int Type, string Name) NameOf(MethodBase method) => (method.DeclaringType!.MetadataToken, method.Name);

    /// <summary>What the code of a class calls in the game, other than itself.</summary>
    static IEnumerable<(int Type, string Name)> CalledBy(Type type) =>
        from method in type.GetMembers(Own).OfType<MethodBase>()
        from called in CalledBy(method)
        where called.Module == _game && NameOf(called) != NameOf(method)
        select NameOf(called);

    static IEnumerable<MethodBase> CalledBy(MethodBase method)
    {
        // Abstract and external methods have no body and yield nothing.
        byte[] code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        // The position moves by the size of the instruction and then of its operand. One wrong
        // size would misread all that follows.
        for (int at = 0; at < code.Length;)
        {
            var instruction = _instructions[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += instruction.Size;
            if (instruction.OperandType == OperandType.InlineMethod)
            {
                // The operand is a token of four bytes. Tokens in generic code resolve only with
                // the type arguments at hand; constructors are never generic and would throw if
                // asked for theirs.
                yield return method.Module.ResolveMethod(
                    BitConverter.ToInt32(code, at), method.DeclaringType!.GetGenericArguments(), method.IsGenericMethod ? method.GetGenericArguments() : null)!;
            }
            // A switch holds a count and then four bytes for each target, so three targets take 4
            // + 12 = 16 bytes.
            at += instruction.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + (4 * BitConverter.ToInt32(code, at)),
                _ => 4,
            };
        }
    }

    /// <summary>Each name, by itself and with the one that follows behind a dot.</summary>
    [GeneratedRegex(@"\b(?=([A-Za-z_]\w*)(\.\w+)?)")]
    private static partial Regex Names();
}
