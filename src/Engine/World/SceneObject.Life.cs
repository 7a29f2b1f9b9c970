using System.Numerics;

namespace Engine;

/// <summary>Destruction and pooling.</summary>
public partial class SceneObject
{
    (List<SceneObject> Resting, Component Part, Vector3 Scale)? pool;

    /// <summary>Number of times the pool has spawned this object. Delayed code compares it to detect that the object was reused.</summary>
    public int SpawnCount { get; private set; }

    internal void MakePooled(List<SceneObject> released, Component component) =>
        (pool, SpawnCount) = ((released, component, LocalScale), 1);

    /// <summary>Returns the object to its pool. Destroys it if it wasn't pooled.</summary>
    public void Release()
    {
        if (pool is not { } origin)
        {
            Destroy();
            return;
        }
        if (life != Life.Alive || !active) return;
        Active = false;
        origin.Resting.Add(this);
    }

    internal Component Respawn(Pose at)
    {
        SetParent(null);
        SetPose(at.Position, at.Rotation);
        LocalScale = pool!.Value.Scale;                           // it may have been attached to a scaled object
        SpawnCount++;
        Active = true;
        return pool.Value.Part;
    }

    /// <summary>Returns the object to its pool after a delay, unless it was released or reused by then.</summary>
    public void ReleaseAfter(float seconds)
    {
        int spawn = SpawnCount;
        World.Current.Coroutines.After(seconds, () => { if (this.Exists() && SpawnCount == spawn) Release(); });
    }

    /// <summary>Destroys the object. References to it count as destroyed immediately; OnDestroyed runs at the end of the frame.</summary>
    public void Destroy()
    {
        if (life != Life.Alive) return;
        MarkDestroyed();
        World.Current.QueueDestroy(this);
    }

    void MarkDestroyed()
    {
        life = Life.Destroying;
        foreach (var c in components) if (c.life == Life.Alive) c.life = Life.Destroying;
        foreach (var c in children) if (c.life == Life.Alive) c.MarkDestroyed();
    }

    /// <summary>Runs OnDisabled and OnDestroyed on the whole branch. Loops by index because callbacks may attach more components.</summary>
    internal void RunDestroyCallbacks()
    {
        for (int i = 0; i < components.Count; i++) components[i].Disable();
        for (int i = 0; i < components.Count; i++) components[i].RunDestroyed();
        for (int i = 0; i < children.Count; i++) if (children[i].life != Life.Destroyed) children[i].RunDestroyCallbacks();
    }

    internal void RemoveDestroyed(bool top = true)
    {
        life = Life.Destroyed;
        foreach (var c in components) c.life = Life.Destroyed;
        foreach (var c in children) c.RemoveDestroyed(false);
        if (ActiveInHierarchy)
        {
            ActiveInHierarchy = false;
            OnActiveChanged();
        }
        if (!top) return;
        if (Parent is { } parent) parent.children.Remove(this); else World.Current.Roots.Remove(this);
        Parent = null;
    }

    internal void Remove(Component component)
    {
        if (component.life != Life.Alive) return;
        component.life = Life.Destroying;
        World.Current.QueueDestroy(component);
    }

    internal void RemoveDestroyed(Component component)
    {
        component.life = Life.Destroyed;
        components.Remove(component);
    }
}
