using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>Health and armour in the lower left corner, and the red edge of one who is badly hurt.</summary>
public sealed class HealthShower : HudPart
{
    readonly Bar health = new(Theme.Health, Theme.BarGround), armour = new(Theme.Armour, Theme.BarGround);
    readonly Label number = Ui.Over("100", 30, weight: Weight.Black, align: 0);
    readonly HurtEdge edge = new();

    protected override Element Layout() => new Element().Fill().With(
        edge.Fill(),
        new Box(Theme.Chip).At(0, 1, 22, -22, 296, 74).With(
            new Picture("health", Theme.Green).At(0, .5f, 14, 0, 28, 28),
            number.At(0, .5f, 52, -1, 66, 40),
            health.At(0, .5f, 124, 8, 156, 18),
            new Picture("armour", Theme.Soft).At(0, .5f, 124, -16, 14, 14),
            armour.At(0, .5f, 144, -16, 136, 9)));

    protected override void Begin()
    {
        Player.PlayerHealth.HealthValueChanged += hit => { if (hit) edge.Hit(); Update(); };
        Player.PlayerHealth.KevlarHealthValueChanged += Update;
        Update();
    }

    void Update()
    {
        float left = Player.PlayerHealth.Health;
        health.Share = left / 100;
        health.Full = left < 30 ? Theme.HealthLow : Theme.Health;
        number.Set($"{(int)MathF.Ceiling(left)}");
        number.Ink = left < 30 ? Theme.Danger : Theme.Ink;
        armour.Share = Player.PlayerHealth.KevlarHealth / 100;
        edge.Least = Math.Clamp((35 - left) / 35, 0, 1) * .55f;
    }

    /// <summary>Red light from above and below: short at a hit, lasting when little health is left.</summary>
    sealed class HurtEdge : Element
    {
        float strength;

        public float Least { get; set; }

        public void Hit() => strength = Math.Min(1, strength + .45f);

        protected override void Draw(DrawList list)
        {
            strength = Math.Max(0, strength - Engine.World.Current.RealFrameTime * 1.6f);
            float alpha = Math.Max(strength * .6f, Least);
            if (alpha < .01f) return;
            uint red = Colour.Hex(0xb3160c, alpha), clear = Colour.Hex(0xb3160c, 0);
            float high = Area.Height * .26f;
            list.Box(Area with { Height = high }, new(red, clear));
            list.Box(Area with { Y = Area.Y + Area.Height - high, Height = high }, new(clear, red));
        }
    }
}
