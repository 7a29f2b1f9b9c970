/*
 * Tests each device and fighter in a view against the invariants and remembers since when each one
 * is broken, so that a violation absent from a single check starts its grace period again.
 */
namespace Simulation;

/// <summary>Reports each invariant that is violated for longer than its grace period.</summary>
sealed class InvariantChecker(Action<string, string> report)
{
    Dictionary<(object Invariant, object Thing), double> broken = [], stillBroken = [];

    public void Check(MatchView view)
    {
        foreach (var device in view.Devices)
        {
            // The key is the client, which outlives the view of one check; a restarted client has
            // a new World and so new grace periods.
            CheckAll(Invariants.OfDevices, device, device.World, device);
            foreach (var fighter in device.Fighters) CheckAll(Invariants.OfFighters, fighter, fighter.Key, device);
        }
        (broken, stillBroken) = (stillBroken, broken);
        stillBroken.Clear();
    }

    void CheckAll<T>(Invariant<T>[] invariants, T thing, object key, DeviceView on)
    {
        foreach (var invariant in invariants)
        {
            if (!invariant.IsBroken(thing)) continue;
            double since = broken.GetValueOrDefault((invariant, key), on.Time);
            stillBroken[(invariant, key)] = since;
            // With a grace of 8, a violation first seen at 100 is reported from 108 on, at every
            // check until it ends; a grace of 0 reports at once.
            if (on.Time - since >= invariant.Grace) report(invariant.Fault, $"{thing}");
        }
    }
}
