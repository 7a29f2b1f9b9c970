using Engine.Interface;

namespace Game.Interface;

/// <summary>A panel that Escape, or B on a pad, simply closes.</summary>
public abstract class Popup : Panel
{
    public override bool GoBack()
    {
        Close();
        return true;
    }
}
