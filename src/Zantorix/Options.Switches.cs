using Engine.Desktop.Rendering;
using Game.Match;
using static Zantorix.OptionValues;

namespace Zantorix;

public sealed partial class Options
{
    static readonly string[] modes = [.. ModeRules.All.Select(static m => m.Mode.ToString())];

    sealed record Switch(string Name, string Value, string Text, Action<Options, string> Set);

    /// <summary>
    /// A new switch is a line here and a value in <see cref="Options"/>; a test then asks for it in docs/command-line.md.
    /// </summary>
    static readonly (string Title, Switch[] Switches)[] groups =
    [
        ("What to play",
        [
            new("--scene", "NAME", "start here: Mainmenu, TutorialScene, or an arena such as RuinKorrid", (o, v) => o.Scene = v),
            new("--panel", "NAME", "open this page or window at once, by its class name: SettingsPanel", (o, v) => o.Panel = v),
            new("--camera", "VIEW", $"begin in this view: {Names<CameraMode>()}", (o, v) => o.Camera = One<CameraMode>(v)),
            new("--mode", "NAME", List(modes), (o, v) => o.Mode = One(v, modes)),
            new("--bots", "N", "how many bots play; with 8 a bot's brain drives the local player too", (o, v) => o.Bots = Whole(v, 0, 8)),
            new("--gun", "ID", "take this gun along, whoever owns it; docs/balance.md has the ids", (o, v) => o.Gun = Whole(v, 0, 253)),
            new("--seed", "N", "the same number gives the same match", (o, v) => o.Seed = Whole(v, int.MinValue, int.MaxValue)),
            new("--round", "MINUTES", "length of a round", (o, v) => o.RoundMinutes = Number(v, .1, 1000)),
        ]),
        ("With others",
        [
            new("--lan", "host|join", "host a game on the local network, or join the first that is found", (o, v) =>
                o.Lan = One(v, "host", "join")),
            new("--online", "quick|NAME", "play online: with whoever is there, or in the room of that name", (o, v) => o.Online = v),
            new("--server", "ADDRESS[:PORT]", "the server to play on; with --lan, where to host or what to join", (o, v) => o.Server = v),
            new("--people", "N", "a host's match starts when so many are there; --headless: as soon as it may", (o, v) =>
                o.People = Whole(v, 1, 8)),
            new("--line", "LOSS,DOUBLED,DELAY", "a bad line to try things with: percent, percent, milliseconds there and back",
                (o, v) => o.Line = Line(v)),
        ]),
        ("Screen and sound",
        [
            new("--size", "WxH", "size of the window, 1280x720 when not given", (o, v) => o.Size = Size(v)),
            new("--quality", "LEVEL", $"{Names<QualityLevel>()}; chosen by measuring when not given", (o, v) =>
                o.Quality = One<QualityLevel>(v)),
            new("--overlay", "", "show the developer's overlay from the start; F3 switches it", (o, _) => o.Overlay = true),
            new("--mute", "", "no sound", (o, _) => o.Mute = true),
        ]),
        ("The player",
        [
            new("--data", "DIR", "where the player's data lives; two copies of the game need two", (o, v) => o.Data = v),
        ]),
        ("A run that nobody watches",
        [
            new("--input", "FILE", "play timed key, mouse, pad and touch events (docs/input-scripts.md)", (o, v) => o.Input = v),
            new("--picture", "SECONDS:FILE", "save a picture at that game second; any number of them", (o, v) =>
                o.Pictures.Add(Picture(v))),
            new("--sound", "FILE", "write what one would hear into a WAV file instead of playing it", (o, v) => o.Sound = v),
            new("--live", "", "pictures and input go by the real clock, as it takes to meet others", (o, _) => o.Live = true),
            new("--report", "FILE", "write what the run cost and what was played, as JSON", (o, v) => o.Report = v),
            new("--quit", "SECONDS", "end after so many game seconds", (o, v) => o.Quit = Number(v, 0, 1e9)),
            new("--rounds", "N", "end soon after so many rounds and their pauses, if that is earlier", (o, v) =>
                o.Rounds = Whole(v, 1, 1000)),
            new("--headless", "", "no window, as fast as it can, the same game time; with others by the clock", (o, _) =>
                o.Headless = true),
            new("--help", "", "this list", (o, _) => o.Help = true),
        ]),
    ];

    static readonly Switch[] All = [.. groups.SelectMany(static group => group.Switches)];
}
