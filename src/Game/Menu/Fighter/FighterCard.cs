using Engine.Interface;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu;

/// <summary>A character in the list, with portrait, name and either the price or a tick if equipped.</summary>
sealed class FighterCard : Button
{
    public const float Wide = 118, High = 132;
    const float Words = 34;

    readonly Element face = new Element().Fill(2, 2, 2, Words);
    readonly Element price, worn = new Picture("done", Theme.Teal).At(1, 0, -9, 9, 17, 17);
    Outfit shown;

    public FighterCard(Character character, Action<FighterCard> chosen) : base(Theme.Card)
    {
        Character = character;
        Name = character.Name;
        Clicked += () => chosen(this);
        this.With(face, Ui.Text(character.Name, 15, weight: Weight.Bold).At(0, 1, 9, -8),
            price = MenuUi.Amount("diamond", $"{character.PlayerPrice}", 13, Theme.Soft).At(1, 0, -8, 8), worn);
    }

    public Character Character { get; }

    public void Refresh(bool chosen)
    {
        Style = chosen ? Theme.CardChosen : Theme.Card;
        price.Active = !CharacterShop.Owns(Character);
        worn.Active = CharacterShop.IsEquipped(Character);
    }

    /// <summary>Renders a new portrait if the outfit has changed. Returns true if it did.</summary>
    public bool ShowFace()
    {
        var outfit = CharacterShop.OutfitOf(Character);
        if (outfit == shown) return false;
        shown = outfit;
        foreach (var old in face.Children) old.Destroy();
        face.Add(new Portrait(outfit, new(Wide - 4, High - Words - 2), shows: 1.8f, about: 3.08f).Fill());
        return true;
    }
}
