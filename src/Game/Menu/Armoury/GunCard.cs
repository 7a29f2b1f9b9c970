using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// A gun in the list, with an icon for its state: a tick if equipped, upgrade dots if owned, a clock if rented, a coin if for sale, a
/// gift if only given away, or a lock with the required level.
/// </summary>
sealed class GunCard : Button
{
    readonly Picture picture, state = new(), sign = new();
    readonly Label number = Ui.Text("", Theme.Small, Theme.Faint, Weight.Bold);
    readonly Stack corner = new(across: true, gap: 6) { Align = .5f };
    Element? pips;
    int shownLevel;

    public GunCard(WeaponData gun, Action<GunCard> chosen) : base(Theme.Card)
    {
        Gun = gun;
        Name = gun.Name;
        Clicked += () => chosen(this);
        this.With(picture = new Picture($"GunImage/{gun.WeaponId}").Fill(14, 6, 14, 30),
            new Label(Texts.Of(gun.Name), Theme.Small, Weight.Bold).At(0, 1, 10, -7),
            corner.At(1, 1, -10, -8).With(sign.Sized(17, 17), number), state.At(1, 0, -8, 8, 18, 18));
    }

    public WeaponData Gun { get; }

    public void Refresh(bool chosen)
    {
        Style = chosen ? Theme.CardChosen : Theme.Card;
        var gun = new OwnedWeapon(Gun.WeaponId);
        bool owned = GunShop.IsOwned(gun.GunId), used = Gun.WeaponCategory == WeaponCategory.Explosive, given = GunShop.IsGift(gun.GunId),
            locked = GunShop.Instance!.OffersFor(gun.GunId).HasFlag(GunOffers.Locked) && !given;
        state.Sprite = GunShop.IsEquipped(gun.GunId) ? "done" : GunShop.IsRented(gun.GunId) ? "clock" : "";
        state.Tint = GunShop.IsEquipped(gun.GunId) ? Theme.Teal : Theme.Soft;
        picture.Tint = Colour.WithAlpha(Theme.Ink, locked ? .45f : 1);
        (sign.Active, sign.Sprite) = (!owned && !used, given ? "gift" : locked ? "lock" : "cash");
        sign.Tint = locked ? Theme.Faint : Theme.Ink;
        number.Active = locked || used;
        if (used) number.Set($"x {gun.Ammo}"); else number.Set($"{Gun.FixedLevel}");
        ShowUpgrades(owned && !used ? gun.UpgradeLevel + 1 : -1);
    }

    void ShowUpgrades(int level)
    {
        if (pips.Exists() && level == shownLevel) return;
        pips.IfExists()?.Destroy();
        shownLevel = level;
        if (level >= 0 && Gun.Upgrades.Length > 0) pips = corner.Add(MenuUi.Pips(level, Gun.Upgrades.Length, 7));
    }
}
