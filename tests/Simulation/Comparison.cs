using System.Numerics;

namespace Simulation;

/// <summary>What all devices in a match must agree on when nothing has happened for some seconds.</summary>
static class Comparison
{
    readonly record struct Fact<T>(string Name, Func<T, T, bool> IsSame);

    static readonly Fact<DeviceView>[] ofMatch =
    [
        new("the arena", static (a, b) => a.Scene == b.Scene),
        new("the mode", static (a, b) => a.Mode == b.Mode),
        new("the round", static (a, b) => (a.Round, a.IsInRound) == (b.Round, b.IsInRound)),
        new("the winner", static (a, b) => a.IsInRound || a.Winner == b.Winner),
        new("the gate", static (a, b) => a.IsGateOpen == b.IsGateOpen),
        new("team points", static (a, b) => a.TeamPoints == b.TeamPoints),
        new("exploded barrels", static (a, b) => a.ExplodedBarrels == b.ExplodedBarrels),
        new("used crates", static (a, b) => a.UsedCrates == b.UsedCrates),
        new("the time left", static (a, b) => Math.Abs(a.SecondsLeft - b.SecondsLeft) <= 4),
        new("who takes part", static (a, b) => IdsOf(a).SequenceEqual(IdsOf(b))),
    ];

    static readonly Fact<FighterView>[] ofFighters =
    [
        new("names", static (a, b) => a.Name == b.Name),
        new("teams", static (a, b) => a.Team == b.Team),
        new("outfits", static (a, b) => a.Outfit == b.Outfit),
        new("kills", static (a, b) => a.Kills == b.Kills),
        new("deaths", static (a, b) => a.Deaths == b.Deaths),
        new("who is alive", static (a, b) => a.IsAlive == b.IsAlive),
        new("guns", static (a, b) => !a.IsAlive || a.Gun == b.Gun),
        new("health", static (a, b) => !a.IsAlive || Math.Abs(a.Health - b.Health) <= 3),
        new("armour", static (a, b) => !a.IsAlive || Math.Abs(a.Armour - b.Armour) <= 3),
        new("positions", static (a, b) => !a.IsAlive || Vector3.Distance(a.Position, b.Position) <= 2),
    ];

    static IEnumerable<int> IdsOf(DeviceView device) => device.Fighters.Select(static fighter => fighter.Id).Order();

    /// <summary>Each fact in which a device differs from the master's, with details.</summary>
    public static IEnumerable<(string Fact, string Details)> Differences(MatchView view)
    {
        foreach (var device in view.Devices)
        {
            if (device.Master is not { } master || master == device) continue;
            foreach (var fact in ofMatch) if (!fact.IsSame(device, master)) yield return (fact.Name, $"{device} and the master {master}");
            foreach (var fighter in device.Fighters)
                if (master.Fighters.Find(other => other.Id == fighter.Id) is { } same)
                    foreach (var fact in ofFighters) if (!fact.IsSame(fighter, same)) yield return (fact.Name, $"{fighter}; {same}");
        }
    }
}
