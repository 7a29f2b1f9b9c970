using System.Runtime;
using Engine;
using Game.Match;

namespace Zantorix;

/// <summary>
/// Collects garbage during the freeze time of a round, then reserves enough memory to play the round without another collection.
/// </summary>
public sealed class RoundMemory
{
    const long BytesPerRound = 200_000_000;
    bool wasFrozen;

    /// <summary>Call this before each frame.</summary>
    public void Update(World world)
    {
        using var visit = world.Enter();
        bool frozen = GameManager.Instance is { IsFrozen: true } match && match.LocalPlayer.Exists();
        if (frozen && !wasFrozen) ReserveMemory();
        wasFrozen = frozen;
    }

    static void ReserveMemory()
    {
        try { if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion) GC.EndNoGCRegion(); }
        catch (InvalidOperationException) { }                     // the region has just ended because its memory was used up
        GC.Collect();
        try { GC.TryStartNoGCRegion(BytesPerRound); }
        catch (ArgumentOutOfRangeException) { }                   // too little memory: collect as usual
    }
}
