namespace Engine.Storage;

/// <summary>Simple values by name, each with a default.</summary>
public readonly struct Preferences(Store store)
{
    public bool Has(string name) => store.Exists(name);
    public string Text(string name, string fallback = "") => store.TryLoad<string>(name, out var value) ? value : fallback;
    public int Int(string name, int fallback = 0) => store.TryLoad<int>(name, out int value) ? value : fallback;
    public void Set(string name, string value) => store.Save(name, value);
    public void Set(string name, int value) => store.Save(name, value);
}
