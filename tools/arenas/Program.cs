// Evaluates arenas in matches with bots: respawns in view of enemies, path lengths to crates, and heat maps of positions and deaths.
//   dotnet run --project tools/arenas -c Release -- FOLDER [--matches N] [--cores N] [--mode NAME] [ARENA ...]
// Prints a table with a column for each arena, and writes a map of each into the folder.
using System.Globalization;
using ArenaReport;
using Content;
using Game.Modes;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
if (args.Length == 0)
{
    Console.Error.WriteLine("Usage: FOLDER [--matches N] [--cores N] [--mode NAME] [ARENA ...]");
    return 2;
}
int matches = Number("--matches", 4), cores = Number("--cores", 4);
string mode = Option("--mode") ?? "DeathMatch";
string[] names = [.. ArenaPlan.Names.Where(name => !args.Any(ArenaPlan.Names.Contains) || args.Contains(name))];
Directory.CreateDirectory(args[0]);

var reports = names.Select(name => (Name: name, Recording: new Recording(), Survey: new LayoutSurvey(name))).ToArray();
var plays = reports.SelectMany((report, arena) => Enumerable.Range(0, matches).Select(match => (report, Seed: arena * 1000 + match + 1)));
Parallel.ForEach(plays, new ParallelOptions { MaxDegreeOfParallelism = cores }, play =>
{
    var recording = new Recording();
    new MatchProbe(play.report.Name, mode, play.Seed, recording).Run();
    lock (play.report.Recording) play.report.Recording.Add(recording);
});

Print("", r => ArenaPlan.TitleOf(r.Name));
Print("respawns", r => $"{r.Recording.Respawns.Count}");
Print("in an enemy's view", r => Share(r.Recording.Respawns, static s => s.InView));
Print("people dead within 6 s", r => Share(r.Recording.Respawns.FindAll(static s => s.IsPerson), static s => s.DeadAfter <= 6));
Print("first contact, median", r => $"{Median(r.Recording.Respawns.Select(static s => s.ContactAfter)):0.0} s");
foreach (var report in reports)
{
    foreach (var crate in report.Survey.Crates())
        Console.WriteLine($"{ArenaPlan.TitleOf(report.Name),-14} crate {crate.Kind,2} at ({crate.At.X:0.#}, {crate.At.Z:0.#}): "
            + $"paths {crate.TeamOne:0} and {crate.TeamTwo:0}, nearest spawn point {crate.Nearest:0}");
    new ArenaMap(report.Survey).Save(report.Recording, Path.Combine(args[0], report.Name + ".png"));
}
return 0;

string? Option(string name) => Array.IndexOf(args, name) is >= 0 and var at ? args[at + 1] : null;

int Number(string option, int otherwise) => Option(option) is { } number ? int.Parse(number) : otherwise;

void Print(string row, Func<(string Name, Recording Recording, LayoutSurvey Survey), string> value) =>
    Console.WriteLine($"| {row,-22} | {string.Join(" | ", reports.Select(r => $"{value(r),12}"))} |");

static string Share(List<Respawn> respawns, Func<Respawn, bool> counts) =>
    $"{100.0 * respawns.Count(counts) / Math.Max(1, respawns.Count):0.0} %";

static double Median(IEnumerable<double> values) => values.Order().ToArray() is { Length: > 0 } all ? all[all.Length / 2] : 0;
