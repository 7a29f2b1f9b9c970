namespace Engine.Animation;

/// <summary>
/// Animation state of a body, including the parameters and upper-body state that game rules read. Also runs for bodies that
/// aren't drawn. <see cref="HumanoidPose"/> turns it into a pose.
/// </summary>
public sealed class BodyAnimator : Component
{
    readonly Dictionary<string, float> numbers = [];
    readonly Dictionary<string, bool> flags = [];
    AnimationSet set;
    BodyState state;
    float elapsed, length, leftOver;
    long endedIn = -1;
    int shots;

    public BodyAnimator(AnimationSet set)
    {
        (this.set, state) = (set, set.Default);
        Restart();
    }

    /// <summary>Playback speed; 0 freezes the animation.</summary>
    public float Speed { get; set; } = 1;

    // ---- upper-body state ----

    public string UpperBodyState => state.Name;
    public Motion Motion => state.Motion;

    /// <summary>Progress through the current state, 0 to 1. Always 0 in states without a duration.</summary>
    public float Progress => length > 0 ? Math.Min(1, elapsed / length) : 0;

    /// <summary>Seconds since the current state began.</summary>
    public float InState => elapsed;

    /// <summary>Enters the state that a trigger leads to. Ignored if the body is disabled or no state uses the trigger.</summary>
    public void SetTrigger(string trigger)
    {
        if (Running && set.StateFor(trigger) is { } next) Enter(next, next.Seconds / SpeedOf(next));
    }

    /// <summary>Plays a shot or melee swing of the given duration. Code that waits for its end fires at the weapon's full rate.</summary>
    public void NotifyShot(float seconds) => Enter(set.Shot(shots++), seconds);

    float SpeedOf(BodyState next) => next.Speed is { } name ? Math.Max(.01f, numbers.GetValueOrDefault(name, 1)) : 1;

    void Enter(BodyState next, float seconds)
    {
        (state, length) = (next, seconds);
        // A state that starts in the frame in which the last one ended gets the time left over: the frame rate must not slow down guns.
        elapsed = endedIn == World.FrameNumber ? leftOver : 0;
        endedIn = -1;
    }

    /// <summary>Switches to another weapon family and resets the state.</summary>
    public void Use(AnimationSet newSet)
    {
        set = newSet;
        Begin();
    }

    /// <summary>Returns to the first state and resets all parameters.</summary>
    public void Restart()
    {
        numbers.Clear();
        flags.Clear();
        Begin();
    }

    void Begin() => (state, elapsed, length, endedIn) = (set.Default, 0, set.Default.Seconds, -1);

    // ---- parameters ----

    /// <summary>Sets a parameter. States that name it as their speed play faster by this factor; the default is 1.</summary>
    public void SetFloat(string name, float value) => numbers[name] = value;

    public void SetBool(string name, bool on) => flags[name] = on;
    public bool GetBool(string name) => flags.GetValueOrDefault(name);

    protected internal override void OnEnabled() => World.Animation.Add(this);
    protected internal override void OnDisabled() => World.Animation.Remove(this);

    internal void Advance(float time)
    {
        elapsed += time * Speed;
        if (length <= 0 || elapsed < length) return;
        (leftOver, endedIn) = (elapsed - length, World.FrameNumber);
        (state, length, elapsed) = (set.Default, set.Default.Seconds, leftOver);
    }
}
