using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>Tells why the program ends before it has a window of its own to say so.</summary>
public static partial class LastWord
{
    const uint ErrorMark = 0x10;

    public static void Say(string text)
    {
        Console.Error.WriteLine(text);
        // A game that is started there by a click has no console.
        if (OperatingSystem.IsWindows())
            _ = ShowMessage(0, text, AppDomain.CurrentDomain.FriendlyName, ErrorMark);
    }

    [LibraryImport("user32.dll", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int ShowMessage(nint owner, string text, string title, uint kind);
}
