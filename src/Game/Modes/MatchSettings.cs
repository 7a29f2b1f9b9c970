using System.Text.Json;
using System.Text.Json.Serialization;
using Engine;

namespace Game.Modes;

/// <summary>The settings of a match to start. The keys and their order are what peers send each other.</summary>
public sealed class MatchSettings
{
    int roundTime = 5, exactSeconds;

    /// <summary>The new round time in minutes, whenever it is set.</summary>
    public event Action<int>? RoundTimeChanged;

    [JsonPropertyName("korridName")] public string KorridName { get; set; } = ArenaPlan.Names.FirstOrDefault("");
    [JsonPropertyName("buyTime")] public int BuyTime { get; set; } = 10;
    [JsonPropertyName("freezeTime")] public int FreezeTime { get; set; } = 5;
    [JsonPropertyName("roundLimit")] public int RoundLimit { get; set; } = 1;
    [JsonPropertyName("noOfPlayers")] public int NoOfPlayers { get; set; } = 5;
    [JsonPropertyName("noOfBots")] public int NoOfBots { get; set; }

    /// <summary>Minutes.</summary>
    [JsonPropertyName("roundTime")] public int RoundTime
    {
        get => roundTime;
        set
        {
            roundTime = value;
            RoundTimeChanged?.Invoke(value);
        }
    }

    /// <summary>For a try that wants another length than whole minutes.</summary>
    [JsonIgnore] public int RoundSeconds { get => exactSeconds > 0 ? exactSeconds : roundTime * 60; set => exactSeconds = value; }
    [JsonPropertyName("autoFire")] public bool AutoFire { get; set; } = true;

    public string SerializeGameStartData() => JsonSerializer.Serialize(this);

    /// <summary>Null when the text is none of ours or asks for an arena that nobody has; numbers are brought into their ranges.</summary>
    public static MatchSettings? DeserializeGameStartData(string text)
    {
        MatchSettings? data;
        try { data = JsonSerializer.Deserialize<MatchSettings>(text); }
        catch (JsonException) { return null; }
        if (data is null || !Resources.IsRegistered<ArenaPlan>(data.KorridName)) return null;
        data.BuyTime = Math.Clamp(data.BuyTime, 0, 60);
        data.FreezeTime = Math.Clamp(data.FreezeTime, 0, 60);
        data.RoundLimit = Math.Clamp(data.RoundLimit, 1, 100);
        data.NoOfPlayers = Math.Clamp(data.NoOfPlayers, 1, 16);
        data.NoOfBots = Math.Clamp(data.NoOfBots, 0, 16);
        data.RoundTime = Math.Clamp(data.RoundTime, 1, 60);
        return data;
    }
}

/// <summary>Keeps the settings of the match from the menu to the arena.</summary>
public sealed class MatchSettingsHolder : Component
{
    public static MatchSettingsHolder? Instance => World.Singleton<MatchSettingsHolder>();

    public MatchSettings GameStartData { get; } = new();

    protected override void OnCreated() => World.RegisterSingleton(this);

    /// <summary>A host's settings have arrived. A text that is none of ours changes nothing.</summary>
    public void OnGameStartDataReceived(string text)
    {
        if (MatchSettings.DeserializeGameStartData(text) is { } received) AssignGameStartData(received);
    }

    /// <summary>Copies the values into the current settings, so that their subscribers stay.</summary>
    public void AssignGameStartData(MatchSettings received)
    {
        var mine = GameStartData;
        mine.KorridName = received.KorridName;
        (mine.NoOfPlayers, mine.NoOfBots, mine.AutoFire) = (received.NoOfPlayers, received.NoOfBots, received.AutoFire);
        (mine.RoundTime, mine.RoundLimit) = (received.RoundTime, received.RoundLimit);
        (mine.BuyTime, mine.FreezeTime) = (received.BuyTime, received.FreezeTime);
    }
}
