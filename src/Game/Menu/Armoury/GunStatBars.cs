using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;

namespace Game.Menu.Armoury;

/// <summary>What decides duels, as bars: current values, the next upgrade in light blue, and another gun as a white mark.</summary>
sealed class GunStatBars : Stack
{
    /// <summary>
    /// Name and length of each bar from 0 to 1, on the same scale for all guns. A shorter time to kill or to reload the whole magazine
    /// gives a longer bar. Root and logarithm keep differences between accurate guns and between small magazines visible.
    /// </summary>
    internal static readonly (string Name, Func<WeaponParameters, float> Length)[] Stats =
    [
        ("Power", static p => 1 - p.AverageKillTime / GameBalance.LongestKillTime),
        ("Accuracy", static p => 1 - MathF.Sqrt(p.AimSpread / GameBalance.LargestSpread)),
        ("Magazine", static p => MathF.Log(1 + p.ClipSize) / MathF.Log(1 + GameBalance.LargestClip)),
        ("Reload", static p => 1 - p.ReloadTime / GameBalance.LongestReload),
    ];

    readonly Bar[] bars = [.. Stats.Select(static stat => new Bar(stat.Name))];

    public GunStatBars() : base(gap: 11) => this.With(bars);

    public void Show(WeaponParameters now, WeaponParameters next, WeaponParameters? other)
    {
        for (int i = 0; i < bars.Length; i++)
        {
            var length = Stats[i].Length;
            bars[i].Active = i == 0 || now.CanReload;             // melee weapons have only the first
            bars[i].Set(length(now), length(next), other is not null && (i == 0 || other.CanReload) ? length(other) : -1);
        }
    }

    /// <summary>Shows an animation step from the old stats to the new ones.</summary>
    public void ShowProgress(WeaponParameters before, WeaponParameters after, float share)
    {
        for (int i = 0; i < bars.Length; i++)
        {
            var (from, to) = (Stats[i].Length(before), Stats[i].Length(after));
            bars[i].Set(from + (to - from) * share, to, -1);
        }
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
