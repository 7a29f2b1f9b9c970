using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>One item of a gift: picture, amount and name.</summary>
readonly record struct GiftItem(string Picture, string Amount, string Name = "");

/// <summary>Displays gifts, both in calendar cells and in windows.</summary>
static class GiftView
{
    const string UpgradeIcon = "upgrade";

    public static IEnumerable<GiftItem> ItemsOf(Gift gift)
    {
        if (gift.Gun is { } gun)
            yield return new($"GunImage/{gun}", gift.GunMinutes > 0 ? TimeOf(gift.GunMinutes) : "",
                WeaponTable.Instance.Get(gun).Name);
        foreach (var item in ItemsOf(gift.Money)) yield return item;
        foreach (var (id, count) in gift.Supplies)
            if (Supplies.Current.Of(id)?.Kind is { } kind) yield return new(kind.Icon, $"{count}", kind.Plural);
        if (gift.FreeUpgrades > 0)
            yield return new(UpgradeIcon, $"{gift.FreeUpgrades}", gift.FreeUpgrades == 1 ? "Free upgrade" : "Free upgrades");
        if (gift.DoubleExperienceMinutes > 0) yield return new("xp", TimeOf(gift.DoubleExperienceMinutes), "Double XP");
    }

    public static IEnumerable<GiftItem> ItemsOf(Reward money)
    {
        if (money.Cash > 0) yield return new("cash", Texts.Number(money.Cash), "Cash");
        if (money.Gold > 0) yield return new("gold", Texts.Number(money.Gold), "Gold");
        if (money.Diamond > 0) yield return new("diamond", Texts.Number(money.Diamond), money.Diamond == 1 ? "Diamond" : "Diamonds");
        if (money.Xp > 0) yield return new("xp", Texts.Number(money.Xp), "XP");
    }

    /// <summary>
    /// Creates the picture of an item. Consumables use icons that take on the given colour, other items have their own colours.
    /// </summary>
    public static Picture PictureOf(string picture, uint colour) =>
        new(picture, picture == UpgradeIcon || Supplies.Current.All.Any(supply => supply.Kind.Icon == picture) ? colour : Theme.Text);

    static string TimeOf(int minutes) =>
        minutes < 60 ? Texts.Of("{[VALUE]} min", new(minutes)) : Texts.Of("{[VALUE]} h", new(minutes / 60));
}
