namespace Engine.Animation;

/// <summary>
/// Action of the hands in an animation state. The held item defines how it looks (see <see cref="ItemGrip"/>). A checked reload first
/// shows how many rounds are left.
/// </summary>
public enum Motion : byte { Ready, Fire, Reload, CheckedReload, Swing, SwingBack, Guard, Throw, Cheer }

public static class Motions
{
    public static bool IsReload(this Motion motion) => motion is Motion.Reload or Motion.CheckedReload;
}

/// <summary>
/// One state of the upper body's state machine. The duration is a game rule; 0 lasts until another state begins. Speed names a
/// parameter that multiplies the playback speed.
/// </summary>
public sealed record BodyState(string Name, float Seconds, Motion Motion = Motion.Ready, string? Speed = null);

/// <summary>
/// State machine of one weapon family. The first state is the default that all others return to. Triggers enter a state from any
/// other. Consecutive shots cycle through the fire states.
/// </summary>
public sealed class AnimationSet
{
    static readonly BodyState thrown = new("trooperThrow", .8f, Motion.Throw), cheer = new("trooperCheer", 2.4f, Motion.Cheer);

    readonly Dictionary<string, BodyState> byTrigger;
    readonly BodyState[] shots;

    public AnimationSet(BodyState[] states, params (string Trigger, string State)[] triggers)
    {
        Default = states[0];
        byTrigger = triggers.ToDictionary(t => t.Trigger, t => states.First(s => s.Name == t.State));
        if (StateFor("Reload") is { } reload) byTrigger["CheckedReload"] = reload with { Motion = Motion.CheckedReload };
        byTrigger["Idle"] = Default;
        byTrigger["GT"] = thrown;
        byTrigger["Cheer"] = cheer;
        shots = [.. states.Where(s => s.Name.StartsWith("trooperFire"))];
    }

    public BodyState Default { get; }

    public BodyState? StateFor(string trigger) => byTrigger.GetValueOrDefault(trigger);

    internal BodyState Shot(int number) => shots.Length > 0 ? shots[number % shots.Length] : Default;

    static readonly BodyState
        aim = new("trooperAim", 0),
        fire = new("trooperFire", .2f, Motion.Fire, "fireAnimationSpeed"), fireAgain = fire with { Name = "trooperFire2" },
        swing = new("trooperFire", .6f, Motion.Swing, "fireAnimationSpeed"),
            swingBack = new("trooperFire2", .6f, Motion.SwingBack, "fireAnimationSpeed"),
        reload = new("trooperReload", 2, Motion.Reload, "reloadAnimationSpeed");

    /// <summary>Standard gun: aim, fire and reload the whole magazine.</summary>
    public static readonly AnimationSet Gun = new([aim, fire, reload], ("Aim", "trooperAim"), ("Reload", "trooperReload"));

    /// <summary>Dual-wielded guns.</summary>
    public static readonly AnimationSet DualWield =
        new([aim, fire, fireAgain, reload], ("Aim", "trooperAim"), ("Reload", "trooperReload"), ("hit1", "trooperFire"),
            ("hit2", "trooperFire2"));

    /// <summary>Guns that load one round at a time.</summary>
    public static readonly AnimationSet Shells = new(
        [aim, fire, reload with { Name = "trooperReloadOnce", Seconds = 1, Speed = "reloadOnceAnimationSpeed" }],
        ("Aim", "trooperAim"), ("ReloadOnce", "trooperReloadOnce"), ("ReloadEnd", "trooperAim"));

    /// <summary>Melee weapons, whose swings alternate in direction.</summary>
    public static readonly AnimationSet Blade =
        new([aim with { Name = "KnifeSwitchA" }, swing, swingBack], ("hit1", "trooperFire"), ("hit2", "trooperFire2"));

    public static readonly AnimationSet Shield = new(
        [aim, fire, reload, new("shieldGuard", 0, Motion.Guard)],
        ("Aim", "trooperAim"), ("Reload", "trooperReload"), ("Shield", "shieldGuard"), ("Unshield", "trooperAim"));
}
