using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Interface;

namespace Game.Menu.Account;

/// <summary>Asks whether a player who was set aside and the active one are the same person. Closing it changes nothing.</summary>
public sealed class MergePopup(PlayerProfile other) : Popup
{
    static DataManager Data => DataManager.Instance!;

    protected override Element Layout() => Ui.Window("Merge both players?", 620, Close,
        new Stack(across: true, gap: 12).With(Card(Data.Players.Active, "Playing now"), Card(other, "Set aside")),
        Ui.Paragraph("Merging adds up money, kills and experience, and keeps everything that either owns. It can't be undone. "
            + "Friends stay with their account."),
        Ui.Space(4),
        Ui.Row(Ui.Button("Keep separate", Close, height: 50).Growing(), Ui.Button("Merge", Merge, height: 50).Growing()));

    static Element Card(PlayerProfile profile, string caption)
    {
        var player = Data.Players.SummaryOf(profile);
        var rows = new Stack(gap: 6).Fill(16, 14, 16, 14).With(MenuUi.Caption(caption),
            new Label(player.Name, Theme.Large, Weight.Black) { Shrinks = true });
        foreach (var (name, value) in new[] { ("Level", player.Level), ("Kills", player.Kills), ("Guns", player.Guns) })
            rows.Add(new Stack(across: true).With(Ui.Text(name, colour: Theme.MutedText).Growing(),
                new Label(Texts.Number(value), Theme.Normal, Weight.Bold)));
        return new Box(Theme.Row) { Size = new(0, 168) }.With(rows).Growing();
    }

    void Merge()
    {
        Close();
        if (Data.Players.Others.Contains(other)) Data.Players.MergeWith(other);
    }
}
