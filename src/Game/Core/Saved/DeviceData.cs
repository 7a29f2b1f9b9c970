using System.Text.Json.Serialization;

namespace Game.Core.Saved;

/// <summary>Saved values of this device, shared by all its players: settings, clock, and times of crates and videos.</summary>
public sealed class DeviceData
{
    public GameSettings GameSettings { get; set; } = new();

    /// <summary>Next opening times of the free crate and the gun crate.</summary>
    [JsonPropertyName("LastClaimCrateDateTime")] public DateTime NextFreeCrate { get; set; }
    [JsonPropertyName("LastRentCrateTime")] public DateTime NextGunCrate { get; set; }

    /// <summary>When the next video that pays money or a gift is available.</summary>
    public DateTime NextGiftVideo { get; set; }

    /// <summary>Size of the window when the game was closed, unless it was maximized. 0: fits the display.</summary>
    public int WindowWidth { get; set; }
    public int WindowHeight { get; set; }
    public bool WindowIsMaximized { get; set; }

    /// <summary>Top left corner of the display on which the game was closed. Null: the main one.</summary>
    public int? DisplayX { get; set; }
    public int? DisplayY { get; set; }

    /// <summary>Latest known time, and the system clock at that moment.</summary>
    public DateTime LatestTime { get; set; }
    public DateTime LatestClock { get; set; }
}
