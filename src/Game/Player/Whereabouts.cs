using System.Numerics;

namespace Game.Player;

/// <summary>
/// Where a player has been lately, as this device knows it, and whether he can be where his own device says he is. What is told of him
/// may come seconds after his movement, or before it.
/// </summary>
public sealed class Whereabouts
{
    /// <summary>Units a second: the quickest, up stairs. How fast he falls is not asked.</summary>
    const float Fastest = 13;

    /// <summary>Seconds of his way that he may be ahead: a step lifts him at once.</summary>
    const float Ahead = .25f;

    const float LooksASecond = 4;

    readonly Vector3[] lately = new Vector3[(int)(FairPlay.Patience * LooksASecond)];
    Vector3 place;
    double heard, told, liesSince;
    float granted = FairPlay.Patience, had;
    int life = -1;
    bool isSeen, mayAppear;

    // ---- his way ----

    /// <summary>He has died, or the match puts him somewhere: his next life begins wherever it begins.</summary>
    public void MayAppear() => mayAppear = true;

    /// <summary>
    /// Whether he can have come there since he was last believed. He is believed again as soon as he could have walked to where he says,
    /// so nobody is lost for long, whatever has happened to his line.
    /// </summary>
    /// <param name="said">The moment by his own clock, which can't run ahead of this device's for long.</param>
    internal bool CanBe(Vector3 claimed, bool isAlive, int inLife, double said, double now)
    {
        // The word of his death may come later than his return: who has lain there for so long has died.
        if (isAlive) liesSince = now; else if (now - liesSince > FairPlay.ShortestDeath) mayAppear = true;
        bool isFirst = life < 0;
        if (isFirst) (heard, told) = (now, said);
        granted = Math.Min(FairPlay.Patience, granted + (float)(now - heard));
        float passed = Math.Min(granted, (float)(said - told));
        (granted, heard, told, had) = (granted - passed, now, said, had + passed);
        var way = claimed - place;
        float needs = (way with { Y = Math.Max(0, way.Y) }).Length() / Fastest;
        bool appears = mayAppear && inLife != life;
        if (!isFirst && !appears && needs > had) return false;
        mayAppear &= isFirst || !appears;
        (place, life, had) = (claimed, inLife, isFirst || appears ? Ahead : Math.Min(Ahead, had - needs));
        return true;
    }

    /// <summary>His life is another than the latest in which he was believed.</summary>
    internal bool IsIn(int otherLife) => otherLife == life;

    // ---- where he was ----

    /// <summary>Each frame.</summary>
    internal void See(Vector3 there, double now)
    {
        if (!isSeen) Array.Fill(lately, there);
        isSeen = true;
        lately[(int)(now * LooksASecond) % lately.Length] = there;
    }

    /// <summary>He was so near to it at some moment, or nobody knows yet.</summary>
    public bool WasWithin(float reach, Vector3 of)
    {
        foreach (var was in lately) if (Vector3.Distance(was, of) <= reach) return true;
        return !isSeen;
    }

    /// <summary>The two were so near to each other.</summary>
    public bool WasWithin(float reach, Whereabouts of)
    {
        for (int i = 0; i < lately.Length; i++) if (Vector3.Distance(lately[i], of.lately[i]) <= reach) return true;
        return !isSeen || !of.isSeen;
    }
}
