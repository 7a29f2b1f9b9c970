using System.Globalization;
using System.Numerics;
using Network;

namespace Simulation;

/// <summary>A fighter as one device shows it.</summary>
sealed class FighterView
{
    public required DeviceView On { get; init; }

    /// <summary>The same object as long as the device shows the same fighter: ids are used again.</summary>
    public required object Key { get; init; }
    public int Id { get; init; }
    public string Name { get; init; } = "";
    public int Team { get; init; }
    public string Outfit { get; init; } = "";
    public bool IsBot { get; init; }

    /// <summary>This device controls it.</summary>
    public bool IsOwned { get; init; }
    public bool IsAlive { get; init; }

    /// <summary>Takes no part in this round.</summary>
    public bool IsSpectator { get; init; }
    public int Life { get; init; }
    public bool CanTakeDamage { get; init; }
    public int Kills { get; init; }
    public int Deaths { get; init; }
    public Vector3 Position { get; init; }
    public float Health { get; init; }
    public float Armour { get; init; }

    // ---- the weapon ----

    public bool HasWorkingWeapon { get; init; }
    public int Gun { get; init; }
    public int Rounds { get; init; }
    public bool IsDetonator { get; init; }

    /// <summary>On a ladder nobody has free hands.</summary>
    public bool IsClimbing { get; init; }

    /// <summary>Changes with every shot.</summary>
    public double NextShot { get; init; }

    /// <summary>A bot that sees whom it fights.</summary>
    public bool SeesOpponent { get; init; }
    public bool HasFoundGun { get; init; }

    /// <summary>The same fighter on the device that controls it; null while that one isn't in the match.</summary>
    public FighterView? Owner => IsOwned ? this : !On.IsInRoomMatch ? null
        : On.Others.FirstOrDefault(device => device.Me == ObjectId.OwnerOf(Id))?.Fighters.Find(other => other.Id == Id && other.IsOwned);

    public FighterView? Before { get; set; }

    /// <summary>When this device has first shown it.</summary>
    public double Since { get; init; }

    /// <summary>As the timeline tells it.</summary>
    public string State => $"{(IsSpectator ? "spectator" : IsAlive ? "alive" : "dead")} in life {Life}, {Kills} kills, {Deaths} deaths"
        + (Team > 0 ? $", team {Team}" : "") + (CanTakeDamage ? "" : ", can't be hurt")
        + (IsOwned && !HasWorkingWeapon ? ", no working weapon" : "");

    public string Title => $"{On.Device.Name} sees {(IsBot ? "bot " : "")}{Name} ({Id})";

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{Title}: {State}, health {Health:0}, armour {Armour:0}, gun {Gun} with {Rounds} rounds, ")
        + string.Create(CultureInfo.InvariantCulture, $"at {Position.X:0.0} {Position.Y:0.0} {Position.Z:0.0}");

    public bool HasFired => Before is { } before && (before.Gun != Gun || before.NextShot != NextShot);
}
