namespace Engine.Animation;

/// <summary>What the hands are at in a state. How that looks is up to what they hold (see <see cref="Handling"/>).</summary>
public enum Motion : byte { Ready, Fire, Reload, Swing, SwingBack, Guard, Throw, Cheer }

/// <summary>
/// One thing that the upper body can be busy with. Its length is a rule of the game; 0 lasts until something else begins.
/// A named parameter multiplies its speed.
/// </summary>
public sealed record BodyState(string Name, float Seconds, Motion Motion = Motion.Ready, string? Speed = null);

/// <summary>
/// The states of one family of weapons. The first is where it begins and where every other ends; triggers lead into others
/// from anywhere. Shots go through the states named for them in turn.
/// </summary>
public sealed class AnimationSet
{
    static readonly BodyState thrown = new("trooperThrow", .8f, Motion.Throw), cheer = new("trooperCheer", 2.4f, Motion.Cheer);

    readonly Dictionary<string, BodyState> byTrigger;
    readonly BodyState[] shots;

    public AnimationSet(BodyState[] states, params (string Trigger, string State)[] triggers)
    {
        First = states[0];
        byTrigger = triggers.ToDictionary(t => t.Trigger, t => states.First(s => s.Name == t.State));
        byTrigger["Idle"] = First;
        byTrigger["GT"] = thrown;
        byTrigger["Cheer"] = cheer;
        shots = [.. states.Where(s => s.Name.StartsWith("trooperFire"))];
    }

    public BodyState First { get; }

    public BodyState? After(string trigger) => byTrigger.GetValueOrDefault(trigger);

    internal BodyState Shot(int number) => shots.Length > 0 ? shots[number % shots.Length] : First;

    static readonly BodyState
        aim = new("trooperAim", 0),
        fire = new("trooperFire", .2f, Motion.Fire, "fireAnimationSpeed"), fireAgain = fire with { Name = "trooperFire2" },
        swing = new("trooperFire", .6f, Motion.Swing, "fireAnimationSpeed"),
            swingBack = new("trooperFire2", .6f, Motion.SwingBack, "fireAnimationSpeed"),
        reload = new("trooperReload", 2, Motion.Reload, "reloadAnimationSpeed");

    /// <summary>Aims, fires and reloads at once.</summary>
    public static readonly AnimationSet Gun = new([aim, fire, reload], ("Aim", "trooperAim"), ("Reload", "trooperReload"));

    /// <summary>One in each hand.</summary>
    public static readonly AnimationSet Pair =
        new([aim, fire, fireAgain, reload], ("Aim", "trooperAim"), ("Reload", "trooperReload"), ("hit1", "trooperFire"),
            ("hit2", "trooperFire2"));

    /// <summary>Loaded one round after the other.</summary>
    public static readonly AnimationSet Shells = new(
        [aim, fire, reload with { Name = "trooperReloadOnce", Seconds = 1, Speed = "reloadOnceAnimationSpeed" }],
        ("Aim", "trooperAim"), ("ReloadOnce", "trooperReloadOnce"), ("ReloadEnd", "trooperAim"));

    /// <summary>Blows that go there and back.</summary>
    public static readonly AnimationSet Blade =
        new([aim with { Name = "KnifeSwitchA" }, swing, swingBack], ("hit1", "trooperFire"), ("hit2", "trooperFire2"));

    public static readonly AnimationSet Shield = new(
        [aim, fire, reload, new("shieldGuard", 0, Motion.Guard)],
        ("Aim", "trooperAim"), ("Reload", "trooperReload"), ("Shield", "shieldGuard"), ("Unshield", "trooperAim"));
}
