using System.Numerics;

namespace ArenaReport;

/// <summary>What happened to a player after a respawn. Seconds are infinite for what didn't happen in that life.</summary>
sealed class Respawn(Vector3 at, bool inView)
{
    public Vector3 At { get; } = at;

    /// <summary>A living enemy had a clear line to the point.</summary>
    public bool InView { get; } = inView;
    public double DeadAfter { get; set; } = double.PositiveInfinity;

    /// <summary>Until the player saw an enemy or was seen by one.</summary>
    public double ContactAfter { get; set; } = double.PositiveInfinity;
}

/// <summary>Data from one or more matches in an arena.</summary>
sealed class Recording
{
    public List<Vector3> Places { get; } = [];
    public List<Vector3> Deaths { get; } = [];
    public List<Respawn> Respawns { get; } = [];

    public void Add(Recording other)
    {
        Places.AddRange(other.Places);
        Deaths.AddRange(other.Deaths);
        Respawns.AddRange(other.Respawns);
    }
}
