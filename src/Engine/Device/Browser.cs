using System.Diagnostics;

namespace Oxnyl.Engine;

/// <summary>Shows a page in the player's own browser.</summary>
static class Browser
{
    public static void Open(Uri page)
    {
        // The address is one argument, never a part of a command line.
        var start = OperatingSystem.IsWindows()
            ? new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true }
            : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open", [page.AbsoluteUri]);
        try
        {
            using var browser = Process.Start(start);
        }
        catch (System.ComponentModel.Win32Exception)
        {
            Log.Error($"There is no browser to show {page.AbsoluteUri}");
        }
    }
}
