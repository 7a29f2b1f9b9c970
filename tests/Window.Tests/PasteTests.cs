/*
 * Sends Ctrl+V through SDL's own event queue and expects the clipboard's text in a focused text
 * field. PumpEvents takes the event out of the queue, and the field is read after one step of the
 * world.
 */
using Engine;
using Engine.Desktop;
using Engine.Desktop.Input;
using Engine.Interface;
using SDL;

namespace Tests;

public sealed class PasteTests
{
    [DrawnFact]
    public unsafe void Control_V_pastes_into_the_focused_field()
    {
        // SDL chooses its video driver when video starts, so the hint must come before the window.
        // The offscreen driver needs no display.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = new DesktopWindow("paste", (640, 360));
        var world = new World();
        var input = new InputDevices(window, world);
        var field = new TextInput(default, maxLength: 100);
        using (world.Enter())
        {
            world.Add(new Canvas("canvas").With(field));
            field.Begin();
        }
        input.Update();
        const string address = "play.example.org:47800#0123456789abcdef";
        Assert.True(DesktopWindow.Copy(address));
        var press = new SDL_Event
        {
            key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, down = true, scancode = SDL_Scancode.SDL_SCANCODE_V,
                key = SDL_Keycode.SDLK_V, mod = SDL_Keymod.SDL_KMOD_LCTRL },
        };
        // SDL copies the event into its queue, so the address of a local variable is enough.
        SDL3.SDL_PushEvent(&press);
        window.PumpEvents();
        world.Step(.02f);
        Assert.Equal(address, field.Text);
    }
}
