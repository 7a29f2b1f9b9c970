using System.Collections.Concurrent;

namespace Benchmarks;

/// <summary>The moment of the kill.</summary>
enum Step { Hosting, Joining, Lobby, Countdown, Loading, Playing, RoundEnds, Pause, Leaving }

/// <summary>
/// The process to kill. <c>Server</c> is restarted immediately. <c>LocalServerStarter</c> is the game that has started the local server,
/// which keeps running.
/// </summary>
enum Victim { HostOnLan, GuestOnLan, HostOnline, GuestOnline, Server, LocalServerStarter }

/// <summary>
/// Kills a game or the server at each step from hosting to leaving, many times and at random moments. The other players must be able to
/// continue, or see the reason and start again. Names of steps and victims after "kills" select some of them, a number sets the attempts.
/// </summary>
static class KillsBench
{
    const int AtOnce = 8;

    sealed record Case(Victim Victim, Step Step, int Tries)
    {
        public ConcurrentBag<(double NoticedAfter, string Reasons, string? Error)> Results { get; } = [];
    }

    public static void Run()
    {
        string[] words = Environment.GetCommandLineArgs();
        int tries = words.Select(static word => int.TryParse(word, out int number) ? number : 0).Max() is > 0 and var wanted ? wanted : 20;
        var (victims, steps) = (Chosen<Victim>(words), Chosen<Step>(words));
        var cases = (from step in steps from victim in victims where IsPossible(victim, step)
            select new Case(victim, step, tries)).ToList();
        using var server = new ServerProcess();
        var waiting = new ConcurrentQueue<(Case, int)>(from test in cases from seed in Enumerable.Range(0, tries) select (test, seed));
        var threads = Enumerable.Range(0, AtOnce).Select(_ => new Thread(() =>
        {
            while (waiting.TryDequeue(out var next)) Try(next.Item1, next.Item2, server);
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
    }

    static T[] Chosen<T>(string[] words) where T : struct, Enum =>
        Enum.GetValues<T>().Where(value => words.Contains($"{value}")).ToArray() is { Length: > 0 } some ? some : Enum.GetValues<T>();

    static bool IsPossible(Victim victim, Step step) => victim switch
    {
        Victim.Server or Victim.LocalServerStarter => step is Step.Lobby or Step.Playing,
        Victim.HostOnLan or Victim.HostOnline => step != Step.Joining,
        _ => step != Step.Hosting,
    };

    static void Try(Case test, int seed, ServerProcess server, int retries = 3)
    {
        using (var attempt = new KillAttempt(test.Victim, test.Step, seed, server))
        {
            string? error;
            try { error = attempt.Run(); }
            catch (Exception problem) { error = problem.ToString(); }
            if (error is not null) Console.WriteLine($"{test.Victim}, {test.Step}, try {seed}: {error}");
            if (!attempt.IsMissed || retries == 0)
            {
                test.Results.Add((attempt.NoticedAfter, attempt.Reasons, error));
                if (test.Results.Count == test.Tries) Print(test);
                return;
            }
        }
        Try(test, seed, server, retries - 1);
    }

    static void Print(Case test)
    {
        var noticed = test.Results.Select(static r => r.NoticedAfter).Where(static s => s > 0).DefaultIfEmpty().ToList();
        var reasons = test.Results.Where(static r => r.Reasons != "").GroupBy(static r => r.Reasons)
            .Select(static g => $"{g.Key} {g.Count()}");
        int passed = test.Results.Count(static r => r.Error is null);
        Console.WriteLine($"{test.Step,-10} {test.Victim,-14} {passed,3} of {test.Results.Count,3} passed; "
            + $"others noticed after {noticed.Average():F1} s, at most {noticed.Max():F1} s; {string.Join(", ", reasons)}");
    }
}
