using Engine;

namespace Game.Services;

/// <summary>
/// Pages of the web and letters, in the system's own programs. Only addresses of the web are opened: what a value or a server says can
/// start nothing else.
/// </summary>
public static class Browser
{
    static readonly PerWorld<Func<Uri, bool>> system = new(static () => static _ => false);

    /// <summary>How this system opens an address, and whether it has; the program provides it.</summary>
    public static Func<Uri, bool> System { get => system.Value; set => system.Value = value; }

    public static bool CanOpen(string address) => PageAt(address) is not null;

    /// <summary>False when it is no page of the web, and when there is no browser.</summary>
    public static bool Open(string address) => PageAt(address) is { } page && System(page);

    static Uri? PageAt(string address) =>
        Uri.TryCreate(address.Trim(), UriKind.Absolute, out var page)
            && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps)
            ? page : null;

    /// <summary>A letter to be finished and sent by the player.</summary>
    public static void WriteTo(string mailAddress, string subject, string body)
    {
        string letter = $"?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}";
        System(new Uri($"mailto:{Uri.EscapeDataString(mailAddress)}{letter}"));
    }
}
