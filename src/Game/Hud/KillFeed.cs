using Engine;
using Engine.Interface;
using Game.Interface;
using Game.Modes;
using Game.Player;

namespace Game.Hud;

/// <summary>The kill feed: killer, victim and weapon. While all lines are in use, further deaths aren't shown.</summary>
public sealed class KillFeed : HudPart
{
    const int Lines = 5;
    const float ShownFor = 1;

    readonly Entry[] entries = [.. Enumerable.Range(0, Lines).Select(_ => new Entry())];
    protected override Element Layout() => new Stack(gap: 4) { Align = 1 }.At(1, 0, -Margin, Margin).With(entries);

    internal override bool DimsWhileAiming => true;

    /// <summary>With touch, it is below the buttons, and in portrait windows below the messages.</summary>
    internal override void Arrange(bool isTouch, bool isPortrait) =>
        ((Element)Object).Offset = new(-Margin, isPortrait ? 204 : isTouch ? 78 : Margin);

    protected override void Begin() => PlayerLife.AnyPlayerDied += AddEntry;
    protected override void OnDestroyed() => PlayerLife.AnyPlayerDied -= AddEntry;

    void AddEntry(DeathNotice death)
    {
        if (death.WeaponId < 0) return;
        foreach (var entry in entries)
        {
            if (entry.Active) continue;
            entry.SiblingIndex = Lines - 1;                        // newest at the bottom
            entry.Show(death);
            Run(Hide(entry));
            return;
        }
    }

    static IEnumerator<Wait> Hide(Entry entry)
    {
        yield return Wait.Seconds(ShownFor);
        World.Tweens.Start(.25f, t => entry.Alpha = 1 - t, entry).OnComplete(() => entry.Active = false);
    }

    sealed class Entry : Box
    {
        static readonly BoxStyle plain = Theme.HudPanel with { Radius = 7 }, mine = plain with { Border = Theme.Gold, BorderWidth = 1.6f };

        readonly Label killer = NameLabel(), victim = NameLabel();
        readonly Picture gun = new(), headShot = new("headshot", Theme.Gold);

        public Entry() =>
            this.Hidden()
            .With(new Stack(across: true, gap: 9, edge: 4) { Align = .5f }.Fill(6, 0, 6, 0)
                .With(killer, gun.Sized(44, 20), headShot.Sized(18, 18), victim));

        static Label NameLabel() => Ui.Text("", Theme.Small + .5f, weight: Weight.Bold);

        protected override bool DependsOnChildren => true;
        protected override System.Numerics.Vector2 Measure() => new(((Element)Children[0]).DesiredSize.X + 12, 28);

        public void Show(in DeathNotice death)
        {
            ShowName(killer, death.Killer);
            ShowName(victim, death.Victim);
            killer.Active = death.Killer.Exists();
            gun.Sprite = WeaponIcon(death.WeaponId);
            headShot.Active = death.IsHeadShot;
            Style = IsMe(death.Killer) || IsMe(death.Victim) ? mine : plain;
            Alpha = 1;
            Active = true;
        }

        static bool IsMe(PlayerManager? player) => player.Exists() && player.IsLocalPlayer();

        static void ShowName(Label label, PlayerManager? player)
        {
            if (!player.Exists()) return;
            label.Set(player.PlayerId.ShortName);
            bool isFriend = IsMe(player) || player.IsLocalTeammate;
            label.TextColour = isFriend ? Theme.Friend : MatchSettings.Current.Mode.HasTeams ? Theme.Enemy : Theme.Text;
        }
    }
}
