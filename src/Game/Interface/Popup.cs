using Engine.Interface;

namespace Game.Interface;

/// <summary>A panel that closes with Escape, or B on a gamepad.</summary>
public abstract class Popup : Panel
{
    public override bool GoBack()
    {
        Close();
        return true;
    }
}
