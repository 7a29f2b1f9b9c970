namespace Engine.Animation;

/// <summary>A movement of a model's parts: how long it takes, and how the parts stand at each share of it.</summary>
public sealed record Clip(string Name, float Seconds, Action<float>? Pose = null);

/// <summary>
/// Plays one clip at a time on a model. "Is anything playing" sets a gun's rate of fire, so it counts without a window too.
/// </summary>
public sealed class ClipPlayer : Component
{
    Clip? clip;
    float elapsed, length, leftOver;
    long endedIn = -1;

    public bool IsPlaying => clip is not null;
    public bool Plays(Clip other) => clip == other;

    /// <summary>Replaces what is playing and plays once. Begun in the frame in which another ended, it starts with the time left
    /// over.</summary>
    public void Play(Clip next, float speed = 1)
    {
        (clip, length) = (next, next.Seconds / Math.Max(.01f, speed));
        elapsed = endedIn == World.FrameNumber ? leftOver : 0;
        endedIn = -1;
        clip.Pose?.Invoke(Math.Min(1, elapsed / length));
    }

    public void Stop() => (clip, endedIn) = (null, -1);

    /// <summary>To the last pose, at once.</summary>
    public void JumpToEnd()
    {
        clip?.Pose?.Invoke(1);
        Stop();
    }

    protected internal override void OnEnabled() => World.Animation.Add(this);
    protected internal override void OnDisabled() => World.Animation.Take(this);

    internal void Advance(float time)
    {
        if (clip is not { } playing) return;
        elapsed += time;
        playing.Pose?.Invoke(Math.Min(1, elapsed / length));
        if (elapsed < length) return;
        (leftOver, endedIn, clip) = (elapsed - length, World.FrameNumber, null);
    }
}
