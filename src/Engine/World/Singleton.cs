namespace Engine;

/// <summary>Base class of components of which a world has only one, such as managers.</summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    /// <summary>The component in the current world, or null if there is none or it was destroyed.</summary>
    public static T? Instance => World.Singleton<T>();

    internal sealed override void Register() => World.RegisterSingleton((T)this);
}
