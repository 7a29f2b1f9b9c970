using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Interface;
using Game.Match;
using Game.Player;

namespace Game.Hud;

/// <summary>How every round ends: who was best, whether one has won, and when the next begins.</summary>
public sealed class ScoreboardPanel : HudPart
{
    readonly Label headline = Ui.Heading("", 44), restart = Ui.Text("", Theme.Large, Theme.Soft, Weight.Bold, 1);
    readonly Stack list = new(gap: 5), second = new(gap: 5);
    Element lists = null!;

    public override bool TakesKeys => true;

    protected override Element Layout() => new Element().Fill().With(
        new Box(Theme.Veil) { TakesPointer = true }.Fill(),
        new Box(Theme.Glass).At(.5f, .5f, width: 1020, height: 620).With(
            headline.At(0, 0, 34, 20, 600, 56), restart.At(1, 0, -34, 32, 300, 34),
            lists = new Stack(across: true, gap: 22).Fill(34, 92, 34, 24).With(list.Growing(), second.Growing())));

    protected override void Begin()
    {
        Match.WinMission += Open;
        GameManager.GameRestart += Close;
    }

    void Open(bool won)
    {
        headline.Set(won ? "VICTORY" : "ROUND COMPLETE");
        headline.Ink = won ? Theme.Gold : Theme.Ink;
        bool teams = GameModeManager.Instance!.Rules.HasTeams && TeamManager.Instance is not null;
        second.Active = teams;
        if (teams)
        {
            Fill(list, TeamManager.Instance!.GetWinningTeamPlayers(), "WINNING TEAM");
            Fill(second, TeamManager.Instance!.GetLosingTeamPlayers(), "OTHER TEAM");
        }
        else Fill(list, Match.Ranking(), "PLAYER");
        Show();
        ((Element)Object).Fade(0, 1, .3f);
    }

    void Fill(Stack rows, List<PlayerManager> players, string title)
    {
        foreach (var old in rows.Children) old.Destroy();
        players.Sort(PlayerRanking.Compare);
        rows.Add(Row(new(0), Ui.Text("#", Theme.Small, Theme.Faint), Ui.Text(title, Theme.Small, Theme.Faint), "KILLS", "DEATHS", "HEADS", Theme.Faint, 24));
        for (int i = 0; i < players.Count; i++)
        {
            var (player, progress) = (players[i], players[i].PlayerMissionProgress);
            bool own = player == Player;
            uint medal = i switch { 0 => Theme.Gold, 1 => Colour.Hex(0xd3dce8), 2 => Colour.Hex(0xe09a62), _ => Theme.Faint };
            var look = own ? Theme.Row with { Top = Colour.Hex(0x2f7bf0, .34f), Border = Theme.Blue, BorderWidth = 1.6f } : Theme.Row;
            rows.Add(Row(look, Ui.Text($"{i + 1}", Theme.Large, medal, Weight.Black), Ui.Text(player.PlayerId.PlayerName, Theme.Normal, own ? Theme.Gold : null, Weight.Bold),
                $"{progress.NoOfKills}", $"{progress.NoOfDeaths}", $"{progress.NoOfHeadShots}", Theme.Ink, 50));
        }
    }

    static Element Row(Look look, Label rank, Label name, string kills, string deaths, string heads, uint ink, float height)
    {
        Label Number(string text) => Ui.Text(text, height > 30 ? Theme.Large : Theme.Small, ink, Weight.Bold, .5f).Sized(74, 0);
        return new Box(look) { Size = new(0, height) }.With(new Stack(across: true, gap: 4, edge: 4) { Align = .5f }.Fill().With(
            Ui.Space(8), rank.Sized(34, 0), name.Growing(), Number(kills), Number(deaths), Number(heads)));
    }

    protected override void OnFrame() => restart.Set($"Next round in {Match.SecondsToNextRound}");
}
