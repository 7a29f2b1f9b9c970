using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>No usable display. The message is written for the player.</summary>
public sealed class NoScreenException(string message) : Exception(message);

/// <summary>The native window and its OpenGL context. Subscribe to <see cref="EventArrived"/> for raw SDL events.</summary>
public sealed unsafe partial class DesktopWindow : IDisposable
{
    /// <summary>Minimum width and height of the window.</summary>
    const int MinSize = 360;

    const int IconSize = 256;

    static readonly string[] softwareDrivers = ["llvmpipe", "softpipe", "SwiftShader", "Basic Render", "Software Renderer"];

    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;

    /// <param name="size">Size of the window, or null to fit the display.</param>
    /// <param name="isHidden">Whether the window is invisible until <see cref="Show"/>, to change its size first.</param>
    public DesktopWindow(string title, (int Width, int Height)? size, bool isHidden = false)
    {
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD))
            throw new NoScreenException($"Can't open a window: no display found ({SDL_GetError()}). "
                + "To use a virtual display, install xvfb and start the game with: xvfb-run -s \"-screen 0 1280x720x24\"");
        // Makes NVIDIA's driver choose the fast graphics card of laptops that have two.
        if (OperatingSystem.IsWindows()) NativeLibrary.TryLoad("nvapi64.dll", out _);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        var (width, height) = size ?? SizeForDisplay();
        window = SDL_CreateWindow(title, Math.Max(width, MinSize), Math.Max(height, MinSize),
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | (isHidden ? SDL_WindowFlags.SDL_WINDOW_HIDDEN : 0));
        context = window is null ? null : SDL_GL_CreateContext(window);
        if (context is null)
        {
            string problem = SDL_GetError() ?? "";
            SDL_Quit();
            throw new NoScreenException($"The graphics driver doesn't support OpenGL 3.3 ({problem}). "
                + "Update the driver. On Linux, install libgl1, libegl1 and libgl1-mesa-dri.");
        }
        SDL_SetWindowMinimumSize(window, MinSize, MinSize);
        SDL_DisableScreenSaver();
        Gl = GL.GetApi(static name => SDL_GL_GetProcAddress(name));
        Driver = Gl.GetStringS(StringName.Renderer) ?? "";
        IsSoftware = softwareDrivers.Any(Driver.Contains);
        ReadSize();
        VerticalSync = true;
        WatchForBlockedEvents();
    }

    public GL Gl { get; }

    /// <summary>Name of the graphics card or software renderer.</summary>
    public string Driver { get; }
    public bool IsSoftware { get; }

    /// <summary>Width of the drawable area in pixels.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Pixels per unit of the mouse coordinates.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(window);

    /// <summary>Pixels per inch, as far as the system knows.</summary>
    public float DotsPerInch => 96 * Math.Max(.5f, SDL_GetWindowDisplayScale(window));

    public bool Closed { get; private set; }
    public bool Focused { get; private set; } = true;
    public bool IsMinimized => (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0;

    public delegate void EventHandler(in SDL_Event e);
    public event EventHandler? EventArrived;

    /// <summary>The area of a display that a window can use without its title bar. Null if it is unknown.</summary>
    static SDL_Rect? UsableArea(SDL_DisplayID display)
    {
        const int titleBar = 40;
        SDL_Rect area;
        if (!SDL_GetDisplayUsableBounds(display, &area)) return null;
        int top = (int)(titleBar * SDL_GetDisplayContentScale(display));
        return area with { y = area.y + top, h = area.h - top };
    }

    /// <summary>Two thirds of the display's height, but at least 720 at 100 % scale if the display is large enough for it.</summary>
    static (int Width, int Height) SizeForDisplay()
    {
        var display = SDL_GetPrimaryDisplay();
        if (UsableArea(display) is not { } area) return (1280, 720);
        int height = Math.Min(Math.Max((int)(720 * SDL_GetDisplayContentScale(display)), area.h * 2 / 3), area.h);
        return (Math.Min(height * 16 / 9, area.w), height);
    }

    /// <summary>Size of the window without its borders, in the units of the desktop.</summary>
    public (int Width, int Height) Size
    {
        get
        {
            int width, height;
            SDL_GetWindowSize(window, &width, &height);
            return (width, height);
        }
    }

    /// <summary>Top left corner of the window's display on the desktop.</summary>
    public (int X, int Y) DisplayCorner
    {
        get
        {
            SDL_Rect area;
            SDL_GetDisplayBounds(SDL_GetDisplayForWindow(window), &area);
            return (area.x, area.y);
        }
    }

    /// <summary>
    /// Places the window in the centre of the display with this corner, or of the nearest one if that is gone. The window is never larger
    /// than the display.
    /// </summary>
    public void Place((int X, int Y) displayCorner, (int Width, int Height) size)
    {
        var corner = new SDL_Point { x = displayCorner.X, y = displayCorner.Y };
        var display = UsableArea(SDL_GetDisplayForPoint(&corner));
        if (display is { } area) size = (Math.Min(size.Width, area.w), Math.Min(size.Height, area.h));
        SDL_SetWindowSize(window, Math.Max(size.Width, MinSize), Math.Max(size.Height, MinSize));
        if (display is { } free)
            SDL_SetWindowPosition(window, free.x + (free.w - size.Width) / 2, free.y + (free.h - size.Height) / 2);
    }

    /// <summary>Whether the window fills the display below its title bar.</summary>
    public bool IsMaximized => (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0;

    public void Maximize() => SDL_MaximizeWindow(window);

    /// <summary>Sets the icon of the window. Windows shows the icon of the program instead, which has more sizes.</summary>
    public void SetIcon(Stream image)
    {
        if (OperatingSystem.IsWindows()) return;
        using var decoded = SKBitmap.Decode(image, new SKImageInfo(IconSize, IconSize, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var surface = SDL_CreateSurfaceFrom(decoded.Width, decoded.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, decoded.GetPixels(),
            decoded.RowBytes);
        SDL_SetWindowIcon(window, surface);
        SDL_DestroySurface(surface);
    }

    public void Show()
    {
        SDL_ShowWindow(window);
        SDL_SyncWindow(window);
        ReadSize();
    }

    /// <summary>Raised when the player presses F11 or Alt+Enter.</summary>
    public event Action? FullScreenKeyPressed;

    /// <summary>Raised when full screen begins or ends, also through a button of the system.</summary>
    public event Action? FullScreenChanged;

    /// <summary>Borderless full screen.</summary>
    public bool FullScreen
    {
        get => (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set { if (value != FullScreen) SDL_SetWindowFullscreen(window, value); }
    }

    /// <summary>Refresh rate of the display in Hz; 60 if unknown.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode is not null && mode->refresh_rate > 0 ? mode->refresh_rate : 60;
        }
    }

    /// <summary>Whether the mouse is hidden and confined to the window. It then only reports relative movement.</summary>
    public bool MouseCaptured
    {
        get => SDL_GetWindowRelativeMouseMode(window);
        set
        {
            if (value == MouseCaptured) return;
            // On Linux, a captured mouse reports no movement until its pointer is in the window.
            if (value && SDL_GetMouseFocus() != window)
            {
                SDL_WarpMouseInWindow(window, Width / PixelDensity / 2, Height / PixelDensity / 2);
                SDL_FlushEvent((uint)SDL_EventType.SDL_EVENT_MOUSE_MOTION); // must not turn the view
            }
            SDL_SetWindowRelativeMouseMode(window, value);
        }
    }

    /// <summary>Whether the pointer is visible over the window while the mouse isn't captured.</summary>
    public static bool ShowsPointer
    {
        get => SDL_CursorVisible();
        set
        {
            if (value == ShowsPointer) return;
            if (value) SDL_ShowCursor(); else SDL_HideCursor();
        }
    }

    /// <summary>Whether the player is typing text. Some systems then show a keyboard on the screen.</summary>
    public bool TextInput
    {
        get => SDL_TextInputActive(window);
        set
        {
            if (value == TextInput) return;
            if (value) SDL_StartTextInput(window); else SDL_StopTextInput(window);
        }
    }

    /// <summary>Sets the position of the focused text field in pixels, where input methods show their list of characters.</summary>
    public void SetTextInputArea(Vector2 at, Vector2 size)
    {
        (at, size) = (at / PixelDensity, size / PixelDensity);
        var area = new SDL_Rect { x = (int)at.X, y = (int)at.Y, w = (int)size.X, h = (int)size.Y };
        SDL_SetTextInputArea(window, &area, 0);
    }

    /// <summary>Opens a page in the default browser. Returns false if that fails.</summary>
    public static bool Open(Uri page) => SDL_OpenURL(page.AbsoluteUri);

    /// <summary>Copies text to the clipboard. Returns false if that fails.</summary>
    public static bool Copy(string text) => SDL_SetClipboardText(text);

    /// <summary>Text in the clipboard, or an empty string.</summary>
    public static string ClipboardText => SDL_GetClipboardText() ?? "";

    /// <summary>Preferred language and country of the system's user, such as "de" and "DE"; empty if unknown.</summary>
    public static (string Language, string Country) Locale
    {
        get
        {
            int count;
            var all = SDL_GetPreferredLocales(&count);
            if (all is null || count == 0) return ("", "");
            var found = (Marshal.PtrToStringUTF8((nint)all[0]->language) ?? "", Marshal.PtrToStringUTF8((nint)all[0]->country) ?? "");
            SDL_free(all);
            return found;
        }
    }

    public void PumpEvents()
    {
        isPumping = true;
        HandleEvents();
        isPumping = false;
        failure?.Throw();
    }

    void HandleEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED: RequestClose(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED: ReadSize(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                    Focused = true;
                    SDL_DisableScreenSaver();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    Focused = false;
                    SDL_EnableScreenSaver();                      // otherwise the screen never locks or turns off
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN when !IsMinimized:
                    FullScreenChanged?.Invoke();
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(e.key): FullScreenKeyPressed?.Invoke(); continue;
            }
            EventArrived?.Invoke(e);
        }
    }

    /// <summary>F11 or Alt+Enter. Not passed on to the game.</summary>
    static bool IsFullScreenKey(in SDL_KeyboardEvent key) => !key.repeat && (key.scancode == SDL_Scancode.SDL_SCANCODE_F11
        || (key.scancode == SDL_Scancode.SDL_SCANCODE_RETURN && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0));

    void ReadSize()
    {
        int w, h;
        SDL_GetWindowSizeInPixels(window, &w, &h);
        (Width, Height) = (Math.Max(w, 1), Math.Max(h, 1));
    }

    public void Dispose()
    {
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_Quit();
        self.Free();
    }
}
