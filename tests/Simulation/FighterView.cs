using System.Globalization;
using System.Numerics;
using Network;

namespace Simulation;

/// <summary>State of a player or bot on one device.</summary>
sealed class FighterView
{
    public required DeviceView On { get; init; }

    /// <summary>Identifies the fighter on this device. Ids are reused, this object isn't.</summary>
    public required object Key { get; init; }
    public int Id { get; init; }
    public string Name { get; init; } = "";
    public int Team { get; init; }
    public string Outfit { get; init; } = "";
    public bool IsBot { get; init; }

    /// <summary>True if this device controls the fighter.</summary>
    public bool IsOwned { get; init; }
    public bool IsAlive { get; init; }

    /// <summary>True if the player only watches this round.</summary>
    public bool IsSpectator { get; init; }
    public int Life { get; init; }
    public bool CanTakeDamage { get; init; }
    public bool HoldsShield { get; init; }

    /// <summary>True if something is drawn at this player's place: the body, or what they wear or carry.</summary>
    public bool IsDrawn { get; init; }
    public int Kills { get; init; }
    public int Deaths { get; init; }
    public string Medals { get; init; } = "";
    public Vector3 Position { get; init; }

    /// <summary>Highest speed over ground at which this device has shown the fighter in this life.</summary>
    public float TopSpeed { get; init; }
    public float Health { get; init; }
    public float Armour { get; init; }

    // ---- the weapon ----

    public bool HasWorkingWeapon { get; init; }
    public int Gun { get; init; }
    public int Rounds { get; init; }
    public bool IsDetonator { get; init; }

    /// <summary>True on a ladder, where nobody can shoot.</summary>
    public bool IsClimbing { get; init; }

    /// <summary>Time of the next possible shot. Changes with each shot.</summary>
    public double NextShot { get; init; }

    /// <summary>True for a bot that sees its target.</summary>
    public bool SeesOpponent { get; init; }
    public bool HasFoundGun { get; init; }

    /// <summary>The same fighter on the device that controls it, or null if that device isn't in the match.</summary>
    public FighterView? Owner => IsOwned ? this : !On.IsInRoomMatch ? null
        : On.DevicesInMatch.FirstOrDefault(device => device.Me == ObjectId.OwnerOf(Id))
            ?.Fighters.Find(other => other.Id == Id && other.IsOwned);

    public FighterView? Before { get; set; }

    /// <summary>False if the fighter has lived since the previous check, which can be long ago after a disturbance.</summary>
    public bool IsStillDead => !IsAlive && (Before is null || Before.Life == Life);

    /// <summary>Time at which the fighter appeared on this device.</summary>
    public double Since { get; init; }

    /// <summary>Description for the timeline.</summary>
    public string State => $"{(IsSpectator ? "spectator" : IsAlive ? "alive" : "dead")} in life {Life}, {Kills} kills, {Deaths} deaths"
        + (Team > 0 ? $", team {Team}" : "") + (CanTakeDamage ? "" : ", can't be hurt")
        + (IsOwned && !HasWorkingWeapon ? ", no working weapon" : "");

    public string Title => $"{On.Device.Name} sees {(IsBot ? "bot " : "")}{Name} ({Id})";

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{Title}: {State}, health {Health:0}, armour {Armour:0}, gun {Gun} with {Rounds} rounds, ")
        + string.Create(CultureInfo.InvariantCulture, $"at {Position.X:0.0} {Position.Y:0.0} {Position.Z:0.0}");

    public bool HasFired => Before is { } before && (before.Gun != Gun || before.NextShot != NextShot);
}
