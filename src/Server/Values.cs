namespace Server;

/// <summary>
/// What may change in all games without a new version, news included: a file with the keys of the game's own values.json, read
/// anew whenever it has changed.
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
