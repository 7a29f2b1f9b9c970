// Measures all sounds, and writes them as WAV files when a folder is named:  dotnet run --project tools/listen -c Release [FOLDER] [WORD]
using System.Diagnostics;
using System.Globalization;
using Content;
using Engine;
using Engine.Sound;
using Listen;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Offer();
string folder = args.Length > 0 ? args[0] : "", word = args.Length > 1 ? args[1] : "";
if (folder != "") Directory.CreateDirectory(folder);

Console.WriteLine($"{"sound",-24} {"s",6} {"loud",6} {"peak",6} {"bright",7}   deep low mid high air  {"ms",5}");
foreach (string id in Resources.Names<SoundClip>().Where(id => id.Contains(word)))
{
    var clip = Resources.Load<SoundClip>(id)!;
    long start = Stopwatch.GetTimestamp();
    var samples = clip.Prepare();
    double cost = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    var m = new Measure(samples);
    string shares = string.Join(' ', m.Shares.Select(static share => $"{share * 100,4:0}"));
    string warning = m.Offset > .01f ? "  it is off centre" : "";
    Console.WriteLine($"{id,-24} {clip.Seconds,6:0.00} {m.Loud,6:0.0} {m.Peak,6:0.00} {m.Bright,7:0}  {shares}  {cost,5:0}{warning}");
    if (folder != "") SoundFile.Write(Path.Combine(folder, id.Replace('/', '-') + ".wav"), samples);
}
