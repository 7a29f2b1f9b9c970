/*
 * Derives a whole scenario from one seeded random generator, so the same seed gives the same
 * scenario. All helpers draw from this generator in a fixed order: players, length, actions, then
 * the other settings. Adding, removing or moving a draw therefore changes what existing seeds
 * mean.
 */
namespace Simulation;

/// <summary>Creates a random scenario from a seed.</summary>
static class RandomScenario
{
    const double FirstAction = 15, BetweenComparisons = 55;

    /// <summary>
    /// The weights add up to 27, so a return to the room has a chance of 6 in 27.
    /// </summary>
    static readonly (ActionKind Kind, int Weight)[] weights =
    [
        (ActionKind.ReturnToRoom, 6), (ActionKind.Join, 5), (ActionKind.Interrupt, 5), (ActionKind.LeaveToMenu, 3), (ActionKind.Stall, 3),
        (ActionKind.Degrade, 2), (ActionKind.Kill, 2), (ActionKind.PlayAlone, 1),
    ];

    public static Scenario Of(int seed)
    {
        var random = new Random(seed);
        // The upper limit is exclusive, which gives 2 to 8 players.
        var players = new SimulatedPlayer[random.Next(2, 9)];
        for (int i = 0; i < players.Length; i++) players[i] = RandomPlayer(random);
        double seconds = Between(random, 150, 240);
        // Both sequences are lazy and draw their numbers only when the sorting below enumerates
        // them.
        var actions = Joining(random, players.Length, seconds).Concat(Disturbances(random, players.Length, seconds));
        // The sorting is stable, so joins stay ahead of disturbances at equal times. It also
        // finishes before the mode and the other settings are drawn.
        return new(seed, players, [.. actions.OrderBy(static action => action.At)])
        {
            Mode = Any(random, MatchView.Modes), Arena = Any(random, MatchView.Arenas), Room = (RoomKind)random.Next(3),
            Bots = random.Next(3) switch { 0 => 0, 1 => 7, _ => random.Next(1, 7) },
            RoundSeconds = random.Next(30, 70), Seconds = seconds,
        };
    }

    static SimulatedPlayer RandomPlayer(Random random) => new(
        Any(random, [20, 25, 30, 30, 60]), new(Between(random, .005, .125), Between(random, 0, .16)),
        IsRich: random.Next(2) == 0, HasAutoFire: random.Next(2) == 0,
        Uptime: random.Next(5) == 0 ? Between(random, 0, 111 * 3600) : 0);

    static IEnumerable<ScenarioAction> Joining(Random random, int players, double seconds)
    {
        for (int i = 0; i < players; i++)
        {
            // The first player joins at once. Two thirds of the others follow within 4 s, the rest
            // at up to 70% of the time.
            double at = i == 0 ? 0 : random.Next(3) < 2 ? Between(random, 0, 4) : Between(random, 4, seconds * .7);
            yield return new(at, ActionKind.Join, i);
        }
    }

    static IEnumerable<ScenarioAction> Disturbances(Random random, int players, double seconds)
    {
        for (double at = FirstAction; at < seconds; at += Between(random, 2, 26))
        {
            var kind = Weighted(random);
            // A quarter of the disturbances hit whoever is the host at that moment.
            int device = random.Next(4) == 0 ? ScenarioAction.Host : random.Next(players);
            yield return new(at, kind, device, ValueOf(kind, random));
        }
        // Leaves at least 27.5 s before the final comparison. In 200 s, they come at 55, 110, 165
        // and 200 s; in 185 s, the one at 165 s is dropped.
        for (double at = BetweenComparisons; at < seconds - BetweenComparisons / 2; at += BetweenComparisons)
            yield return new(at, ActionKind.Compare);
        yield return new(seconds, ActionKind.Compare);
    }

    static ActionKind Weighted(Random random)
    {
        int left = random.Next(weights.Sum(static w => w.Weight));
        // Subtracts weights until the number is negative: 7 becomes 1 after the first kind and -4
        // after the second, so it selects Join.
        return weights.First(w => (left -= w.Weight) < 0).Kind;
    }

    static double ValueOf(ActionKind kind, Random random) => kind switch
    {
        ActionKind.Interrupt => random.Next(4) > 0 ? Between(random, .3, 4.3) : Between(random, 5, 9),
        ActionKind.Stall => random.Next(4) > 0 ? Between(random, .2, 4.2) : Between(random, 5, 8),
        ActionKind.Degrade => Between(random, 0, .2),
        _ => 0,
    };

    static double Between(Random random, double least, double most) => least + random.NextDouble() * (most - least);
    /// <summary>
    /// The list must not be empty.
    /// </summary>
    static T Any<T>(Random random, IReadOnlyList<T> all) => all[random.Next(all.Count)];
}
