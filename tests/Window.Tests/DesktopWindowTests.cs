using Engine.Desktop;
using SDL;

namespace Tests;

[Collection(nameof(DesktopWindow))]                             // one at a time
public sealed class DesktopWindowTests : IDisposable
{
    readonly DesktopWindow window;

    public DesktopWindowTests()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        window = new("window", (640, 360));
        window.PumpEvents();
    }

    public void Dispose() => window.Dispose();

    /// <summary>Moving the window would otherwise stop the game, and the server would remove the player from an online match.</summary>
    [DrawnFact]
    public void The_game_continues_while_the_player_moves_the_window()
    {
        int frames = 0;
        window.FrameRequested += () =>
        {
            frames++;
            SendMoving();                                         // must not start a frame inside this one
        };
        MoveWindow(steps: 3);
        Assert.Equal(3, frames);
    }

    [DrawnFact]
    public void An_error_while_the_player_moves_the_window_reaches_the_game()
    {
        window.FrameRequested += () => throw new IOException("disk full");
        Assert.Equal("disk full", Assert.Throws<IOException>(() => MoveWindow(steps: 3)).Message);
    }

    /// <summary>On macOS, these keys are beside those for jumping, running and changing the gun.</summary>
    [DrawnFact]
    public void Keys_that_close_the_window_only_open_the_menu_during_a_fight()
    {
        int escapes = 0;
        window.EventArrived += (in SDL_Event e) =>
            escapes += e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && e.key.scancode == SDL_Scancode.SDL_SCANCODE_ESCAPE ? 1 : 0;
        window.OpensMenuOnClose = true;
        RequestClose();
        window.OpensMenuOnClose = false;                          // the menu is open, but the keys are still held
        RequestClose();
        Assert.Equal((1, false), (escapes, window.Closed));
    }

    [DrawnFact]
    public void A_request_to_close_the_window_closes_it()
    {
        RequestClose();
        Assert.True(window.Closed);
    }

    /// <summary>Players who moved the mouse out of the window while dead couldn't turn after their respawn on Linux.</summary>
    [DrawnFact]
    public unsafe void The_pointer_returns_to_the_window_when_the_game_captures_the_mouse()
    {
        var other = SDL3.SDL_CreateWindow("other", 640, 360, default); // takes the pointer
        int moves = 0;
        window.EventArrived += (in SDL_Event e) => moves += e.Type == SDL_EventType.SDL_EVENT_MOUSE_MOTION ? 1 : 0;
        window.MouseCaptured = true;
        window.PumpEvents();
        float x, y;
        SDL3.SDL_GetMouseState(&x, &y);
        SDL3.SDL_DestroyWindow(other);
        Assert.Equal((320, 180, 0), (x, y, moves));
    }

    /// <summary>For example after an external display was unplugged.</summary>
    [DrawnFact]
    public unsafe void A_window_whose_display_is_gone_appears_in_the_centre_of_another_one()
    {
        List<(int, int)> places = [];
        foreach (var corner in new[] { (0, 0), (9000, -9000) })
        {
            window.Place(corner, (800, 450));
            int count, x, y;
            SDL3.SDL_GetWindowPosition(SDL3.SDL_GetWindows(&count)[0], &x, &y);
            places.Add((x, y));
        }
        Assert.InRange(places[0].Item1, 1, 400);
        Assert.Equal(places[0], places[1]);
    }

    void RequestClose()
    {
        Send(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED } });
        window.PumpEvents();
    }

    /// <summary>Windows reports each step of a move before PumpEvents returns.</summary>
    void MoveWindow(int steps)
    {
        window.EventArrived += (in SDL_Event e) =>
        {
            if (e.Type == SDL_EventType.SDL_EVENT_USER) for (int i = 0; i < steps; i++) SendMoving();
        };
        Send(new() { user = new() { type = (uint)SDL_EventType.SDL_EVENT_USER } });
        window.PumpEvents();
    }

    static void SendMoving() => Send(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED, data1 = 1 } });

    static unsafe void Send(SDL_Event e) => SDL3.SDL_PushEvent(&e);
}
