using Engine.Desktop.Rendering;
using Game.Modes;
using Game.Weapons;
using Network;
using static Network.CommandLine;
using static Zantorix.OptionValues;

namespace Zantorix;

public sealed partial class Options
{
    static readonly string[] modes = [.. GameMode.All.Select(static m => m.Id)];

    /// <summary>
    /// All options by group. To add one, add a line here and a property to <see cref="Options"/>. A test checks that docs/command-line.md
    /// lists it.
    /// </summary>
    static readonly (string Title, CommandLineOption<Options>[] Options)[] groups =
    [
        ("Game",
        [
            new("--scene", "NAME", "scene to start in: Mainmenu, TutorialScene or an arena such as RuinKorrid", (o, v) => o.Scene = v),
            new("--panel", "NAME", "page or window to open, by class name, such as SettingsPanel", (o, v) => o.Panel = v),
            new("--camera", "VIEW", $"starting view: {Names<CameraMode>()}", (o, v) => o.Camera = OneOf<CameraMode>(v)),
            new("--mode", "NAME", List(modes), (o, v) => o.Mode = OneOf(v, modes)),
            new("--bots", "N", "number of bots; 8 also hands the local player to a bot", (o, v) => o.Bots = Integer(v, 0, 8)),
            new("--gun", "ID", "equip this gun, owned or not; ids are in docs/balance.md", (o, v) => o.Gun = Integer(v, 0, 253)),
            new("--seed", "N", "random seed; the same seed gives the same match", (o, v) =>
                o.Seed = Integer(v, int.MinValue, int.MaxValue)),
            new("--round", "MINUTES", "round length", (o, v) => o.RoundMinutes = Number(v, .1, 1000)),
        ]),
        ("Multiplayer",
        [
            new("--lan", "host|join", "host a match on the local network, or join the first one found", (o, v) =>
                o.Lan = OneOf(v, "host", "join")),
            new("--online", "quick|NAME", "play online with anyone, or in the room with this name", (o, v) => o.Online = v),
            new("--server", "ADDRESS[:PORT]", "server address; with --lan, the address to host on or join", (o, v) => o.Server = v),
            new("--people", "N", "players a host waits for before starting; with --headless it starts as soon as possible", (o, v) =>
                o.People = Integer(v, 1, 8)),
            new("--line", "LOSS,DUP,RTT", "simulate a poor connection: packet loss %, duplicates %, round trip in ms",
                (o, v) => o.Connection = Connection(v)),
        ]),
        ("Display and sound",
        [
            new("--size", "WxH", "window size (default: the last size; 1280x720 with --picture or --input)", (o, v) => o.Size = Size(v)),
            new("--quality", "LEVEL", $"{Names<QualityLevel>()}; detected automatically by default", (o, v) =>
                o.Quality = OneOf<QualityLevel>(v)),
            new("--overlay", "", "show the developer overlay; F3 toggles it", (o, _) => o.Overlay = true),
            new("--mute", "", "no sound", (o, _) => o.Mute = true),
        ]),
        ("Player data",
        [
            new("--data", "DIR", "folder for player data; each running copy needs its own", (o, v) => o.Data = v),
        ]),
        ("Automation",
        [
            new("--input", "FILE", "replay an input script (docs/input-scripts.md)", (o, v) => o.Input = v),
            new("--picture", "SECONDS:FILE", "save a screenshot at this game time; can be repeated", (o, v) =>
                o.Pictures.Add(Picture(v))),
            new("--sound", "FILE", "record the sound to a WAV file instead of playing it", (o, v) => o.Sound = v),
            new("--live", "", "run screenshots and input in real time; required in multiplayer", (o, _) => o.Live = true),
            new("--report", "FILE", "write performance and match results to a JSON file", (o, v) => o.Report = v),
            new("--quit", "SECONDS", "quit after this many game seconds", (o, v) => o.Quit = Number(v, 0, 1e9)),
            new("--rounds", "N", "quit after this many rounds, or at --quit if that comes first", (o, v) =>
                o.Rounds = Integer(v, 1, 1000)),
            new("--headless", "", "run without a window, as fast as possible; in real time in multiplayer", (o, _) =>
                o.Headless = true),
            new("--help", "", "show this help", (o, _) => o.Help = true),
        ]),
    ];

    /// <summary>Whether the arguments contain an option for automation, even if others are wrong.</summary>
    public static bool AreAutomated(string[] arguments) => groups[^1].Options.Any(option => arguments.Contains(option.Name));
}
