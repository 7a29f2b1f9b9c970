using System.Globalization;
using System.Text.Json;

namespace Engine.Storage;

/// <summary>Small plain values by name: what was chosen last, what was shown already. Nothing secret, nothing earned.</summary>
public sealed class Preferences
{
    readonly string? file;
    readonly Dictionary<string, string> values = [];

    public Preferences(string? folder, Log log)
    {
        if (folder is null) return;
        file = Path.Combine(folder, "preferences.json");
        if (SafeFile.TryRead(file, Parse, log.Warning, out var read)) values = read!;
    }

    static Dictionary<string, string> Parse(byte[] content)
    {
        try { return JsonSerializer.Deserialize<Dictionary<string, string>>(content) ?? []; }
        catch (JsonException wrong) { throw new DamagedFileException("it is no list of values", wrong); }
    }

    public string Text(string name, string fallback = "") => values.GetValueOrDefault(name, fallback);
    public int Int(string name, int fallback = 0) => int.TryParse(Text(name), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) ? n : fallback;

    public void Set(string name, int value) => Set(name, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string name, string value)
    {
        if (values.TryGetValue(name, out string? old) && old == value) return;
        values[name] = value;
        Save();
    }

    public void Delete(string name) { if (values.Remove(name)) Save(); }

    void Save() { if (file is not null) SafeFile.Write(file, JsonSerializer.SerializeToUtf8Bytes(values)); }
}
