using Engine.Drawing;
using Engine.Interface;
using Game.Interface;
using Game.Match;
using Game.Player;

namespace Game.Hud;

/// <summary>One player's row on a scoreboard, and the heading above such rows.</summary>
public sealed class ScoreboardPlayer : Box
{
    const float RankWidth = 46, NameWidth = 168, CountWidth = 52, EventWidth = 48, Height = 40;

    /// <summary>The events in the order of their columns.</summary>
    static readonly Accomplishment[] events =
    [
        Accomplishment.GrenadeKill, Accomplishment.SoundWaveKill, Accomplishment.LongShot, Accomplishment.Revenge, Accomplishment.MeleeKill,
        Accomplishment.Survivor,
        Accomplishment.DoubleKill, Accomplishment.TripleKill, Accomplishment.MultiKill, Accomplishment.UltraKill,
        Accomplishment.KillingSpree, Accomplishment.BloodThirsty,
        Accomplishment.Rampage, Accomplishment.Dominating, Accomplishment.Unstoppable, Accomplishment.GodLike,
    ];

    static readonly uint[] medals = [Theme.Gold, Colour.Hex(0xd3dde8), Colour.Hex(0xd99a62)];
    static readonly Look other = Theme.Row, mine = new(Colour.Hex(0x2f7bf0, .55f), Colour.Hex(0x2359b4, .55f), 9, Colour.White, 1.6f);

    readonly Label rank = Number(Theme.Normal), name = Ui.Text("", Theme.Normal, weight: Weight.Bold), kills = Number(Theme.Large),
        deaths = Number(Theme.Normal), headShots = Number(Theme.Normal);
    readonly Label[] counts = [.. events.Select(_ => Number(Theme.Small))];
    readonly Box medal = new(new(Theme.Gold, 0, 14));

    public ScoreboardPlayer()
    {
        Size = new(0, Height);
        var cells = Cells()
            .With(new Element().Sized(RankWidth, 0).With(medal.At(.5f, .5f, width: 28, height: 28), rank.Fill()), name.Sized(NameWidth, 0),
            deaths.Sized(CountWidth, 0), kills.Sized(CountWidth, 0), headShots.Sized(CountWidth, 0));
        foreach (var count in counts) cells.Add(count.Sized(EventWidth, 0));
        Add(cells);
    }

    static Stack Cells() => new Stack(across: true, gap: 0, edge: 0).Fill(8, 0, 8, 0);
    static Label Number(float size) => Ui.Text("", size, weight: Weight.Bold, align: .5f);

    /// <param name="title">Who they are.</param>
    public static Element Heading(string title)
    {
        static Element Icon(string sprite, float width, float side = 24) =>
            new Element().Sized(width, 0).With(new Picture(sprite, Theme.Soft).At(.5f, .5f, width: side, height: side));
        var cells = Cells()
            .With(new Element().Sized(RankWidth, 0), Ui.Text(title, Theme.Small, Theme.Gold, Weight.Bold).Sized(NameWidth, 0),
            Icon("map/dead", CountWidth, 16), Icon("skull", CountWidth), Icon("headshot", CountWidth));
        foreach (var one in events) cells.Add(Icon("UI/" + GamePlayEventSync.TitleOf(one), EventWidth, 30));
        return new Element { Size = new(0, 36) }.With(cells);
    }

    public void Show(PlayerManager player, int place)
    {
        Look = player.IsLocalPlayer() ? mine : other;
        medal.Active = place <= medals.Length;
        if (medal.Active) medal.Look = medal.Look with { Top = medals[place - 1] };
        rank.Ink = medal.Active ? Colour.Hex(0x1a2434) : Theme.Soft;
        rank.Set($"{place}");
        name.Set(player.PlayerId.PlayerName);
        var done = player.PlayerMissionProgress;
        kills.Set($"{done.NoOfKills}");
        deaths.Set($"{done.NoOfDeaths}");
        headShots.Set($"{done.NoOfHeadShots}");
        for (int i = 0; i < events.Length; i++)
        {
            int count = player.GamePlayEventSync[events[i]];
            counts[i].Set($"{count}");
            counts[i].Ink = count > 0 ? Theme.Gold : Colour.WithAlpha(Theme.Faint, .45f);
        }
        Active = true;
    }
}
