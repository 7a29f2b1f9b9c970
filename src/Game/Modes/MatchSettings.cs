using System.Text.Json;
using System.Text.Json.Serialization;
using Engine;

namespace Game.Modes;

/// <summary>Settings of a match, which peers send each other as JSON. All versions must use the same keys.</summary>
public sealed class MatchSettings
{
    int customSeconds;

    [JsonPropertyName("korridName")] public string ArenaName { get; set; } = ArenaPlan.Names.FirstOrDefault("");
    [JsonPropertyName("buyTime")] public int BuyTime { get; set; } = 10;
    [JsonPropertyName("freezeTime")] public int FreezeTime { get; set; } = 5;
    [JsonPropertyName("roundLimit")] public int RoundLimit { get; set; } = 1;
    [JsonPropertyName("noOfPlayers")] public int MaxPlayers { get; set; } = 5;
    [JsonPropertyName("noOfBots")] public int BotCount { get; set; }

    /// <summary>Length of a round in minutes.</summary>
    [JsonPropertyName("roundTime")] public int RoundTime { get; set; } = 5;

    /// <summary>Length of a round in seconds. Tests and tools set it to use other lengths than whole minutes.</summary>
    [JsonIgnore] public int RoundSeconds { get => customSeconds > 0 ? customSeconds : RoundTime * 60; set => customSeconds = value; }

    /// <summary>False if the host has forbidden auto-fire.</summary>
    [JsonPropertyName("autoFire")] public bool AutoFire { get; set; } = true;

    public string ToJson() => JsonSerializer.Serialize(this);

    /// <summary>Parses settings from another device. Null if they are malformed or the arena is unknown. Limits all numbers.</summary>
    public static MatchSettings? FromJson(string text)
    {
        MatchSettings? data;
        try { data = JsonSerializer.Deserialize<MatchSettings>(text); }
        catch (JsonException) { return null; }
        if (data is null || !Resources.IsRegistered<ArenaPlan>(data.ArenaName)) return null;
        data.BuyTime = Math.Clamp(data.BuyTime, 0, 60);
        data.FreezeTime = Math.Clamp(data.FreezeTime, 0, 60);
        data.RoundLimit = Math.Clamp(data.RoundLimit, 1, 100);
        data.MaxPlayers = Math.Clamp(data.MaxPlayers, 1, 16);
        data.BotCount = Math.Clamp(data.BotCount, 0, 16);
        data.RoundTime = Math.Clamp(data.RoundTime, 1, 60);
        return data;
    }
}

/// <summary>Holds the settings of the current or next match. It outlives scenes.</summary>
public sealed class MatchSettingsHolder : Component
{
    public static MatchSettingsHolder? Instance => World.Singleton<MatchSettingsHolder>();

    public MatchSettings Current { get; } = new();

    protected override void OnCreated() => World.RegisterSingleton(this);

    /// <summary>Copies all values that are sent.</summary>
    public void Apply(MatchSettings received)
    {
        var current = Current;
        current.ArenaName = received.ArenaName;
        (current.MaxPlayers, current.BotCount, current.AutoFire) = (received.MaxPlayers, received.BotCount, received.AutoFire);
        (current.RoundTime, current.RoundLimit) = (received.RoundTime, received.RoundLimit);
        (current.BuyTime, current.FreezeTime) = (received.BuyTime, received.FreezeTime);
    }
}
