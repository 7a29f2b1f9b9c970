using Engine;
using Game.Core.Participants;

namespace Game.Match;

/// <summary>What a kill can be besides a kill. The order is that of the counters on the wire.</summary>
public enum Accomplishment
{
    GrenadeKill, SoundWaveKill, LongShot, Revenge, Survivor, MeleeKill,
    DoubleKill, TripleKill, MultiKill, UltraKill, KillingSpree, BloodThirsty, Rampage, Dominating, Unstoppable, GodLike,
    HeadShot, FirstBlood,
}

/// <summary>How it came about.</summary>
public readonly record struct KillCircumstances(int InARow, bool FirstBlood, bool HeadShot, bool Revenge, bool Survivor, bool Grenade,
    bool SoundWave, bool Melee, bool LongShot);

/// <summary>Counts a player's notable kills of a match, the same on every device, and tells whoever shows them.</summary>
public sealed class AccomplishmentSync : Component
{
    static readonly string[] titles =
    [
        "Grenade Kill", "SoundWave Kill", "LongShot", "Revenge", "Survivor", "Melee Kill",
        "Double Kill", "Triple Kill", "Multi Kill", "Ultra Kill", "Killing Spree", "Blood Thirsty", "Rampage", "Dominating",
        "Unstoppable", "GodLike",
        "Head Shot", "First Blood",
    ];

    /// <summary>The rarest first: a result has room for a few.</summary>
    static readonly Accomplishment[] told =
    [
        Accomplishment.GodLike, Accomplishment.Unstoppable, Accomplishment.Dominating, Accomplishment.Rampage,
        Accomplishment.BloodThirsty, Accomplishment.KillingSpree, Accomplishment.UltraKill, Accomplishment.MultiKill,
        Accomplishment.TripleKill, Accomplishment.DoubleKill, Accomplishment.Survivor, Accomplishment.Revenge,
        Accomplishment.LongShot, Accomplishment.MeleeKill, Accomplishment.SoundWaveKill, Accomplishment.GrenadeKill,
        Accomplishment.HeadShot,
    ];

    readonly int[] counts = new int[titles.Length];
    Message<int, int> send = null!;

    /// <summary>One was earned just now, in the order in which they are shown.</summary>
    public event Action<Accomplishment>? Earned;

    /// <summary>As it is shown; the picture is "UI/" and this.</summary>
    public static string TitleOf(Accomplishment one) => titles[(int)one];

    public int this[Accomplishment one] => counts[(int)one];

    protected override void OnCreated() =>
        send = new Mediator(this).Message<int, int>("SendGameEventCount", ReceiveCount, Offline.Drop);

    void ReceiveCount(int one, int count)
    {
        if ((uint)one < (uint)counts.Length) counts[one] = count;
    }

    /// <summary>For bots too: the scores compare everybody.</summary>
    public void Count(in KillCircumstances kill)
    {
        if (kill.FirstBlood) Add(Accomplishment.FirstBlood);
        if (kill.HeadShot) Add(Accomplishment.HeadShot);
        if (kill.InARow is >= 2 and <= 11) Add(Accomplishment.DoubleKill + kill.InARow - 2);
        if (kill.Survivor) Add(Accomplishment.Survivor);
        if (kill.Revenge) Add(Accomplishment.Revenge);
        if (kill.Grenade) Add(Accomplishment.GrenadeKill);
        else if (kill.SoundWave) Add(Accomplishment.SoundWaveKill);
        else if (kill.Melee) Add(Accomplishment.MeleeKill);
        if (kill.LongShot) Add(Accomplishment.LongShot);
    }

    void Add(Accomplishment one)
    {
        send.Send((int)one, ++counts[(int)one]);
        Earned?.Invoke(one);
    }

    public void ResetEventData() => Array.Clear(counts);

    /// <summary>The titles of all that was earned at least once, the rarest first.</summary>
    public List<string> GetEarnedAchievements() => [.. told.Where(one => this[one] > 0).Select(TitleOf)];
}
