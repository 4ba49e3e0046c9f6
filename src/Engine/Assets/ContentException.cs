namespace Oxnyl.Engine;

/// <summary>A mistake in a content file, with the place to look at.</summary>
public sealed class ContentException(string message, int line = 0) : Exception(message)
{
    /// <summary>Counted from 1; 0 when the whole file is meant.</summary>
    public int Line => line;

    /// <summary>The form that build tools turn into a link: <c>login.tree(12): error: …</c></summary>
    public string At(string file) => line > 0 ? $"{file}({line}): error: {Message}" : $"{file}: error: {Message}";
}
