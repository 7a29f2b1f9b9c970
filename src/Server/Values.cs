namespace Server;

/// <summary>
/// The server's <c>values.json</c>, which overrides values of the game for all players, including the news. Reloaded when it has changed.
/// </summary>
public sealed class Values(string file)
{
    DateTime read;
    string text = "{}";

    public string Text
    {
        get
        {
            var changed = File.GetLastWriteTimeUtc(file);
            if (changed != read) (text, read) = (File.Exists(file) ? File.ReadAllText(file) : "{}", changed);
            return text;
        }
    }
}
