using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>Says what is wrong where there is no window of the game's own. Without any screen it is silent.</summary>
public static unsafe class MessageBox
{
    public static void Show(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL.SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
}
