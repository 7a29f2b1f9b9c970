// dotnet run --project tools/listen -c Release -- …
//   [FOLDER] [WORD]         measures all sounds, or those whose name contains WORD, and writes them to FOLDER as WAV files
//   match [ARENA] [SEED] [MODE]   measures how audible important sounds are in a match with bots
using System.Diagnostics;
using System.Globalization;
using Content;
using Engine;
using Engine.Sound;
using Listen;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
if (args is ["match", ..])
{
    await GameContent.PrepareSounds();
    int seed = int.Parse(args.ElementAtOrDefault(2) ?? "5");
    new MatchMix(args.ElementAtOrDefault(1) ?? "RuinKorrid", seed, args.ElementAtOrDefault(3) ?? "DeathMatch").Run();
    return;
}
string folder = args.Length > 0 ? args[0] : "", word = args.Length > 1 ? args[1] : "";
if (folder != "") Directory.CreateDirectory(folder);

Console.WriteLine("sound                         s   loud   peak  bright   deep low mid high air  tone  decay by band          ms");
foreach (string id in Resources.Names<SoundClip>().Where(id => id.Contains(word)))
{
    var clip = Resources.Load<SoundClip>(id)!;
    long start = Stopwatch.GetTimestamp();
    var samples = clip.Prepare();
    double cost = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    var m = new Measure(samples);
    string shares = string.Join(' ', m.Shares.Select(static share => $"{share * 100,4:0}"));
    string decay = string.Join(' ', m.Decay.Select(static seconds => $"{seconds:0.00}"));
    string warning = m.Offset > .01f ? "  DC offset" : "";
    Console.WriteLine($"{id,-24} {clip.Seconds,6:0.00} {m.Loud,6:0.0} {m.Peak,6:0.00} {m.Bright,7:0}  {shares}  {m.Tone,4:0}  {decay}  "
        + $"{cost,5:0}{warning}");
    if (folder != "") WavFile.Write(Path.Combine(folder, id.Replace('/', '-') + ".wav"), samples);
}
