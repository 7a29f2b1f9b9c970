using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>
/// A cross for a hit, and a larger red one for a kill. It uses two fixed sizes, because each size of a sprite is rendered separately.
/// </summary>
sealed class HitMarker : Element
{
    const float HitSeconds = .3f, KillSeconds = .5f;

    readonly Picture hit = new("hitmarker") { Alpha = 0 }, kill = new("hitmarker", Theme.Danger) { Alpha = 0 };

    public HitMarker() => this.With(hit.At(.5f, .5f, width: 38, height: 38), kill.At(.5f, .5f, width: 60, height: 60));

    public void Show(bool isKill)
    {
        if (isKill) (hit.Alpha, kill.Alpha) = (0, 1);
        else if (kill.Alpha < .5f) hit.Alpha = 1;
    }

    public void Clear() => hit.Alpha = kill.Alpha = 0;

    public void Fade(float seconds)
    {
        hit.Alpha = Math.Max(0, hit.Alpha - seconds / HitSeconds);
        kill.Alpha = Math.Max(0, kill.Alpha - seconds / KillSeconds);
    }
}
