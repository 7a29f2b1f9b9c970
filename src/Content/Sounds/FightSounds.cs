using static Content.Sounds.SoundBook;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>What happens to fighters and around them.</summary>
static class FightSounds
{
    public static void Offer()
    {
        Hits();
        Blasts();
        Add("gate", 2.6f, w => w
            .Noise(Swell(.5f, 0, 2.1f), 60, 700, 3)
            .Tone(t => 58 + 4 * MathF.Sin(t * 21), Swell(.5f, 0, 2), .8f)
            .Grit(.3f, .05f, 1.9f, 70, 300, 3200, 9)
            .Noise(Fall(1.4f, .03f, 2), 60, Glide(3000, 300, 2))
            .Struck(2, .9f, .09f, 74, 131, 212, 377, 590)
            .In(new Room(1.2f, .3f, 2200), -18));
        Add("medkit", 1, w => w
            .Noise(Swell(.45f, 0, .22f), 1800, 7500)
            .Grit(.25f, .02f, .18f, 16, 1500, 7000)
            .Bell(.2f, .5f, 587)
            .Bell(.31f, .5f, 880)
            .In(Soft, -21));
        Add("pickup", .6f, w => w
            .Struck(0, .5f, .018f, 640, 1190, 2050, 3480)
            .Noise(Fall(.3f, .005f), 900, 7000)
            .Bell(.05f, .32f, 880)
            .Bell(.11f, .32f, 1175)
            .In(Soft, -22));
        Add("wind", 9, w => w
            .Noise(t => .5f + .32f * MathF.Sin(t * MathF.Tau / 9) * MathF.Sin(t * MathF.Tau / 4.5f + 1), 90,
                t => 480 + 230 * MathF.Sin(t * MathF.Tau / 4.5f))
            .Loop(-36));
    }

    static readonly Room Soft = new(.8f, .16f, 5000, .01f);

    static void Hits()
    {
        Add("hit", .14f, w => w
            .Noise(Fall(.8f, .0035f), 1800, 12000)
            .Struck(0, .5f, .018f, 1320, 2210, 3760)
            .Tone(Glide(420, 190, .008f), Fall(.5f, .014f))
            .At(-20));
        Add("hit/head", .45f, w => w
            .Noise(Fall(1, .004f), 1500, 13000)
            .Struck(0, .55f, .075f, 1865, 2794, 4690, 7040)
            .Tone(Glide(500, 170, .01f), Fall(.7f, .02f))
            .At(-18.5f));
        Add("Kill sound", .8f, w => w
            .Tone(Glide(230, 78, .02f), Fall(.9f, .07f))
            .Noise(Fall(.5f, .006f), 900, 8000)
            .Bell(.015f, .45f, 659)
            .Bell(.09f, .5f, 988)
            .In(Soft, -18.5f));
        Add("hurt", .3f, w => w
            .Tone(Glide(260, 96, .018f), Fall(.8f, .04f), .4f)
            .Noise(Fall(1.6f, .022f), 240, Glide(3400, 700, .02f))
            .Drive(1.3f)
            .At(-17));
        Add("death", 1.1f, w => w
            .Tone(Glide(200, 76, .03f), Fall(.7f, .07f), .4f)
            .Noise(Fall(1.4f, .03f), 200, 2200)
            .Cloth(.12f, .3f, .35f)
            .Tone(Glide(130, 62, .02f), Fall(.8f, .05f, .42f))
            .Noise(Fall(1.3f, .03f, .42f), 160, 1900, 8)
            .Grit(.5f, .42f, .3f, 16, 500, 3600)
            .At(-19));
        Add("impact/stone", .34f, w => w
            .Noise(Fall(1.2f, .005f), 700, 9000)
            .Struck(0, .3f, .01f, 840, 1490, 2630)
            .Grit(.6f, .012f, .22f, 16, 1300, 8000, 5)
            .At(-23.5f));
    }

    static void Blasts()
    {
        Add("explosion", 3, w => w
            .Tone(Glide(150, 36, .09f), Fall(.95f, .34f), .3f)
            .Noise(Fall(2.6f, .17f), 55, Glide(5200, 260, .16f), 9)
            .Noise(Fall(2.6f, .16f), 140, 850, 8)
            .Noise(Fall(2.4f, .01f), 900, 12000)
            .Drive(1.6f)
            .Grit(.35f, .18f, 1.7f, 60, 500, 5200, 4)
            .In(new Room(2.6f, .24f, 2200, .06f), -6.5f));
        Add("Soundwave", 2, w => w
            .Tone(Glide(1250, 44, .14f), Fall(1.1f, .4f), .5f)
            .Tone(t => 205 * MathF.Exp(-t * 1.2f) * (1 + .2f * MathF.Sin(t * 55)), Fall(.8f, .45f), .6f)
            .Noise(Fall(1.3f, .05f), 90, Glide(8000, 500, .08f))
            .Drive(1.4f)
            .In(new Room(2, .4f, 3200, .04f), -9f));
        Add("Smoke", 2.4f, w => w
            .Struck(0, .5f, .03f, 520, 930, 1640)
            .Noise(Fall(1, .03f), 150, 2600)
            .Noise(Swell(.7f, .02f, 2.4f), 900, Glide(7500, 2400, .8f), 6)
            .At(-22));
        Add("Flash", 2.2f, w => w
            .Noise(Fall(2.4f, .014f), 600, 16000)
            .Tone(Glide(170, 52, .04f), Fall(1.2f, .1f))
            .Drive(2)
            .Tone(3520, t => .05f * Math.Min(1, t * 8) * MathF.Exp(-t / .8f))
            .In(new Room(1.2f, .25f, 3000, .03f), -9));
    }
}
