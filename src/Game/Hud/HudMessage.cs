using Engine;

namespace Game.Hud;

/// <summary>Priority of a message, lowest first. The most important one is shown.</summary>
public enum MessagePriority { News, Medal, Refusal, Count, Goal }

/// <summary>A short message: icons, a title and an optional second line.</summary>
public sealed record HudMessage(MessagePriority Priority, string Title, string Subtitle = "", float Seconds = 3, params string[] Icons)
{
    /// <summary>The message stays until it is removed.</summary>
    public bool IsPermanent => float.IsPositiveInfinity(Seconds);

    public double CreatedAt { get; init; } = World.Current.Time;
    public float ShownSeconds { get; set; }

    /// <summary>A newer message of the same priority is waiting, so this one ends early.</summary>
    public bool IsSuperseded { get; set; }

    /// <summary>Seconds to wait behind more important messages before the message is dropped.</summary>
    public float MaxWait { get; init; } = 4;
    public string Sound { get; init; } = "";

    /// <summary>The title is a player's name, which isn't translated.</summary>
    public bool IsName { get; init; }

    /// <summary>The experience earned, or 0 if none is shown.</summary>
    public int Xp { get; init; }

    /// <summary>Rank of the medal that gave a message its title, or -1.</summary>
    public int Rank { get; init; } = -1;
}
