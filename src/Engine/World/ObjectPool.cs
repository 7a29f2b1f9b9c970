namespace Engine;

/// <summary>Object pool for one kind of object. Spawn reuses released objects; each world has a pool of its own.</summary>
/// <param name="build">Factory for a new object. Attaches all components before the first OnCreated runs.</param>
public sealed class ObjectPool<T>(Func<T> build) where T : Component
{
    /// <summary>Takes an object from the pool or builds one, sets its pose and activates it.</summary>
    public T Spawn(Pose at)
    {
        var released = Pool.Of(this);
        while (released.Count > 0)
        {
            var candidate = released[^1];
            released.RemoveAt(released.Count - 1);
            if (candidate.Exists()) return (T)candidate.Respawn(at); // its parent may have been destroyed in the meantime
        }
        var component = build();
        component.Object.MakePooled(released, component);
        component.Object.SetPose(at.Position, at.Rotation);
        World.Current.Add(component.Object);
        return component;
    }
}

/// <summary>Released objects of each <see cref="ObjectPool{T}"/>.</summary>
static class Pool
{
    static readonly PerWorld<Dictionary<object, List<SceneObject>>> all = new(static () => []);

    public static List<SceneObject> Of(object pool)
    {
        if (!all.Value.TryGetValue(pool, out var released)) all.Value[pool] = released = [];
        return released;
    }

    /// <summary>
    /// Drops pooled objects that were destroyed with their scene, which would otherwise stay in memory until the next spawn.
    /// </summary>
    public static void RemoveDestroyed()
    {
        foreach (var released in all.Value.Values) released.RemoveAll(static candidate => !candidate.Exists());
    }
}
