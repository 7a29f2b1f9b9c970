using System.Text.Json;
using System.Text.Json.Serialization;
using Engine;
using Game.Core;

namespace Game.Modes;

/// <summary>Settings of a match. The host sends them as JSON. Only mode and round length are properties of the room.</summary>
public sealed class MatchSettings
{
    static readonly PerWorld<MatchSettings> current = new(static () => new());

    /// <summary>Settings of the current or next match.</summary>
    public static MatchSettings Current { get => current.Value; set => current.Value = value; }

    [JsonIgnore] public GameMode Mode { get; set; } = GameMode.All[0];

    /// <summary>Length of a round in seconds.</summary>
    [JsonIgnore] public int RoundSeconds { get; set; } = 300;

    [JsonPropertyName("korridName")] public string ArenaName { get; set; } = ArenaPlan.Names.FirstOrDefault("");
    [JsonPropertyName("freezeTime")] public int FreezeTime { get; set; } = MatchLimits.MaxFreezeTime;
    [JsonPropertyName("noOfBots")] public int BotCount { get; set; }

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
        data.FreezeTime = MatchLimits.FreezeTime(data.FreezeTime);
        data.BotCount = MatchLimits.Bots(data.BotCount);
        return data;
    }
}
