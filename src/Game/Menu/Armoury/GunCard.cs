using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Armoury;

/// <summary>
/// A gun in the list, with its state: a tick if equipped, upgrade dots if owned, a clock if rented, the price if for sale, a gift if only
/// given away, or a lock with the required level.
/// </summary>
sealed class GunCard : Button
{
    readonly Picture picture, equippedIcon = new(), statusIcon = new();
    readonly Label number = Ui.Text("", Theme.Small, Theme.FaintText, Weight.Bold);
    readonly Stack corner = new(across: true, gap: 6) { Align = .5f };
    Element? upgradeDots;
    int shownLevel;

    public GunCard(WeaponData gun, Action<GunCard> select) : base(Theme.Card)
    {
        Gun = gun;
        Name = gun.Name;
        Clicked += () => select(this);
        this.With(picture = new Picture($"GunImage/{gun.WeaponId}").Fill(14, 6, 14, 30),
            new Stack(across: true, gap: 6) { Align = .5f }.Across(1, -7, 18, 10, 10).With(
                new Label(Texts.Of(gun.Name), Theme.Small, Weight.Bold) { Grow = 1, Shrinks = true },
                corner.With(statusIcon.Sized(17, 17), number)), equippedIcon.At(1, 0, -8, 8, 18, 18));
    }

    public WeaponData Gun { get; }

    public void Refresh(bool isSelected)
    {
        Style = isSelected ? Theme.SelectedCard : Theme.Card;
        var gun = new OwnedWeapon(Gun.WeaponId);
        bool isOwned = GunShop.IsOwned(gun.GunId), isConsumable = Gun.WeaponCategory == WeaponCategory.Explosive,
            isGift = GunShop.IsGift(gun.GunId),
            isLocked = GunShop.Instance!.OffersFor(gun.GunId).HasFlag(GunOffers.Locked) && !isGift;
        equippedIcon.Sprite = GunShop.IsEquipped(gun.GunId) ? "done" : GunShop.IsRented(gun.GunId) ? "clock" : "";
        equippedIcon.Tint = GunShop.IsEquipped(gun.GunId) ? Theme.Teal : Theme.MutedText;
        picture.Tint = Colour.WithAlpha(Theme.Text, isLocked ? .45f : 1);
        (statusIcon.Active, statusIcon.Sprite) = (!isOwned && !isConsumable, isGift ? "gift" : isLocked ? "lock" : "cash");
        statusIcon.Tint = isLocked ? Theme.FaintText : Theme.Text;
        number.Active = isConsumable || !isOwned && !isGift;
        if (isConsumable) number.Set($"x {gun.Ammo}");
        else if (isLocked) number.Set($"{Gun.RequiredLevel}");
        else number.Set($"{Gun.UnlockPrice:#,0}");
        ShowUpgrades(isOwned && !isConsumable ? gun.UpgradeLevel + 1 : -1);
    }

    void ShowUpgrades(int level)
    {
        if (upgradeDots.Exists() && level == shownLevel) return;
        upgradeDots.IfExists()?.Destroy();
        shownLevel = level;
        if (level >= 0 && Gun.Upgrades.Length > 0) upgradeDots = corner.Add(MenuUi.StepDots(level, Gun.Upgrades.Length, 5));
    }
}
