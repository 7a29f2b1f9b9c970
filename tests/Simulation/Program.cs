using System.Globalization;
using Content;
using Simulation;

const string Usage = """
    Plays random matches with complete clients on a simulated network, and checks what a match guarantees.
      FIRST COUNT [--cores N]                  plays the seeds FIRST to FIRST+COUNT-1
      replay SEED [FAULT] [--acts N,N,...]     tells what happens, up to that fault; with only these acts
      shrink SEED [FAULT] [--cores N]          leaves out acts while the fault still occurs, and tells the rest
      case [NAME [N]] [--cores N]              plays all cases, all tries of one, or tells what happens in one try
    """;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
var arguments = args.ToList();
int? cores = Number(Option("--cores"));
var acts = Option("--acts")?.Split(',').Select(Number).ToList();
return arguments switch
{
    [var first, var count] when (Number(first), Number(count)) is ({ } from, > 0 and { } many) =>
        Write(Enumerable.Range(from, many).Select(static seed => new Play($"{seed}", RandomScenario.Of(seed)))),
    ["replay", var text] when Number(text) is { } seed => Replay(Only(RandomScenario.Of(seed))),
    ["replay", var text, var fault] when Number(text) is { } seed => Replay(Only(RandomScenario.Of(seed)), fault),
    ["shrink", var text] when Number(text) is { } seed => Shrink(seed, FirstFault(seed)),
    ["shrink", var text, var fault] when Number(text) is { } seed => Shrink(seed, fault),
    ["case"] => Write(Cases.All.SelectMany(TriesOf)),
    ["case", var name] when Find(name) is { } found => Write(TriesOf(found)),
    ["case", var name, var text] when Find(name) is { } found && Number(text) is { } number && number < found.Tries =>
        Replay(found.Try(number)),
    _ => Fail(Usage),
};

static int? Number(string? text) => int.TryParse(text, out int number) && number >= 0 ? number : null;
static Case? Find(string name) => Array.Find(Cases.All, known => known.Name == name);
static IEnumerable<Play> TriesOf(Case known) =>
    Enumerable.Range(0, known.Tries).Select(number => new Play($"{known.Name} {number}", known.Try(number)));

string? Option(string name)
{
    int at = arguments.IndexOf(name);
    if (at < 0 || at + 1 >= arguments.Count) return null;
    string value = arguments[at + 1];
    arguments.RemoveRange(at, 2);
    return value;
}

Scenario Only(Scenario scenario) =>
    acts is null ? scenario : scenario.With(acts.OfType<int>().Where(index => index < scenario.Acts.Length));

int Write(IEnumerable<Play> plays) => Report.Write([.. plays], cores ?? 1) ? 0 : 1;

static int Fail(string words)
{
    Console.Error.WriteLine(words);
    return 2;
}

static int Replay(Scenario scenario, string? fault = null)
{
    Console.WriteLine(scenario);
    var run = new SimulationRun(scenario, new(Console.Out));
    run.Play(fault);
    return run.Faults.Count == 0 ? 0 : 1;
}

static string? FirstFault(int seed)
{
    var run = new SimulationRun(RandomScenario.Of(seed));
    run.Play();
    return run.Faults is [var first, ..] ? first.Name : null;
}

int Shrink(int seed, string? fault)
{
    var scenario = RandomScenario.Of(seed);
    if (fault is null || new Shrinker(scenario, fault, cores ?? Environment.ProcessorCount).Shrink() is not { } needed)
        return Fail("The fault doesn't occur.");
    Console.WriteLine($"replay {seed} \"{fault}\" --acts {string.Join(',', needed)}");
    return Replay(scenario.With(needed), fault);
}
