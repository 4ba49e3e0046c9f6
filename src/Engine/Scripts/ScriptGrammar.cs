/*
 * Loads a script into a Lua state of its own, never calling it, and turns a failure into a
 * ContentException, with the line number split off where the message has one.
 */
using System.Text.RegularExpressions;

namespace Oxnyl.Engine;

/// <summary>Reads a script without running it. Any thread may.</summary>
public static partial class ScriptGrammar
{
    /// <exception cref="ContentException">It is not Lua.</exception>
    public static void Check(byte[] script)
    {
        nint state = Lua.NewState();
        try
        {
            if (Lua.Load(state, script, "="))
                return;
            string message = Lua.ToText(state, -1);
            throw Place().Match(message) is { Success: true } place
                ? new ContentException(message[place.Length..], int.Parse(place.Groups[1].Value))
                : new ContentException(message);
        }
        finally
        {
            Lua.Close(state);
        }
    }

    [GeneratedRegex(@"^:(\d+): ")]
    private static partial Regex Place();
}
