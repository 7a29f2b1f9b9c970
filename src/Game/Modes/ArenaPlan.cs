using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Game.Modes;

/// <summary>Description of an arena: size, spawn points, gate and scenery. <c>Content</c> registers one for each arena.</summary>
public sealed class ArenaPlan
{
    /// <summary>Names of all arenas, in the order of the menu.</summary>
    public static string[] Names => Resources.Names<ArenaPlan>();

    /// <summary>Title of an arena: "Ruin" for "RuinKorrid".</summary>
    public static string TitleOf(string name) => name.Replace("Korrid", "");

    public required string Name { get; init; }

    /// <summary>Half the size in x and z. Players can't leave this area.</summary>
    public required Vector2 HalfSize { get; init; }
    public required Atmosphere Atmosphere { get; init; }

    /// <summary>Sound of footsteps on the ground.</summary>
    public string StepSound { get; init; } = "step/stone";

    /// <summary>Sound that can be heard all the time.</summary>
    public string AmbientSound { get; init; } = "air/wind";

    /// <summary>
    /// Spawn points on the ground: for modes without teams, and for each team. Rounds begin at the first eight: for two players at one of
    /// the four pairs, for four players at the first or the last four.
    /// </summary>
    public required Vector3[] FreeSpawns { get; init; }
    public required Vector3[] TeamOneSpawns { get; init; }
    public required Vector3[] TeamTwoSpawns { get; init; }

    /// <summary>Centre of the gate on the ground. Forward points out of the arena.</summary>
    public required Pose Gate { get; init; }

    /// <summary>Width of the gate, and the mesh of one of its two leaves, which covers half the width from x = 0.</summary>
    public required float GateWidth { get; init; }
    public required Mesh GateLeaf { get; init; }

    /// <summary>Builds the static scenery with its colliders.</summary>
    public required Func<SceneObject> Scenery { get; init; }
}
