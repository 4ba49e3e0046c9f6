/*
 * Remembers a left press until it is asked for, even one that is over before the next frame. The
 * hook raises a static flag, shared by every instance. TakePress reads and clears it in one step,
 * so several presses count once.
 */
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>Looks at the messages of the mouse that Windows hands to this thread's window.</summary>
sealed unsafe partial class WindowsClicks : IQuickClicks
{
    const int MouseMessages = 7, LeftButtonDown = 0x201;

    static bool _isPressed;

    /// <summary>
    /// Only the creating thread is watched, so this must be created on the window's thread.
    /// </summary>
    readonly nint _hook = SetHook(MouseMessages, &Look, 0, GetThreadId());

    public bool TakePress() => Interlocked.Exchange(ref _isPressed, false);

    public void Dispose() => _ = Unhook(_hook);

    [UnmanagedCallersOnly]
    static nint Look(int code, nint message, nint details)
    {
        _isPressed |= message == LeftButtonDown;
        // A nonzero result would swallow the click, so the next hook decides.
        return CallNext(0, code, message, details);
    }

    [LibraryImport("user32.dll", EntryPoint = "SetWindowsHookExW")]
    private static partial nint SetHook(int kind, delegate* unmanaged<int, nint, nint, nint> look, nint module, uint thread);

    [LibraryImport("user32.dll", EntryPoint = "UnhookWindowsHookEx")]
    private static partial int Unhook(nint hook);

    [LibraryImport("user32.dll", EntryPoint = "CallNextHookEx")]
    private static partial nint CallNext(nint hook, int code, nint message, nint details);

    [LibraryImport("kernel32.dll", EntryPoint = "GetCurrentThreadId")]
    private static partial uint GetThreadId();
}
