/*
 * Picks benchmarks by name from a table and runs them one after another, in the order of the table
 * and not of the arguments. Arguments that match no name are ignored here as long as another one
 * matches.
 */
using Benchmarks;
using Content;

// dotnet run --project bench -c Release -- [name]     runs one benchmark, or all but those that take minutes.
(string Name, Action Run)[] all =
[
    ("physics", PhysicsBench.Run), ("match", MatchBench.Run), ("interface", InterfaceBench.Run), ("menu", MenuBench.Run),
    ("window", WindowBench.Run), ("network", NetworkBench.Run), ("flood", FloodBench.Run), ("rooms", RoomsBench.Run),
    ("quick", QuickPlayBench.Run), ("visitors", VisitorsBench.Run), ("soak", SoakBench.Run),
    ("kills", KillsBench.Run), ("programs", ProgramsBench.Run), ("average", AverageBench.Run), ("guns", GunsBench.Run),
    ("missions", MissionsBench.Run), ("frames", FramesBench.Run), ("cover", CoverBench.Run), ("duels", DuelsBench.Run),
    ("earnings", EarningsBench.Run), ("progress", ProgressBench.Run), ("start", StartBench.Run), ("fairness", FairnessBench.Run),
];

GameContent.Register();
// A new benchmark runs by default unless its name is added to this list too. At present physics,
// match, interface, menu, window and rooms remain.
var chosen = all.Where(b => args.Length > 0 ? args.Contains(b.Name)
    : b.Name is not ("soak" or "quick" or "visitors" or "network" or "flood" or "kills" or "programs" or "average" or "guns"
        or "missions" or "frames" or "cover" or "duels" or "earnings" or "progress" or "start"
        or "fairness")).ToArray();
// Only reached with arguments of which none is a name. The loop below then has nothing to run.
if (chosen.Length == 0) Console.WriteLine($"Unknown. There are: {string.Join(", ", all.Select(b => b.Name))}");
foreach (var (name, run) in chosen)
{
    Console.WriteLine($"-- {name}");
    run();
}
