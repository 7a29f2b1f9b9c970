using System.Text;
using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>Shows an error message when the game has no window. Does nothing without a display.</summary>
public static unsafe class MessageBox
{
    const int Columns = 70;

    public static void Show(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL.SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, Wrapped(text), null);

    /// <summary>Wraps long lines, which not every system does itself.</summary>
    static string Wrapped(string text)
    {
        var (lines, length) = (new StringBuilder(), 0);
        foreach (string word in text.Split(' '))
        {
            bool fits = length + word.Length <= Columns;
            if (lines.Length > 0) lines.Append(fits ? ' ' : '\n');
            lines.Append(word);
            length = (fits ? length + 1 : 0) + word.Length;
        }
        return lines.ToString();
    }
}
