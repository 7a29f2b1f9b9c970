namespace Engine.Animation;

/// <summary>
/// Action of the hands. The held item defines how it looks (see <see cref="ItemGrip"/>). A checked reload first shows how many rounds are
/// left.
/// </summary>
public enum Motion : byte { Ready, Fire, Reload, CheckedReload, Swing, SwingBack, Guard, Throw }

public static class Motions
{
    public static bool IsReload(this Motion motion) => motion is Motion.Reload or Motion.CheckedReload;
}

/// <summary>
/// What a body is doing, as game rules set and read it. Also runs for bodies that aren't drawn. <see cref="HumanoidPose"/> turns it into
/// a pose.
/// </summary>
public sealed class BodyAnimator : Component
{
    float length, leftOver;
    long endedIn = -1;

    /// <summary>Playback speed; 0 freezes the animation.</summary>
    public float Speed { get; set; } = 1;

    public bool IsClimbing { get; set; }
    public bool IsInAir { get; set; }
    public bool IsCrouching { get; set; }

    /// <summary>True if the hands are lowered, as in the menu.</summary>
    public bool IsRelaxed { get; set; }

    /// <summary>True while the held item is lowered, to be replaced by another.</summary>
    public bool IsItemLowered { get; set; }

    // ---- hands ----

    public Motion Motion { get; private set; }

    /// <summary>Progress through the current motion, 0 to 1. Always 0 in motions without a duration.</summary>
    public float Progress => length > 0 ? Math.Min(1, InState / length) : 0;

    /// <summary>Seconds since the current motion began.</summary>
    public float InState { get; private set; }

    /// <summary>Starts a motion. Afterwards the hands are ready. Code that waits for the end of a shot fires at the full rate.</summary>
    /// <param name="seconds">Duration, or 0 to continue until another motion starts.</param>
    /// <param name="from">Seconds to skip.</param>
    public void Play(Motion motion, float seconds = 0, float from = 0)
    {
        (Motion, length) = (motion, seconds);
        // A motion that starts in the frame in which the last one ended gets the time left over: the frame rate must not slow down guns.
        InState = from > 0 ? from : endedIn == World.FrameNumber ? leftOver : 0;
        endedIn = -1;
    }

    /// <summary>Returns to a standing body with ready hands.</summary>
    public void Restart()
    {
        IsClimbing = IsInAir = IsCrouching = IsRelaxed = IsItemLowered = false;
        Play(Motion.Ready);
    }

    protected internal override void OnEnabled() => World.Animation.Add(this);
    protected internal override void OnDisabled() => World.Animation.Remove(this);

    internal void Advance(float time)
    {
        InState += time * Speed;
        if (length <= 0 || InState < length) return;
        (leftOver, endedIn) = (InState - length, World.FrameNumber);
        (Motion, length, InState) = (Motion.Ready, 0, leftOver);
    }
}
