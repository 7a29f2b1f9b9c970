/*
 * Simulates 150 seconds of a match in which the local player is automated too, and records the
 * sound in a separate stereo track for each group of sounds. The constructor sets up the world,
 * Play steps and mixes it frame by frame and notes when important sounds begin, and Print compares
 * the tracks at those moments. Print must come after Play, since Level also reads samples that
 * follow an event. Event times count sample frames, while tracks hold two floats for each, hence
 * the factors of 2.
 */
using System.Numerics;
using Engine;
using Engine.Sound;
using Game;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;

namespace Listen;

/// <summary>Plays a match with bots and measures how many important sounds stand out from everything else audible at that moment.</summary>
sealed class MatchMix
{
    /// <summary>
    /// The window must be a power of two, as Spectrum.Transform halves it down to one sample.
    /// </summary>
    const int Seconds = 150, FrameRate = 60, SamplesPerFrame = SoundClip.SampleRate / FrameRate, Window = 4096;
    const float Audible = -4, Clear = 4, Near = 15;

    enum Group { OwnGun, OtherGuns, Hits, Hurt, OwnSteps, TeamSteps, OpponentSteps, Music, Announcements, Other }

    // About one critical band apart, in hertz.
    static readonly float[] edges =
        [60, 110, 200, 300, 400, 510, 630, 770, 920, 1080, 1270, 1480, 1720, 2000, 2320, 2700, 3150, 3700, 4400, 5300, 6400, 7700, 9500];

    /// <summary>
    /// Indexed by the numeric value of Group, so the enum must count from 0 without gaps.
    /// </summary>
    readonly float[][] groups = [.. Enum.GetValues<Group>().Select(static _ => new float[Seconds * SoundClip.SampleRate * 2])];
    readonly List<(Group Group, int At)> events = [];
    /// <summary>
    /// Numbers of the sounds met so far. A sound is judged only when it is first mixed, so a step
    /// that begins too far away isn't counted later.
    /// </summary>
    readonly HashSet<uint> heard = [];
    readonly World world;

    public MatchMix(string arena, int seed, string mode)
    {
        world = new World { Random = new Random(seed) };
        using var scope = world.Enter();
        GameRoot.Build(world);
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        PlayerSpawner.IsLocalPlayerAutomated = true;
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (MatchLimits.MaxBots, 600);
        world.LoadScene(arena);
    }

    public void Run()
    {
        Play();
        foreach (var group in (Group[])[Group.Hits, Group.Hurt, Group.OpponentSteps]) Print(group);
    }

    void Play()
    {
        for (int frame = 0; frame < Seconds * FrameRate; frame++)
        {
            world.Step(1f / FrameRate);
            using var scope = world.Enter();
            int at = frame * SamplesPerFrame;
            world.Sound.Mix((id, emitter, number) =>
            {
                var group = GroupOf(id, emitter);
                if (heard.Add(number) && IsImportant(group, emitter)) events.Add((group, at));
                return groups[(int)group].AsSpan(at * 2, SamplesPerFrame * 2);
            });
        }
    }

    void Print(Group group)
    {
        float[] levels = [.. events.Where(e => e.Group == group).Select(e => Level(group, e.At))];
        // A group without events prints nothing, which also keeps Share from dividing by zero.
        if (levels.Length > 0)
            Console.WriteLine($"{group,-12} {levels.Length,5}  {Share(levels, Audible),4:0} % audible  {Share(levels, Clear),4:0} % clear");
    }

    static float Share(float[] levels, float min) => levels.Count(l => l >= min) * 100f / levels.Length;

    /// <summary>
    /// GroupOf returns OpponentSteps only for sounds with an emitter, so its position can be read
    /// here.
    /// </summary>
    bool IsImportant(Group group, SceneObject? emitter) => group is Group.Hits or Group.Hurt
        || group == Group.OpponentSteps && Vector3.Distance(emitter!.Position, world.Sound.Listener!.Position) < Near;

    static Group GroupOf(string id, SceneObject? emitter)
    {
        bool own = emitter is not null && GameManager.Instance?.LocalPlayer is { } me && emitter.Root == me.Object.Root;
        return id switch
        {
            _ when id.StartsWith("fire/") => own ? Group.OwnGun : Group.OtherGuns,
            _ when id.StartsWith("hit") => Group.Hits,
            _ when id.StartsWith("step/") && emitter is not null => own ? Group.OwnSteps
                : emitter.Find<PlayerManager>() is { IsLocalTeammate: true } ? Group.TeamSteps : Group.OpponentSteps,
            _ when id.EndsWith("Music") => Group.Music,
            "hurt" => Group.Hurt,
            "countdown" or "go" or "streak" or "pickup" => Group.Announcements,
            _ => Group.Other,
        };
    }

    /// <summary>Decibels above all other groups, in the three best bands, the better ear and the better of two moments.</summary>
    float Level(Group group, int at)
    {
        float best = float.MinValue;
        // The two windows overlap. For an event at 10000 they cover samples 9400 to 13495 and
        // 11400 to 15495. Spectrum.Power treats samples outside the track as silence.
        foreach (int from in (int[])[at - 600, at + 1400])
            for (int ear = 0; ear < 2; ear++)
            {
                // This is the power of the whole group at that moment, including other sounds of
                // the group that overlap the event.
                double[] own = Bands(groups[(int)group], from, ear), others = new double[own.Length];
                for (int g = 0; g < groups.Length; g++)
                {
                    if (g == (int)group) continue;
                    double[] other = Bands(groups[g], from, ear);
                    for (int b = 0; b < other.Length; b++) others[b] += other[b];
                }
                // The small constant keeps the ratio finite in silent bands. A power of 0.004
                // against 0.001 gives 6 dB, which counts as clear.
                best = Math.Max(best, (float)Enumerable.Range(0, own.Length)
                    .Select(b => 10 * Math.Log10((own[b] + 1e-9) / (others[b] + 1e-9))).OrderDescending().Take(3).Average());
            }
        return best;
    }

    static double[] Bands(float[] stereo, int from, int ear)
    {
        double[] power = Spectrum.Power(stereo, from, Window, ear, 2);
        var bands = new double[edges.Length - 1];
        for (int k = 1; k < power.Length; k++)
        {
            // Finds the last edge that the frequency reaches: 450 Hz gives index 4, the band from
            // 400 to 510 Hz. Below 60 Hz the index is -1, and from 9500 Hz up it is the last edge,
            // which starts no band. Both are left out.
            int band = Array.FindLastIndex(edges, edge => k * (float)SoundClip.SampleRate / Window >= edge);
            if (band >= 0 && band < bands.Length) bands[band] += power[k];
        }
        return bands;
    }
}
