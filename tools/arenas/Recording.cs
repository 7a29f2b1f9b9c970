using System.Numerics;

namespace ArenaReport;

/// <summary>A respawn, with the seconds until the next contact and death, or infinity if there was none in that life.</summary>
sealed class Respawn(Vector3 at, float distance, bool inView, bool isPerson)
{
    public Vector3 At { get; } = at;

    /// <summary>Distance to the nearest living enemy.</summary>
    public float Distance { get; } = distance;

    /// <summary>True if a living enemy had a clear line of sight to the spawn point.</summary>
    public bool InView { get; } = inView;

    /// <summary>True for the simulated person. Bots die sooner, since they have less health.</summary>
    public bool IsPerson { get; } = isPerson;
    public double DeadAfter { get; set; } = double.PositiveInfinity;

    /// <summary>Seconds until the player saw an enemy or was seen by one.</summary>
    public double ContactAfter { get; set; } = double.PositiveInfinity;
}

/// <param name="Team">Team of the killer, 0 without teams.</param>
readonly record struct Kill(int Team, int WeaponId, float Distance);

/// <summary>Data from one or more matches in an arena.</summary>
sealed class Recording
{
    /// <summary>Score of team one minus that of team two, for each match.</summary>
    public List<int> Leads { get; } = [];

    /// <summary>Seconds from the end of the countdown to the first sight of an enemy, for each match.</summary>
    public List<double> FirstContacts { get; } = [];
    public List<Kill> Kills { get; } = [];

    /// <summary>Number of each opened crate in its arena, and the team of the player who opened it.</summary>
    public List<(int Crate, int Team)> OpenedCrates { get; } = [];
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Deaths { get; } = [];
    public List<Respawn> Respawns { get; } = [];

    public void Add(Recording other)
    {
        Leads.AddRange(other.Leads);
        FirstContacts.AddRange(other.FirstContacts);
        Kills.AddRange(other.Kills);
        OpenedCrates.AddRange(other.OpenedCrates);
        Positions.AddRange(other.Positions);
        Deaths.AddRange(other.Deaths);
        Respawns.AddRange(other.Respawns);
    }
}
