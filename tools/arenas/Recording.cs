using System.Numerics;

namespace ArenaReport;

/// <summary>A respawn, with the seconds until the next contact and death, or infinity if there was none in that life.</summary>
sealed class Respawn(Vector3 at, bool inView, bool isPerson)
{
    public Vector3 At { get; } = at;

    /// <summary>True if a living enemy had a clear line of sight to the spawn point.</summary>
    public bool InView { get; } = inView;

    /// <summary>True for the simulated person. Bots die sooner, since they have less health.</summary>
    public bool IsPerson { get; } = isPerson;
    public double DeadAfter { get; set; } = double.PositiveInfinity;

    /// <summary>Seconds until the player saw an enemy or was seen by one.</summary>
    public double ContactAfter { get; set; } = double.PositiveInfinity;
}

/// <summary>Data from one or more matches in an arena.</summary>
sealed class Recording
{
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Deaths { get; } = [];
    public List<Respawn> Respawns { get; } = [];

    public void Add(Recording other)
    {
        Positions.AddRange(other.Positions);
        Deaths.AddRange(other.Deaths);
        Respawns.AddRange(other.Respawns);
    }
}
