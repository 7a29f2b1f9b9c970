using Engine;

namespace Game.Services;

/// <summary>
/// Pages of the web and letters, in the system's own programs. Only addresses of the web are opened: what a value or a server says can
/// start nothing else.
/// </summary>
public static class Browser
{
    static readonly PerWorld<Action<Uri>?> system = new();

    /// <summary>How this system opens an address; the program provides it.</summary>
    public static Action<Uri>? System { get => system.Value; set => system.Value = value; }

    public static bool CanOpen(string address) => PageAt(address) is not null;

    /// <summary>False when it is no page of the web.</summary>
    public static bool Open(string address)
    {
        if (PageAt(address) is not { } page) return false;
        System?.Invoke(page);
        return true;
    }

    static Uri? PageAt(string address) =>
        Uri.TryCreate(address.Trim(), UriKind.Absolute, out var page)
            && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps)
            ? page : null;

    /// <summary>A letter to be finished and sent by the player.</summary>
    public static void WriteTo(string mailAddress, string subject, string body)
    {
        string letter = $"?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}";
        System?.Invoke(new Uri($"mailto:{Uri.EscapeDataString(mailAddress)}{letter}"));
    }
}
