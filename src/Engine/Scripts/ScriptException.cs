namespace Oxnyl.Engine;

/// <summary>An error in a script. Its text begins with script and line where they are known; in the log it is that one line.</summary>
public sealed class ScriptException(string message, Exception? inner = null) : Exception(message, inner)
{
    public override string ToString() => $"script error: {Message}";
}
