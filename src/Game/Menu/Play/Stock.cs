using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu;

/// <summary>What one throws or heals with, to be bought one by one, and how much more experience a round brings.</summary>
sealed class Stock : Pane
{
    static readonly (string Icon, int Id)[] things = [("grenade", DataManager.GrenadeId), ("smoke", DataManager.SmokeBombId),
        ("flash", DataManager.FlashBombId), ("soundwave", DataManager.SoundWaveId), ("medkit", DataManager.MedkitId)];

    readonly Label[] counts = [.. things.Select(static _ => Ui.Text("", 17, weight: Weight.Bold))];
    readonly Label booster = Ui.Text("", Theme.Small, Theme.Soft);

    public Stock() : base(Theme.Ground, gap: 12, edge: 16)
    {
        var row = new Stack(across: true, gap: 8);
        foreach (var (i, (icon, id)) in things.Index())
        {
            int price = WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(id).AmmoPrice;
            row.Add(new Stack(gap: 8) { Grow = 1 }.With(
                new Stack(across: true, gap: 8) { Align = .5f }.With(new Picture(icon).Sized(24, 24), counts[i]),
                Kit.Price("", "cash", $"{price}", () => Buy(id), height: 38)));
        }
        this.With(Kit.Caption("YOUR SUPPLIES"), row,
            new Stack(across: true, gap: 8) { Align = .5f }.With(new Picture("xp").Sized(22, 22), booster));
    }

    void Buy(int id)
    {
        if (Supplies.Current.Of(id)!.Buy()) Refresh();
    }

    public void Refresh()
    {
        for (int i = 0; i < things.Length; i++) counts[i].Set($"x {new GunWeaponUpgrader(things[i].Id).Ammo}");
        var left = Boosts.DoubleExperienceLeft;
        booster.Set(left > TimeSpan.Zero ? $"+200 % {Texts.Of("experience")}, {GameClock.Text(left)}"
            : $"+150 % {Texts.Of("experience")}, {Texts.Of("Unlimited")}");
    }
}
