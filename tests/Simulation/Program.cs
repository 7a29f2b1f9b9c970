using System.Globalization;
using Content;
using Simulation;

const string Usage = """
    Plays random matches with whole clients on a simulated network, and checks what a match guarantees.
      FIRST COUNT [--cores N]                  plays these seeds
      replay SEED [FAULT] [--acts N,N,...]     tells what happens, up to that fault; with only these acts
    """;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Offer();
var arguments = args.ToList();
string? cores = Option("--cores"), only = Option("--acts");
switch (arguments)
{
    case [var first, var count] when int.TryParse(first, out int from) && int.TryParse(count, out int many) && many > 0:
        var plays = Enumerable.Range(from, many).Select(static seed => ($"{seed}", RandomScenario.Of(seed))).ToList();
        return Report.Write(plays, cores is null ? 1 : int.Parse(cores), Console.Out) ? 0 : 1;
    case ["replay", var text, .. var rest] when int.TryParse(text, out int seed) && rest.Count < 2:
        var scenario = RandomScenario.Of(seed);
        if (only is not null) scenario = scenario with { Acts = [.. only.Split(',').Select(n => scenario.Acts[int.Parse(n)])] };
        Console.WriteLine(scenario);
        var run = new SimulationRun(scenario, new(Console.Out));
        run.Play(rest.Count > 0 ? rest[0] : null);
        return run.Faults.Count == 0 ? 0 : 1;
    default:
        Console.Error.WriteLine(Usage);
        return 2;
}

string? Option(string name)
{
    int at = arguments.IndexOf(name);
    if (at < 0 || at + 1 >= arguments.Count) return null;
    string value = arguments[at + 1];
    arguments.RemoveRange(at, 2);
    return value;
}
