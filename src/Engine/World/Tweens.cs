using System.Numerics;

namespace Engine;

public enum Ease : byte { Linear, InQuad, OutQuad, OutSine, InOutSine, InBack, OutBack }

/// <summary>An animation of a value over time that can be cancelled. Chain options right after starting it.</summary>
public sealed class Tween
{
    internal SceneObject? target;
    internal Action<float> apply = null!;
    internal float duration, delay, elapsed;
    internal Ease ease;
    internal bool begun, ended;
    internal Action? onStart, onComplete;

    public bool Running => !ended;

    public Tween Delay(float seconds)
    {
        delay = seconds;
        return this;
    }

    public Tween With(Ease kind)
    {
        ease = kind;
        return this;
    }

    /// <summary>Adds a callback that runs when the tween starts, after its delay.</summary>
    public Tween OnStart(Action action)
    {
        onStart += action;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        onComplete += action;
        return this;
    }

    /// <summary>Stops the tween at its current value. OnComplete doesn't run.</summary>
    public void Cancel() => ended = true;
}

/// <summary>Runs all tweens of a world. Tweens continue while their target is hidden, and end when it is destroyed.</summary>
public sealed class Tweens(World world)
{
    readonly List<Tween> tweens = [];

    /// <summary>Calls an action each frame with the eased progress from 0 to 1.</summary>
    public Tween Start(float seconds, Action<float> apply, SceneObject? target = null)
    {
        var tween = new Tween { duration = seconds, apply = apply, target = target };
        tweens.Add(tween);
        return tween;
    }

    public Tween Value(float from, float to, float seconds, Action<float> set, SceneObject? target = null) =>
        Start(seconds, t => set(from + (to - from) * t), target);

    public Tween Move(SceneObject target, Vector3 to, float seconds)
    {
        var from = Vector3.Zero;
        return Start(seconds, t => target.LocalPosition = Vector3.Lerp(from, to, t), target).OnStart(() => from = target.LocalPosition);
    }

    /// <summary>Moves along a single axis (0 x, 1 y, 2 z) and leaves the others unchanged.</summary>
    public Tween MoveAxis(SceneObject target, int axis, float to, float seconds)
    {
        float from = 0;
        return Start(seconds, t => target.LocalPosition[axis] = from + (to - from) * t, target)
            .OnStart(() => from = target.LocalPosition[axis]);
    }

    public Tween Scale(SceneObject target, Vector3 to, float seconds)
    {
        var from = Vector3.Zero;
        return Start(seconds, t => target.LocalScale = Vector3.Lerp(from, to, t), target).OnStart(() => from = target.LocalScale);
    }

    public Tween Rotate(SceneObject target, Quaternion to, float seconds)
    {
        var from = Quaternion.Identity;
        return Start(seconds, t => target.LocalRotation = Quaternion.Slerp(from, to, t), target).OnStart(() => from = target.LocalRotation);
    }

    /// <summary>Moves along a smooth curve through all points.</summary>
    public Tween Along(SceneObject target, Vector3[] points, float seconds) => Start(seconds, t =>
    {
        float at = Math.Clamp(t, 0, 1) * (points.Length - 1);
        int i = Math.Min((int)at, points.Length - 2);
        var (before, after) = (points[Math.Max(i - 1, 0)], points[Math.Min(i + 2, points.Length - 1)]);
        target.LocalPosition = Between(before, points[i], points[i + 1], after, at - i);
    }, target);

    static Vector3 Between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));

    public void Cancel(SceneObject target) { foreach (var t in tweens) if (t.target == target) t.Cancel(); }

    internal void Step()
    {
        int n = tweens.Count;
        for (int i = 0; i < n; i++) if (!tweens[i].ended) Step(tweens[i]);
        tweens.RemoveAll(static t => t.ended);
    }

    void Step(Tween t)
    {
        try { Advance(t); }
        catch (Exception problem)
        {
            t.ended = true;
            world.Log.Error("A tween failed and was dropped", problem);
        }
    }

    static void Advance(Tween t)
    {
        if (t.target is { Alive: false })
        {
            t.ended = true;
            return;
        }
        t.elapsed += t.target is { FollowsTimeScale: false } ? World.Current.RealFrameTime : World.Current.FrameTime;
        float at = t.elapsed - t.delay;
        if (at < 0) return;
        if (!t.begun)
        {
            t.begun = true;
            t.onStart?.Invoke();
            if (t.ended) return;
        }
        float progress = t.duration <= 0 ? 1 : Math.Min(1, at / t.duration);
        t.apply(Eased(t.ease, progress));
        if (progress < 1 || t.ended) return;
        t.ended = true;
        t.onComplete?.Invoke();
    }

    public static float Eased(Ease ease, float t)
    {
        const float back = 1.70158f;
        return ease switch
        {
            Ease.InQuad => t * t,
            Ease.OutQuad => t * (2 - t),
            Ease.OutSine => MathF.Sin(t * MathF.PI / 2),
            Ease.InOutSine => (1 - MathF.Cos(t * MathF.PI)) / 2,
            Ease.InBack => t * t * ((back + 1) * t - back),
            Ease.OutBack => 1 - Eased(Ease.InBack, 1 - t),
            _ => t,
        };
    }
}
