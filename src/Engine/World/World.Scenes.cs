namespace Engine;

/// <summary>Factory for the objects of a scene. Content registers one under each scene's name.</summary>
public delegate IEnumerable<SceneObject> SceneFactory();

/// <summary>Scene loading. One scene is loaded at a time, next to the persistent objects.</summary>
public sealed partial class World
{
    string? nextScene;

    /// <summary>Name of the loaded scene; empty before the first one.</summary>
    public string ActiveScene { get; private set; } = "";

    /// <summary>Raised after everything in the new scene was created and enabled, before OnStarted runs.</summary>
    public event Action<string>? SceneLoaded;

    /// <summary>Requests another scene. It replaces the current one at the end of this frame.</summary>
    public void LoadScene(string name) => nextScene = name;

    public static bool HasScene(string name) => Resources.IsRegistered<SceneFactory>(name);

    void ChangeScene()
    {
        if (nextScene is not { } name) return;
        nextScene = null;
        if (Resources.TryLoad<SceneFactory>(name) is not { } factory)
        {
            Log.Error($"There is no scene \"{name}\".");
            return;
        }
        foreach (var root in Roots.ToArray()) if (!root.Persistent) root.Destroy();
        RemoveDestroyed();
        Drawing.Effects.Clear();                                  // otherwise decals and smoke of the old scene would remain
        Pool.RemoveDestroyed();
        Coroutines.EndOrphans();
        physicsScene?.ClearReferences();
        ActiveScene = name;
        sceneStart = Time;
        SceneObject.AddToWorld([.. factory()]);
        SceneLoaded?.Invoke(name);
    }
}
