using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>One thing of a gift: its picture, how much of it, and what it is.</summary>
readonly record struct GiftPart(string Picture, string Amount, string Name = "");

/// <summary>How gifts look, in a calendar's cell and in a window.</summary>
static class GiftView
{
    public static IEnumerable<GiftPart> PartsOf(Gift gift)
    {
        if (gift.Gun is { } gun)
            yield return new($"GunImage/{gun}", gift.GunMinutes > 0 ? TimeOf(gift.GunMinutes) : "",
                WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(gun).Name);
        foreach (var part in PartsOf(gift.Money)) yield return part;
        foreach (var (id, count) in gift.Supplies)
            if (Supplies.Current.Of(id)?.Kind is { } kind) yield return new(kind.Icon, $"{count}", kind.Many);
        if (gift.FreeUpgrades > 0) yield return new("ammo", $"{gift.FreeUpgrades}", "Free upgrade");
        if (gift.DoubleExperienceMinutes > 0) yield return new("xp", TimeOf(gift.DoubleExperienceMinutes), "Double XP");
    }

    public static IEnumerable<GiftPart> PartsOf(Reward money)
    {
        if (money.Cash > 0) yield return new("cash", Texts.Number(money.Cash), "Cash");
        if (money.Gold > 0) yield return new("gold", Texts.Number(money.Gold), "Gold");
        if (money.Diamond > 0) yield return new("diamond", Texts.Number(money.Diamond), "Diamonds");
        if (money.Xp > 0) yield return new("xp", Texts.Number(money.Xp), "XP");
    }

    /// <summary>Pictures of things to use up are signs, which take the colour that they are shown in; all others have their own.</summary>
    public static Picture Show(string picture, uint ink) =>
        new(picture, picture == "ammo" || Supplies.Current.All.Any(supply => supply.Kind.Icon == picture) ? ink : Theme.Ink);

    static string TimeOf(int minutes) =>
        minutes < 60 ? Texts.Of("{[VALUE]} min", new(minutes)) : Texts.Of("{[VALUE]} h", new(minutes / 60));
}
