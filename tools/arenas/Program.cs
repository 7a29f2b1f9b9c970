// Evaluates arenas in matches with bots: both sides, spawn points, crates, guns, and heat maps of positions and deaths.
//   dotnet run --project tools/arenas -c Release -- FOLDER [--matches N] [--cores N] [--mode NAME] [ARENA ...]
// Prints a table with a column for each arena and a line for each crate and spawn point, and writes a map of each into the folder.
using System.Globalization;
using ArenaReport;
using Content;
using Game.Core.Tables;
using Game.Modes;

// CurrentCulture covers this thread and the default covers the workers of Parallel.ForEach, so
// numbers are read and written with a decimal point on any computer.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
if (args.Length == 0)
{
    Console.Error.WriteLine("Usage: FOLDER [--matches N] [--cores N] [--mode NAME] [ARENA ...]");
    return 2;
}
int matches = Number("--matches", 4), cores = Number("--cores", 4);
string mode = Option("--mode") ?? "DeathMatch";
// With no arena among the arguments, all are evaluated. Otherwise the named ones remain, in the
// order of ArenaPlan.Names. Other arguments, such as the folder, don't affect the choice.
string[] names = [.. ArenaPlan.Names.Where(name => !args.Any(ArenaPlan.Names.Contains) || args.Contains(name))];
Directory.CreateDirectory(args[0]);

// ToArray matters: a lazy query would make new, empty recordings each time the rows below go
// through it.
var reports = names.Select(name => (Name: name, Recording: new Recording(), Survey: new LayoutSurvey(name))).ToArray();
// The third arena's fourth match gets seed 2 * 1000 + 3 + 1 = 2004. Seeds differ between arenas up
// to 1000 matches each. The arena's number is its place among the chosen ones, so choosing others
// changes its seeds.
var plays = reports.SelectMany((report, arena) => Enumerable.Range(0, matches).Select(match => (report, Seed: arena * 1000 + match + 1)));
Parallel.ForEach(plays, new ParallelOptions { MaxDegreeOfParallelism = cores }, play =>
{
    // Each match fills its own recording and takes the lock only to merge it, so matches of the
    // same arena can run side by side.
    var recording = new Recording();
    new MatchProbe(play.report.Name, mode, play.Seed, recording).Run();
    lock (play.report.Recording) play.report.Recording.Add(recording);
});

Print("", r => ArenaPlan.TitleOf(r.Name));
if (GameMode.Of(mode)!.HasTeams)
{
    // Draws are left out of the total: leads of 3, 0, -2 and 5 give 2 of 3, or 66.7 %.
    Print("won by team one", r => Share(r.Recording.Leads.FindAll(static lead => lead != 0), static lead => lead > 0));
    Print("kills by team one", r => Share(r.Recording.Kills, static kill => kill.Team == 1));
}
Print("first fight, median", r => $"{Median(r.Recording.FirstContacts):0.0} s");
// Kills are summed over all matches, hence the division by their number: 240 kills in 4 matches of
// 300 seconds are 12.0 a minute.
Print("kills a minute", r => $"{r.Recording.Kills.Count * 60 / MatchProbe.Seconds / matches:0.0}");
Print("kill distance, median", r => $"{Median(r.Recording.Kills.Select(static kill => (double)kill.Distance)):0}");
Print("most kills", r => string.Join(", ", r.Recording.Kills.CountBy(static kill => kill.WeaponId)
    .OrderByDescending(static gun => gun.Value).Take(2).Select(static gun => WeaponTable.Instance.Get(gun.Key).Name)));
Print("ground never visited", r => $"{100 * r.Survey.UnvisitedShare(r.Recording.Positions):0.0} %");
Print("respawns", r => $"{r.Recording.Respawns.Count}");
Print("in an enemy's view", r => Share(r.Recording.Respawns, static s => s.InView));
Print("people dead within 6 s", r => Share(r.Recording.Respawns.FindAll(static s => s.IsPerson), static s => s.DeadAfter <= 6));
Print("first contact, median", r => $"{Median(r.Recording.Respawns.Select(static s => s.ContactAfter)):0.0} s");
foreach (var report in reports)
{
    string title = ArenaPlan.TitleOf(report.Name);
    // Recorded crates are matched by their place in this list, so Crates() must list them in the
    // order of the ids that MatchProbe records.
    foreach (var (number, crate) in report.Survey.Crates().Index())
    {
        var opened = report.Recording.OpenedCrates.FindAll(open => open.Crate == number);
        Console.WriteLine($"{title,-14} crate {crate.Kind,2} at ({crate.At.X:0.#}, {crate.At.Z:0.#}): "
            + $"paths {crate.TeamOne:0} and {crate.TeamTwo:0}, nearest spawn point {crate.Nearest:0}, "
            + $"opened {opened.Count} times, {opened.Count(static open => open.Team == 1)} by team one");
    }
    // Rounding brings together respawns that differ slightly in position: x = 11.8 and x = 12.3
    // both count as 12.
    foreach (var lives in report.Recording.Respawns.GroupBy(static life => (MathF.Round(life.At.X), MathF.Round(life.At.Z))))
        Console.WriteLine($"{title,-14} spawn point {lives.Key}: {lives.Count()} respawns, "
            + $"nearest enemy at {Median(lives.Select(static life => (double)life.Distance)):0}, "
            + $"dead within 6 s {Share([.. lives], static life => life.DeadAfter <= 6)}");
    new ArenaMap(report.Survey).Save(report.Recording, Path.Combine(args[0], report.Name + ".png"));
}
return 0;

// IndexOf gives -1 for an option that isn't there, which fails the pattern and returns null.
string? Option(string name) => Array.IndexOf(args, name) is >= 0 and var at ? args[at + 1] : null;

int Number(string option, int otherwise) => Option(option) is { } number ? int.Parse(number) : otherwise;

// Cells follow the order of reports in every row, so they line up with the titles in the first
// one.
void Print(string row, Func<(string Name, Recording Recording, LayoutSurvey Survey), string> value) =>
    Console.WriteLine($"| {row,-22} | {string.Join(" | ", reports.Select(r => $"{value(r),12}"))} |");

// Math.Max avoids dividing by zero: an empty list gives 0.0 %.
static string Share<T>(List<T> all, Func<T, bool> counts) => $"{100.0 * all.Count(counts) / Math.Max(1, all.Count):0.0} %";

// Takes the upper of the two middle values if their number is even: 1, 2, 3, 4 gives 3. No values
// give 0, which the table can't tell from a real median of 0.
static double Median(IEnumerable<double> values) => values.Order().ToArray() is { Length: > 0 } all ? all[all.Length / 2] : 0;
