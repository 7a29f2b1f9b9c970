using Engine;

namespace Game.Services;

/// <summary>
/// Opens web pages and e-mails in the system's applications. Only web addresses are opened, since addresses can come from a server.
/// </summary>
public static class Browser
{
    static readonly PerWorld<Func<Uri, bool>> system = new(static () => static _ => false);

    /// <summary>Opens an address in the default application and returns whether it succeeded. Set by the program.</summary>
    public static Func<Uri, bool> System { get => system.Value; set => system.Value = value; }

    public static bool CanOpen(string address) => PageAt(address) is not null;

    /// <summary>Opens a web page. False if the address is invalid or there is no browser.</summary>
    public static bool Open(string address) => PageAt(address) is { } page && System(page);

    static Uri? PageAt(string address) =>
        Uri.TryCreate(address.Trim(), UriKind.Absolute, out var page)
            && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps)
            ? page : null;

    /// <summary>Opens a draft e-mail for the player to complete and send.</summary>
    public static void DraftMail(string mailAddress, string subject, string body)
    {
        string address = Uri.EscapeDataString(mailAddress.Trim()).Replace("%40", "@"); // an escaped @ makes the address invalid
        string letter = $"?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}";
        if (Uri.TryCreate($"mailto:{address}{letter}", UriKind.Absolute, out var mail)) System(mail);
    }
}
