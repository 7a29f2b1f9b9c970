using System.Runtime;
using Engine;
using Game.Match;

namespace Zantorix;

/// <summary>Collects garbage during the countdown of a round, then reserves enough memory to play it without another collection.</summary>
public sealed class RoundMemory
{
    const long RoomForARound = 200_000_000;
    bool wasFrozen;

    public void Watch(World world)
    {
        using var visit = world.Enter();
        bool frozen = GameManager.Instance is { IsFrozen: true } match && match.LocalPlayer.Exists();
        if (frozen && !wasFrozen) MakeRoom();
        wasFrozen = frozen;
    }

    static void MakeRoom()
    {
        try { if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion) GC.EndNoGCRegion(); }
        catch (InvalidOperationException) { }                     // the region has just ended because its memory was used up
        GC.Collect();
        try { GC.TryStartNoGCRegion(RoomForARound); }
        catch (ArgumentOutOfRangeException) { }                   // too little memory: collect as usual
    }
}
