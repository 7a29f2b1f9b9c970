/*
 * Lists what a device shows differently from the host of its match. Differences pairs each device
 * with its host, leaving out hosts and devices that know none, and Compare runs the tables of
 * facts over each pair, with IsSame applying the tolerance. The result is therefore also empty if
 * no device has a host.
 */
using System.Numerics;

namespace Simulation;

/// <summary>Compares the state of a match on all devices. It must be the same once all messages have arrived.</summary>
static class Comparison
{
    /// <param name="Tolerance">Largest allowed difference of numbers and positions.</param>
    readonly record struct Fact<T>(string Name, Func<T, object> Of, float Tolerance = 0);

    /// <summary>
    /// Winner and gate are replaced by a constant while they don't count, so leftovers of another
    /// phase make no difference. The time is cast to float because IsSame applies a tolerance only
    /// to float and Vector3.
    /// </summary>
    static readonly Fact<DeviceView>[] ofMatch =
    [
        new("the arena", static d => d.Scene),
        new("the mode", static d => d.Mode),
        new("the round", static d => (d.Round, d.IsInRound)),
        new("the winner", static d => d.IsInRound ? 0 : d.Winner),
        new("the gate", static d => d.IsInRound && d.IsGateOpen),
        new("team points", static d => d.TeamPoints),
        new("exploded barrels", static d => d.ExplodedBarrels),
        new("used crates", static d => d.UsedCrates),
        new("the time left", static d => (float)d.SecondsLeft, 4),
        new("who takes part", static d => string.Join(' ', d.Fighters.Select(static fighter => fighter.Id).Order())),
    ];

    static readonly Fact<FighterView>[] ofFighters =
    [
        new("names", static f => f.Name),
        new("teams", static f => f.Team),
        new("outfits", static f => f.Outfit),
        new("kills", static f => f.Kills),
        new("deaths", static f => f.Deaths),
        new("medals", static f => f.Medals),
        new("who is alive", static f => f.IsAlive),
    ];

    static readonly Fact<FighterView>[] ofLivingFighters =
    [
        new("guns", static f => f.Gun),
        new("health", static f => f.Health, 3),                   // sent in whole percent
        new("armour", static f => f.Armour, 3),
        new("positions", static f => f.Position, 2),               // bodies can slide on a slope
    ];

    /// <summary>Returns all differences between the host's device and the others.</summary>
    public static IEnumerable<(string Fact, string Details)> Differences(MatchView view) => view.Devices
        .Where(static device => device.Host is { } host && host != device)
        .SelectMany(static device => Differences(device, device.Host!));

    static IEnumerable<(string, string)> Differences(DeviceView device, DeviceView host)
    {
        var differences = Compare(ofMatch, device, host);
        foreach (var fighter in device.Fighters)
        {
            // A fighter missing on one side is reported once, by "who takes part", and not again
            // for each fact.
            if (host.Fighters.Find(other => other.Id == fighter.Id) is not { } same) continue;
            differences = differences.Concat(Compare(ofFighters, fighter, same));
            // If only one side shows the fighter alive, "who is alive" reports it, and health or
            // position would add nothing.
            if (fighter.IsAlive && same.IsAlive) differences = differences.Concat(Compare(ofLivingFighters, fighter, same));
        }
        return differences;
    }

    static IEnumerable<(string, string)> Compare<T>(Fact<T>[] facts, T here, T there)
    {
        foreach (var fact in facts)
            if ((fact.Of(here), fact.Of(there)) is var (a, b) && !IsSame(a, b, fact.Tolerance))
                yield return (fact.Name, $"{a} and {b}\n         {here}\n         {there}");
    }

    /// <summary>
    /// Other types are compared with Equals, so a fact needs a value that isn't null and has
    /// equality by content. Ids are joined to a string for this reason. With a tolerance of 3,
    /// health of 50 and 53 is the same, 50 and 54 is not.
    /// </summary>
    static bool IsSame(object a, object b, float tolerance) => (a, b) switch
    {
        (float x, float y) => MathF.Abs(x - y) <= tolerance,
        (Vector3 x, Vector3 y) => Vector3.Distance(x, y) <= tolerance,
        _ => a.Equals(b),
    };
}
