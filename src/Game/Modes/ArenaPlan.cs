using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Game.Modes;

/// <summary>What an arena is made of, as far as the rules care. Content offers one under each arena's name.</summary>
public sealed class ArenaPlan
{
    /// <summary>Of all arenas, in the order in which the menu shows them.</summary>
    public static string[] Names => [.. Resources.Names<ArenaPlan>()];

    /// <summary>RuinKorrid is the arena of the ruins.</summary>
    public static string TitleOf(string name) => name.Replace("Korrid", "");

    public required string Name { get; init; }

    /// <summary>Half its size in x and z: nobody gets beyond.</summary>
    public required Vector2 HalfSize { get; init; }
    public required Atmosphere Atmosphere { get; init; }

    /// <summary>A step on the bare ground.</summary>
    public string StepSound { get; init; } = "step/stone";

    /// <summary>Where everybody may begin; then the points of each team. They stand on the ground.</summary>
    public required Vector3[] FreeSpawns { get; init; }
    public required Vector3[] TeamOneSpawns { get; init; }
    public required Vector3[] TeamTwoSpawns { get; init; }

    /// <summary>The middle of the gate's threshold; forward leads out of the arena.</summary>
    public required Pose Gate { get; init; }

    /// <summary>How wide the gate is, and one of its two leaves: from its hinge side at 0 over half the width.</summary>
    public required float GateWidth { get; init; }
    public required Mesh GateLeaf { get; init; }

    /// <summary>Builds everything that stands there and never moves, with its colliders.</summary>
    public required Func<SceneObject> Scenery { get; init; }
}
