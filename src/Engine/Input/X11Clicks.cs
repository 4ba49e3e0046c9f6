/*
 * Keeps a connection of its own to the X server and listens there for raw button presses, so that
 * a click shorter than a frame still counts. The constructor asks for the events, TakePress
 * empties the queue that has gathered since its last call, and Dispose closes the connection.
 * While the display is zero, both do nothing. Raw presses arrive wherever the pointer is, so the
 * caller has to check that it is over the window.
 */
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>Asks the X11 screen for presses. Where there is none, nothing is noticed.</summary>
sealed unsafe partial class X11Clicks : IQuickClicks
{
    const int AllMasterDevices = 1, RawButtonPress = 15, LeftButton = 1, GenericEvent = 35;

    readonly nint _display;
    readonly int _extension;

    public X11Clicks()
    {
        try
        {
            _display = OpenDisplay(0);
            // The opcode kept here is how TakePress tells this extension's events from others.
            if (_display == 0 || !QueryExtension(_display, "XInputExtension", out _extension, out _, out _))
                return;
            // Each kind of event has its own bit: 1 << 15 is 32768, which fits the four bytes
            // given as the length.
            int wanted = 1 << RawButtonPress;
            var mask = new EventMask { Device = AllMasterDevices, Length = sizeof(int), Bits = &wanted };
            _ = SelectEvents(_display, DefaultRootWindow(_display), &mask, 1);
            // Xlib buffers requests; sent now, this one also covers presses before the first
            // TakePress.
            _ = Flush(_display);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // A missing library is no failure: zero keeps later calls from reaching for it.
            _display = 0;
        }
    }

    public bool TakePress()
    {
        bool isPressed = false;
        // NextEvent would block on an empty queue, so Pending is asked first.
        while (_display != 0 && Pending(_display) > 0)
        {
            // XNextEvent fills a whole XEvent, 24 longs or 192 bytes on 64-bit Linux, so the
            // struct needs that size for its four fields.
            Event next;
            _ = NextEvent(_display, &next);
            // Data can be read only after GetEventData succeeds, and only then must it be freed.
            if (next.Type != GenericEvent || next.Extension != _extension || !GetEventData(_display, &next))
                continue;
            isPressed |= next.Kind == RawButtonPress && next.Data->Button == LeftButton;
            FreeEventData(_display, &next);
        }
        return isPressed;
    }

    public void Dispose()
    {
        if (_display != 0)
            _ = CloseDisplay(_display);
    }

    [LibraryImport("libX11.so.6", EntryPoint = "XOpenDisplay")]
    private static partial nint OpenDisplay(nint name);

    [LibraryImport("libX11.so.6", EntryPoint = "XCloseDisplay")]
    private static partial int CloseDisplay(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XDefaultRootWindow")]
    private static partial nint DefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XQueryExtension", StringMarshalling = StringMarshalling.Utf8)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool QueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);

    [LibraryImport("libX11.so.6", EntryPoint = "XFlush")]
    private static partial int Flush(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XPending")]
    private static partial int Pending(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XNextEvent")]
    private static partial int NextEvent(nint display, Event* next);

    [LibraryImport("libX11.so.6", EntryPoint = "XGetEventData")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool GetEventData(nint display, Event* next);

    [LibraryImport("libX11.so.6", EntryPoint = "XFreeEventData")]
    private static partial void FreeEventData(nint display, Event* next);

    [LibraryImport("libXi.so.6", EntryPoint = "XISelectEvents")]
    private static partial int SelectEvents(nint display, nint window, EventMask* masks, int count);

    [StructLayout(LayoutKind.Sequential)]
    struct EventMask
    {
        public int Device, Length;
        public int* Bits;
    }

    /// <summary>The part of an event that tells which one it is, in the room that all kinds share.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 192)]
    struct Event
    {
        /// <summary>
        /// These offsets count longs and pointers as eight bytes.
        /// </summary>
        [FieldOffset(0)] public int Type;
        [FieldOffset(32)] public int Extension;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public RawEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit)]
    struct RawEvent
    {
        [FieldOffset(56)] public int Button;
    }
}
