namespace Oxnyl.Engine;

/// <summary>The layers that cameras and physics choose by. The game names them once, before it loads anything.</summary>
public static class Layers
{
    static string[] _names = ["Default"];

    public static void Define(params string[] names)
    {
        if (names.Length > 31)
            throw new ArgumentException("There are 31 layers at most");
        _names = names;
    }

    /// <summary>The number of a layer, -1 when no layer has this name.</summary>
    public static int Number(string name) => Array.IndexOf(_names, name);

    public static string Name(int number) => number >= 0 && number < _names.Length ? _names[number] : "";

    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names)
            mask |= 1 << Number(name);
        return mask;
    }
}
