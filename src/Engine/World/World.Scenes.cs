namespace Engine;

/// <summary>Builds the objects of a scene; content offers one under each scene's name.</summary>
public delegate IEnumerable<SceneObject> SceneRecipe();

/// <summary>One scene at a time, beside the objects that persist.</summary>
public sealed partial class World
{
    string? wanted;

    /// <summary>The scene that is loaded; empty before the first.</summary>
    public string ActiveScene { get; private set; } = "";

    /// <summary>After everything in the new scene was created and enabled, before anything started.</summary>
    public event Action<string>? SceneLoaded;

    /// <summary>
    /// Asks for another scene. It replaces the present one at the end of this frame; code after the call still runs in the old.
    /// </summary>
    public void LoadScene(string name) => wanted = name;

    public static bool HasScene(string name) => Resources.Offers<SceneRecipe>(name);

    void ChangeScene()
    {
        if (wanted is not { } name) return;
        wanted = null;
        if (Resources.Load<SceneRecipe>(name) is not { } recipe)
        {
            Log.Error($"There is no scene \"{name}\".");
            return;
        }
        foreach (var root in Roots.ToArray()) if (!root.Persistent) root.Destroy();
        Bury();
        Drawing.Effects.Clear();                                  // marks and smoke of the old scene would hang in the new one
        Pool.ForgetTheDead();
        Routines.EndOrphans();
        solids?.Forget();
        ActiveScene = name;
        levelStart = Time;
        SceneObject.Place([.. recipe()]);
        SceneLoaded?.Invoke(name);
    }
}
