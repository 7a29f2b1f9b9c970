namespace Engine.Animation;

/// <summary>
/// One thing that the upper body can be busy with. Its length is a rule of the game; 0 lasts until something else begins.
/// A named parameter multiplies its speed.
/// </summary>
public sealed record BodyState(string Name, float Seconds, Motion Motion = Motion.Ready, string? Speed = null, string? Next = null);

/// <summary>What the upper body shows in a state.</summary>
public enum Motion : byte { Ready, Fire, Reload, Swing, SwingBack, Guard, Throw, Lowered }

/// <summary>The states of one family of weapons: the first is where it begins, triggers lead into others from anywhere.</summary>
public sealed class AnimationSet(BodyState[] states, params (string Trigger, string State)[] triggers)
{
    readonly Dictionary<string, BodyState> byName = states.ToDictionary(s => s.Name);
    readonly Dictionary<string, BodyState> byTrigger = triggers.ToDictionary(t => t.Trigger, t => states.First(s => s.Name == t.State));

    public BodyState First { get; } = states[0];

    public BodyState? Named(string name) => byName.GetValueOrDefault(name);
    public BodyState? After(string trigger) => byTrigger.GetValueOrDefault(trigger);

    /// <summary>A gun that aims, fires and reloads.</summary>
    public static readonly AnimationSet Gun = new(
        [new("trooperAim", 0), new("trooperFire", .2f, Motion.Fire, "fireAnimationSpeed"), new("trooperReload", 2, Motion.Reload, "reloadAnimationSpeed")],
        ("Aim", "trooperAim"), ("Idle", "trooperAim"), ("Reload", "trooperReload"));
}
