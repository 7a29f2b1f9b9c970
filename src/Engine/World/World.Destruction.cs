namespace Engine;

/// <summary>Removes destroyed objects and components at the end of each frame.</summary>
public sealed partial class World
{
    readonly List<SceneObject> toDestroy = [], destroying = [];
    readonly List<Component> componentsToDestroy = [], destroyingComponents = [];

    internal bool IsDestroying { get; private set; }

    internal void QueueDestroy(SceneObject obj) => toDestroy.Add(obj);
    internal void QueueDestroy(Component component) => componentsToDestroy.Add(component);

    void RemoveDestroyed()
    {
        while (toDestroy.Count > 0 || componentsToDestroy.Count > 0)
        {
            destroying.AddRange(toDestroy);
            destroyingComponents.AddRange(componentsToDestroy);
            toDestroy.Clear();
            componentsToDestroy.Clear();
            IsDestroying = true;
            foreach (var c in destroyingComponents)
            {
                c.Disable();
                c.RunDestroyed();
            }
            foreach (var o in destroying) o.RunDestroyCallbacks();
            IsDestroying = false;
            foreach (var c in destroyingComponents) c.Object.RemoveDestroyed(c);
            foreach (var o in destroying) o.RemoveDestroyed();
            destroying.Clear();
            destroyingComponents.Clear();
        }
    }
}
