using System.Collections.Concurrent;

namespace Benchmarks;

/// <summary>
/// Kills a game or the server at each step from hosting to leaving, many times and at random moments. The other players must be able to
/// continue, or see the reason and start again. Names of steps and victims after "kills" select some of them, a number sets the attempts.
/// </summary>
static class KillsBench
{
    const int AtOnce = 8;

    sealed record Case(Victim Victim, Step Step, int Tries)
    {
        public ConcurrentBag<(double NoticedAfter, string Read, string? Wrong)> Results { get; } = [];
    }

    public static void Run()
    {
        string[] words = Environment.GetCommandLineArgs();
        int tries = words.Select(static word => int.TryParse(word, out int number) ? number : 0).Max() is > 0 and var wanted ? wanted : 20;
        var (victims, steps) = (Chosen<Victim>(words), Chosen<Step>(words));
        var cases = (from step in steps from victim in victims where Makes(victim, step) select new Case(victim, step, tries)).ToList();
        using var server = new ServerProcess();
        var waiting = new ConcurrentQueue<(Case, int)>(from one in cases from seed in Enumerable.Range(0, tries) select (one, seed));
        var threads = Enumerable.Range(0, AtOnce).Select(_ => new Thread(() =>
        {
            while (waiting.TryDequeue(out var next)) Try(next.Item1, next.Item2, server);
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
    }

    static T[] Chosen<T>(string[] words) where T : struct, Enum =>
        Enum.GetValues<T>().Where(value => words.Contains($"{value}")).ToArray() is { Length: > 0 } some ? some : Enum.GetValues<T>();

    static bool Makes(Victim victim, Step step) => victim switch
    {
        Victim.Server or Victim.ServersStarter => step is Step.Lobby or Step.Playing,
        Victim.HostOnLan or Victim.HostOnline => step != Step.Joining,
        _ => step != Step.Hosting,
    };

    static void Try(Case one, int seed, ServerProcess server, int again = 3)
    {
        using (var attempt = new KillAttempt(one.Victim, one.Step, seed, server))
        {
            string? wrong;
            try { wrong = attempt.Run(); }
            catch (Exception problem) { wrong = problem.ToString(); }
            if (wrong is not null) Console.WriteLine($"{one.Victim}, {one.Step}, try {seed}: {wrong}");
            if (!attempt.IsMissed || again == 0)
            {
                one.Results.Add((attempt.NoticedAfter, attempt.Read, wrong));
                if (one.Results.Count == one.Tries) Print(one);
                return;
            }
        }
        Try(one, seed, server, again - 1);
    }

    static void Print(Case one)
    {
        var noticed = one.Results.Select(static r => r.NoticedAfter).Where(static s => s > 0).DefaultIfEmpty().ToList();
        var read = one.Results.Where(static r => r.Read != "").GroupBy(static r => r.Read).Select(static g => $"{g.Key} {g.Count()}");
        int well = one.Results.Count(static r => r.Wrong is null);
        Console.WriteLine($"{one.Step,-10} {one.Victim,-14} {well,3} of {one.Results.Count,3} well; "
            + $"the others knew after {noticed.Average():F1} s, at most {noticed.Max():F1} s; {string.Join(", ", read)}");
    }
}
