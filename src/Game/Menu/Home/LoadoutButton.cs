using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Home;

/// <summary>The player's loadout: two guns with their upgrades, explosives and medkits.</summary>
sealed class LoadoutButton : Button
{
    readonly Stack guns = new(gap: 8), supplies = new(across: true, gap: 14) { Align = .5f };

    public LoadoutButton() : base(Theme.Card, static () => MainMenuManager.Instance!.Go(MenuSection.Armoury)) =>
        this.With(new Stack(gap: 8, edge: 14).Fill().With(MenuUi.Caption("LOADOUT"), guns, supplies));

    public void Refresh()
    {
        foreach (var old in guns.Children) old.Destroy();
        foreach (var old in supplies.Children) old.Destroy();
        var record = DataManager.Instance!.GameData;
        guns.With(Gun(record.EquippedPrimaryGunId), Gun(record.EquippedSecondaryGunId));
        foreach (int id in (ReadOnlySpan<int>)[WeaponIds.Grenade, WeaponIds.SmokeGrenade, WeaponIds.Medkit])
            if (Supplies.Current.Of(id) is { } supply) supplies.Add(MenuUi.Amount(supply.Kind.Icon, $"{supply.Owned}", 15));
    }

    static Stack Gun(int id)
    {
        var gun = new OwnedWeapon(id);
        var name = new Label(Texts.Of(gun.WeaponUpgradeData.Name), 15, Weight.Bold);
        return new Stack(across: true, gap: 10) { Align = .5f }.With(new Picture($"GunImage/{id}").Sized(88, 36),
            new Stack(gap: 5) { Grow = 1 }.With(name, MenuUi.StepDots(gun.UpgradeLevel + 1, gun.WeaponUpgradeData.Upgrades.Length, 14)));
    }
}
