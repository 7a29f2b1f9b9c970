using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;

namespace Game.Menu.Armoury;

/// <summary>Stats of a gun as bars: current values, the next upgrade in light blue, and another gun as a white mark.</summary>
sealed class GunStatBars : Stack
{
    readonly Bar power = new("Power"), clip = new("Magazine"), fireRate = new("Fire rate"), reload = new("Reload");

    public GunStatBars() : base(gap: 11) => this.With(power, clip, fireRate, reload);

    /// <summary>
    /// Length of each bar from 0 to 1, on the same scale for all guns. A shorter time to kill or to reload the whole magazine gives a
    /// longer bar. The root keeps differences between small magazines visible.
    /// </summary>
    internal static (float Power, float Clip, float Rate, float Reload) BarLengths(WeaponParameters p) => (
        1 - p.KillTime / GameBalance.LongestKillTime, MathF.Sqrt(p.ClipSize / GameBalance.LargestClip),
        p.FireRate / GameBalance.HighestFireRate, 1 - p.ReloadTime / GameBalance.LongestReload);

    public void Show(WeaponParameters now, WeaponParameters next, WeaponParameters? other)
    {
        clip.Active = reload.Active = now.Ammo > now.ClipSize;    // not for melee weapons
        var (own, better) = (BarLengths(now), BarLengths(next));
        var mark = other is null ? (-1, -1, -1, -1) : BarLengths(other);
        power.Set(own.Power, better.Power, mark.Power);
        clip.Set(own.Clip, better.Clip, mark.Clip);
        fireRate.Set(own.Rate, better.Rate, mark.Rate);
        reload.Set(own.Reload, better.Reload, mark.Reload);
    }

    /// <summary>Shows an animation step from the old stats to the new ones.</summary>
    public void ShowProgress(WeaponParameters before, WeaponParameters after, float share)
    {
        var (from, to) = (BarLengths(before), BarLengths(after));
        power.Set(Between(from.Power, to.Power), to.Power, -1);
        clip.Set(Between(from.Clip, to.Clip), to.Clip, -1);
        fireRate.Set(Between(from.Rate, to.Rate), to.Rate, -1);
        reload.Set(Between(from.Reload, to.Reload), to.Reload, -1);

        float Between(float a, float b) => a + (b - a) * share;
    }

    sealed class Bar : Stack
    {
        const float NameWidth = 88;
        readonly ProgressBar now = new(Theme.Progress, default), next = new(Theme.Armour, Theme.BarTrack);
        readonly Element mark = new Box(new(Colour.White, 0, 1));

        public Bar(string name) : base(across: true, gap: 0)
        {
            Align = .5f;
            this.With(Ui.Text(name, 15, Theme.MutedText).Sized(NameWidth, 0),
                new Element { Size = new(0, 16), Grow = 1 }.With(next.Across(.5f, 0, 8), now.Across(.5f, 0, 8), mark));
        }

        public void Set(float share, float improved, float other)
        {
            (now.Progress, next.Progress) = (share, improved);
            mark.Active = other >= 0;
            mark.At(Math.Clamp(other, 0, 1), .5f, 0, 0, 3, 16);
        }
    }
}
