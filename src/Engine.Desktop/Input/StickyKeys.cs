using System.Runtime.InteropServices;

namespace Engine.Desktop.Input;

/// <summary>
/// Turns off the shortcut of Windows that asks about Sticky Keys after five presses of Shift, which players press to sprint. Players who
/// use Sticky Keys keep them.
/// </summary>
static partial class StickyKeys
{
    const uint Get = 0x3A, Set = 0x3B, IsOn = 1, HasShortcut = 4, Asks = 8;

    [StructLayout(LayoutKind.Sequential)]
    struct Settings
    {
        public uint Size, Flags;
    }

    static Settings? players;                                     // to be restored
    static bool isWatchingExit;

    [LibraryImport("user32", EntryPoint = "SystemParametersInfoW")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool Access(uint action, uint size, ref Settings settings, uint update);

    /// <summary>Call this when the window gets the focus.</summary>
    public static void DisableShortcut()
    {
        if (!OperatingSystem.IsWindows() || players is not null) return;
        var settings = new Settings { Size = 8 };
        if (!Access(Get, settings.Size, ref settings, 0) || (settings.Flags & IsOn) != 0) return;
        if (!isWatchingExit)
        {
            AppDomain.CurrentDomain.ProcessExit += static (_, _) => Restore();
            AppDomain.CurrentDomain.UnhandledException += static (_, _) => Restore();
            isWatchingExit = true;
        }
        players = settings;
        settings.Flags &= ~(HasShortcut | Asks);
        Access(Set, settings.Size, ref settings, 0);
    }

    /// <summary>Call this when the window loses the focus.</summary>
    public static void Restore()
    {
        if (players is not { } settings) return;
        players = null;
        Access(Set, settings.Size, ref settings, 0);
    }
}
