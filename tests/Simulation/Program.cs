/*
 * Runs the simulation from the command line. Options are first removed from the argument list,
 * then the shape of what remains selects a command. Many plays go to Report, while a single one is
 * replayed with its timeline on the console. The exit code is 0 without faults, 1 with faults, and
 * 2 if the arguments don't fit or a fault to shrink doesn't occur.
 */
using System.Globalization;
using Content;
using Simulation;

const string Usage = """
    Plays random matches with complete clients on a simulated network, and checks invariants.
      FIRST COUNT [--cores N]                  plays the seeds FIRST to FIRST+COUNT-1
      replay SEED [FAULT] [--acts N,N,...]     prints the timeline up to this fault, optionally with only some actions
      shrink SEED [FAULT] [--cores N]          finds the few actions that cause this fault
      case [NAME [N]] [--cores N]              plays all regression tests or one of them, or prints the timeline of one try
    """;

// The default for new threads matters too, because Report plays scenarios in parallel.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
var arguments = args.ToList();
// Options must be taken out before the switch, whose patterns depend on the number of arguments.
int? cores = Number(Option("--cores"));
var actions = Option("--acts")?.Split(',').Select(Number).ToList();
// Words such as "replay" also fit the first pattern's length, but aren't numbers, so they fall
// through to their own case. "10 3" plays the seeds 10, 11 and 12.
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

// Gives null for a missing, malformed or negative number, which makes the patterns above fail.
static int? Number(string? text) => int.TryParse(text, out int number) && number >= 0 ? number : null;
static Case? Find(string name) => Array.Find(Cases.All, known => known.Name == name);
static IEnumerable<Play> TriesOf(Case known) =>
    Enumerable.Range(0, known.Tries).Select(number => new Play($"{known.Name} {number}", known.Try(number)));

string? Option(string name)
{
    int at = arguments.IndexOf(name);
    // An option without a value stays in the list and is matched like any other argument.
    if (at < 0 || at + 1 >= arguments.Count) return null;
    string value = arguments[at + 1];
    arguments.RemoveRange(at, 2);
    return value;
}

// Entries that aren't numbers or exceed the last action are dropped silently. Indexes refer to the
// actions in order of time.
Scenario Only(Scenario scenario) =>
    actions is null ? scenario : scenario.With(actions.OfType<int>().Where(index => index < scenario.Actions.Length));

int Write(IEnumerable<Play> plays) => Report.Write([.. plays], cores ?? 1) ? 0 : 1;

static int Fail(string message)
{
    Console.Error.WriteLine(message);
    return 2;
}

static int Replay(Scenario scenario, string? fault = null)
{
    Console.WriteLine(scenario);
    var run = new SimulationRun(scenario, new(Console.Out));
    run.Play(fault);
    // Any fault gives 1, even if it isn't the requested one.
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
    // A null fault means that the seed played without one, so the shrinker isn't even created.
    if (fault is null || new Shrinker(scenario, fault, cores ?? Environment.ProcessorCount).Shrink() is not { } needed)
        return Fail("The fault doesn't occur.");
    // Prints the arguments that repeat the result, with the fault in quotes because its name can
    // contain spaces.
    Console.WriteLine($"replay {seed} \"{fault}\" --acts {string.Join(',', needed)}");
    return Replay(scenario.With(needed), fault);
}
