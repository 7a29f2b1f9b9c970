using Engine;

namespace Game.Core;

/// <summary>Position and orientation from which sounds are heard.</summary>
public sealed class AudioListener : Singleton<AudioListener>
{
    /// <summary>Object whose position is used. Null keeps the last position.</summary>
    public SceneObject? Target { get; set; }

    /// <summary>Camera whose orientation is used.</summary>
    public SceneObject? View { get; set; }

    protected override void OnCreated() => World.Sound.Listener = Object;

    protected override void OnLateFrame()
    {
        if (Target.Exists()) Object.Position = Target.Position; else Target = null;
        if (View.Exists()) Object.Rotation = View.Rotation; else View = null;
    }
}
