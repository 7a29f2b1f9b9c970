namespace Game.Core.Saved;

/// <summary>Values that belong to this device, whoever plays on it: settings, the clock, and when the free crates open again.</summary>
public sealed class DeviceData
{
    public GameSettings GameSettings { get; set; } = new();

    /// <summary>When the free crate and the gun crate open again.</summary>
    public DateTime LastClaimCrateDateTime { get; set; }
    public DateTime LastRentCrateTime { get; set; }

    /// <summary>The latest time that was seen, and what the computer's clock said then.</summary>
    public DateTime LatestTime { get; set; }
    public DateTime LatestClock { get; set; }
}
