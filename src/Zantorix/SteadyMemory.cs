using System.Runtime;
using Engine;
using Game.Match;

namespace Zantorix;

/// <summary>Tidies up while a round counts down, and then asks for so much room that nothing needs tidying before its end.</summary>
public sealed class SteadyMemory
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
        catch (InvalidOperationException) { }                     // another thread has used up the rest just now
        GC.Collect();
        try { GC.TryStartNoGCRegion(RoomForARound); }
        catch (ArgumentOutOfRangeException) { }                   // a machine with little memory tidies up as it goes
    }
}
