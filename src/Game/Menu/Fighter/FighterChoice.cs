using System.Numerics;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;

namespace Game.Menu;

/// <summary>The first start: with which of two one begins. <see cref="Take"/> puts him on.</summary>
public sealed class FighterChoice : Stack
{
    static readonly int[] offered = [1, 2];

    readonly Button[] cards;
    readonly Element[] ticks;
    int chosen = 1;

    public FighterChoice(float width = 380, float height = 355) : base(across: true, gap: 20)
    {
        ticks = [.. offered.Select(static _ => new Picture("done").At(1, 0, -16, 16, 22, 22))];
        cards = [.. offered.Select((id, i) => Card(PlayerCombinationsHolder.Instance.GetPlayer(id), i, new(width, height)))];
        this.With(cards);
        Choose(chosen);
    }

    Button Card(Players character, int i, Vector2 size) =>
        new Button(Theme.Card, () => Choose(i)) { Size = size }.Named(character.Name).With(
            new Portrait(new(character.PlayerCombinationId, character.DefaultTextureId), size - new Vector2(4), shows: 2.9f, about: 2.4f)
                .Fill(2, 2, 2, 2),
            new Box(new(Colour.Hex(0x0a1628, 0), Colour.Hex(0x0a1628, .92f), 9)).Across(1, -2, 150, 2, 2),
            new Stack(gap: 2).Across(1, -14, 0, 18, 18).With(Ui.Heading(character.Name, 26), new PerkRow(character.Functions[0])),
            ticks[i]);

    void Choose(int i)
    {
        chosen = i;
        for (int card = 0; card < cards.Length; card++)
            (cards[card].Looks, ticks[card].Active) = (card == i ? Theme.CardChosen : Theme.Card, card == i);
    }

    public void Take() => DataManager.Instance!.ChooseFirstCharacter(offered[chosen]);
}
