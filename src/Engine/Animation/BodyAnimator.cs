namespace Engine.Animation;

/// <summary>
/// What a body is doing, as rules may ask: numbers and switches by name, and the state of the chest layer. It runs for
/// bodies that nobody sees as well; how it looks is the business of <see cref="HumanoidPose"/>.
/// </summary>
public sealed class BodyAnimator : Component
{
    readonly Dictionary<string, float> numbers = [];
    readonly Dictionary<string, bool> switches = [];
    AnimationSet set;
    BodyState state;
    float elapsed, length, leftOver;
    long endedIn = -1;
    int shots;

    public BodyAnimator(AnimationSet set)
    {
        (this.set, state) = (set, set.First);
        Restart();
    }

    /// <summary>0 freezes it.</summary>
    public float Speed { get; set; } = 1;

    // ---- the chest layer ----

    public string ChestState => state.Name;
    public Motion Motion => state.Motion;

    /// <summary>0 to 1 through the present state; 0 in one that lasts.</summary>
    public float Progress => length > 0 ? Math.Min(1, elapsed / length) : 0;

    /// <summary>Seconds since the present state began.</summary>
    public float InState => elapsed;

    /// <summary>Begins the state that the trigger leads to. Dropped while the body is switched off, and when no state answers.</summary>
    public void SetTrigger(string trigger)
    {
        if (Running && set.After(trigger) is { } next) Enter(next, next.Seconds / SpeedOf(next));
    }

    /// <summary>
    /// A shot or a blow: the chest is in its fire state for so long, and whoever waits for its end fires as fast as the gun may.
    /// </summary>
    public void NotifyShot(float seconds) => Enter(set.Shot(shots++), seconds);

    float SpeedOf(BodyState next) => next.Speed is { } name ? Math.Max(.01f, numbers.GetValueOrDefault(name, 1)) : 1;

    void Enter(BodyState next, float seconds)
    {
        (state, length) = (next, seconds);
        // What is asked for in the frame in which the last state ended begins with the time left over: frame rates change no pace.
        elapsed = endedIn == World.FrameNumber ? leftOver : 0;
        endedIn = -1;
    }

    /// <summary>Another family of weapons; everything begins anew.</summary>
    public void Use(AnimationSet other)
    {
        set = other;
        Begin();
    }

    /// <summary>Back to the first state, with all numbers and switches at their defaults.</summary>
    public void Restart()
    {
        numbers.Clear();
        switches.Clear();
        Begin();
    }

    void Begin() => (state, elapsed, length, endedIn) = (set.First, 0, set.First.Seconds, -1);

    // ---- numbers and switches ----

    /// <summary>States are played faster by the number that they name; 1 until it is set.</summary>
    public void SetFloat(string name, float value) => numbers[name] = value;

    public void SetBool(string name, bool on) => switches[name] = on;
    public bool GetBool(string name) => switches.GetValueOrDefault(name);

    protected internal override void OnEnabled() => World.Animation.Add(this);
    protected internal override void OnDisabled() => World.Animation.Take(this);

    internal void Advance(float time)
    {
        elapsed += time * Speed;
        if (length <= 0 || elapsed < length) return;
        (leftOver, endedIn) = (elapsed - length, World.FrameNumber);
        (state, length, elapsed) = (set.First, set.First.Seconds, leftOver);
    }
}
