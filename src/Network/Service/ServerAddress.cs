namespace Network.Service;

/// <summary>
/// Where a server is: <c>HOST[:PORT][#KEY]</c>. With its key nobody else can pass for it; without one, a certificate for its name
/// will do, or else the key that it showed at the first visit.
/// </summary>
public sealed record ServerAddress(string Host, int Port = Limits.Port, string Key = "")
{
    /// <summary>Null for what is none.</summary>
    public static ServerAddress? Read(string text)
    {
        string[] parts = text.Trim().Split('#');
        if (parts.Length > 2 || !Uri.TryCreate($"https://{parts[0]}", UriKind.Absolute, out var place)) return null;
        if (place.Host == "" || place.PathAndQuery != "/" || place.UserInfo != "" || parts[0].EndsWith('/')) return null;
        return new(place.Host, place.IsDefaultPort && !parts[0].EndsWith(":443") ? Limits.Port : place.Port, parts.Length == 2
            ? parts[1] : "");
    }

    public string Place => $"{Host}:{Port}";
    public override string ToString() => Key == "" ? Place : $"{Place}#{Key}";
}
