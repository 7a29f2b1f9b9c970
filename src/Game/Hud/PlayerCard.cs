using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>Who one is, and how much health and armour is left.</summary>
public sealed class PlayerCard : HudPart
{
    const float Low = 30;

    readonly Label name = Ui.Text("", Theme.Normal, weight: Weight.Bold), number = Ui.Text("", Theme.Large, weight: Weight.Black, align: 1);
    readonly Bar health = new(Theme.Health, Theme.BarGround), armour = new(Theme.Armour, Theme.BarGround);
    readonly Box card = new(Theme.Chip), alarm = new(new(0, Radius: 11, Border: Theme.Danger, BorderWidth: 3, Shadow: 14));

    readonly HurtEdge edge = new();

    protected override Element Layout() => new Element().Fill().With(edge.Fill(), card.At(0, 1, 16, -16, 286, 68).With(
        new Box(new(Theme.Blue, Colour.Hex(0x1d4fae), 9, Colour.White, 1.6f)).At(0, .5f, 8, 0, 52, 52).With(new Picture("person").Fill(9)),
        name.At(0, 0, 72, 7),
        number.At(1, 0, -12, 3),
        health.Across(0, 33, 13, 72, 12),
        armour.Across(0, 51, 8, 72, 12),
        alarm.Fill().Faded(0)));

    protected override void Begin()
    {
        name.Set(Player.PlayerId.PlayerName);
        Player.PlayerHealth.HealthValueChanged += hit =>
        {
            if (hit) edge.Hit();
            ShowHealth();
        };
        Player.PlayerHealth.KevlarHealthValueChanged += ShowHealth;
        ShowHealth();
    }

    void ShowHealth()
    {
        var state = Player.PlayerHealth;
        float left = state.Health;
        number.Set($"{MathF.Ceiling(left):0}");
        (health.Share, armour.Share) = (left / 100, state.KevlarHealth / 100);
        health.Full = left <= Low ? Theme.HealthLow : Theme.Health;
        number.Ink = left <= Low ? Theme.Danger : Theme.Ink;
        edge.Least = Math.Clamp((35 - left) / 35, 0, 1) * .55f;
    }

    protected override void OnFrame() =>
        alarm.Alpha = Player.PlayerHealth.Health <= Low ? .35f + .35f * MathF.Sin((float)World.RealTime * 7) : 0;

    /// <summary>The edges of the screen redden: short at a hit, lasting when little health is left.</summary>
    sealed class HurtEdge : Element
    {
        float strength;

        public float Least { get; set; }

        public void Hit() => strength = Math.Min(1, strength + .45f);

        protected override void Draw(DrawList list)
        {
            strength = Math.Max(0, strength - Engine.World.Current.RealFrameTime * 1.6f);
            list.Sprite(Area, "hurt", Colour.WithAlpha(Colour.White, Math.Max(strength * .8f, Least)));
        }
    }
}
