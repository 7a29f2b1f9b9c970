using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu;

/// <summary>A gun to choose: its picture, its name, and whether one has it.</summary>
sealed class GunCard : Button
{
    readonly Picture picture, state = new();
    readonly Label level = Ui.Text("", Theme.Small, Theme.Soft, Weight.Bold);

    public GunCard(WeaponUpgradeData gun, Action<GunCard> chosen) : base(Theme.Tab)
    {
        Gun = gun;
        Name = gun.Name;
        Clicked += () => chosen(this);
        this.With(picture = new Picture($"GunImage/{gun.WeaponId}").Fill(16, 10, 16, 30),
            Ui.Text(Texts.Of(gun.Name), Theme.Small, weight: Weight.Bold).At(0, 1, 12, -8),
            state.At(1, 0, -8, 8, 18, 18), level.At(1, 0, -30, 8));
    }

    public WeaponUpgradeData Gun { get; }

    public void Refresh(bool chosen)
    {
        Looks = chosen ? Theme.Chosen : Theme.Tab;
        int id = Gun.WeaponId;
        bool locked = GunShop.Instance!.OffersFor(id).HasFlag(GunOffers.Locked), owned = GunShop.IsOwned(id);
        state.Sprite = locked ? "lock" : GunShop.IsEquipped(id) ? "star" : GunShop.IsRented(id) ? "clock" : "";
        state.Tint = GunShop.IsEquipped(id) ? Theme.Gold : Theme.Soft;
        level.Set(locked ? $"{Gun.FixedLevel}" : "");
        picture.Tint = Engine.Drawing.Colour.WithAlpha(Theme.Ink, locked ? .65f : owned ? 1 : .8f);
    }
}

/// <summary>What a gun can do, and behind it what its next upgrade would bring.</summary>
sealed class GunBars : Stack
{
    readonly Line power = new("Power"), clip = new("Clip"), fireRate = new("Fire rate"), reload = new("Reload");

    public GunBars() : base(gap: 9) => this.With(power, clip, fireRate, reload);

    public void Show(GunWeaponUpgrader gun)
    {
        var (now, next, last) = (gun.GetCurrentLevelUpgradeParameters(), gun.GetNextUpgradeParameters(),
            gun.GetLastLevelUpgradeParameters());
        const float power = Core.DataManager.KillTimeAbsolute, rate = Core.DataManager.FireRateAbsolute,
            reload = Core.DataManager.ReloadSpeedAbsolute;
        this.power.Set((power - now.KillTime) / power, (power - next.KillTime) / power);
        clip.Set(now.Clipsize / (float)last.Clipsize, next.Clipsize / (float)last.Clipsize);
        fireRate.Set(now.FireRate / rate, next.FireRate / rate);
        this.reload.Set(now.ReloadSpeed / reload, next.ReloadSpeed / reload);
    }

    sealed class Line : Stack
    {
        readonly Bar now = new(Theme.Progress, default), next = new(Theme.Armour, Theme.BarGround);

        public Line(string name) : base(across: true, gap: 10)
        {
            Align = .5f;
            this.With(Ui.Text(name, Theme.Small, Theme.Soft).Sized(74, 0),
                new Element { Size = new(0, 11), Grow = 1 }.With(next.Fill(), now.Fill()));
        }

        public void Set(float share, float improved) => (now.Share, next.Share) = (share, improved);
    }
}
