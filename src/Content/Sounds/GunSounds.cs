using static Content.Sounds.SoundBook;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>Shots, and the hands that work the guns.</summary>
static class GunSounds
{
    /// <summary>What makes one gun sound unlike another.</summary>
    /// <param name="Body">The pitch of its thump: the heavier the round, the deeper.</param>
    /// <param name="Weight">How long it presses, in seconds.</param>
    /// <param name="Bright">Up to which pitch the blast reaches.</param>
    /// <param name="Echo">How loud the arena answers.</param>
    /// <param name="Action">When its mechanism clacks; 0 if it doesn't.</param>
    sealed record Voice(float Body, float Weight, float Bright, float Echo = .2f, float Action = .045f, float Loud = -9.5f);

    public static void Offer()
    {
        Shot("fire/rifle", new(72, .075f, 7200));
        Shot("fire/rifle-heavy", new(58, .1f, 5600, .24f, .06f, -9f));
        Shot("fire/rifle-light", new(98, .05f, 9000, .15f, .028f, -11f));
        Shot("fire/carbine", new(84, .062f, 8200, .18f, .04f, -10f));
        Shot("fire/marksman", new(62, .085f, 9800, .34f, .07f, -8.5f));
        Shot("fire/smg", new(118, .04f, 7600, .12f, .03f, -11.5f));
        Shot("fire/minigun", new(92, .042f, 6200, .12f, 0, -11f));
        Shot("fire/pistol", new(112, .048f, 8600, .16f, .05f, -10.5f));
        Shot("fire/pistol-heavy", new(78, .07f, 7400, .2f, .055f, -9.5f));
        Shot("fire/revolver", new(64, .09f, 8800, .3f, 0, -8.5f));
        Shot("fire/shotgun", new(50, .125f, 4600, .3f, 0, -8f));
        Shot("fire/double", new(44, .15f, 4000, .34f, 0, -7.5f));
        Shot("fire/sniper", new(46, .12f, 10500, .5f, 0, -7.5f));
        Add("fire/blaster", 1.1f, w => w
            .Tone(Glide(1700, 118, .05f), Fall(1.1f, .11f), .7f)
            .Tone(t => 310 + 130 * MathF.Sin(t * 190), Fall(.5f, .06f))
            .Noise(Fall(1.8f, .035f), 300, Glide(8000, 900, .04f))
            .Tone(Glide(190, 62, .03f), Fall(.7f, .12f))
            .Drive(1.5f)
            .In(Room.Arena with { Loud = .26f, Dull = 4200 }, -9.5f));
        Add("fire/bow", .6f, w => w
            .Struck(0, .5f, .09f, 128, 257, 391, 517, 790)
            .Noise(Fall(.5f, .008f), 900, 5000)
            .Noise(Swell(.35f, .01f, .3f), 900, Glide(6500, 1500, .12f))
            .At(-21));
        Add("fire/crossbow", .6f, w => w
            .Struck(0, .6f, .05f, 96, 205, 344, 655, 1240)
            .Struck(.012f, .3f, .02f, 880, 1730, 2900)
            .Noise(Fall(.8f, .01f), 300, 5500)
            .Noise(Swell(.3f, .01f, .25f), 1200, Glide(7000, 1800, .1f))
            .At(-19.5f));
        Add("fire/launcher", 1.6f, w => w
            .Tone(Glide(210, 54, .05f), Fall(.8f, .14f))
            .Noise(Fall(2.4f, .06f), 110, Glide(5200, 500, .07f))
            .Noise(Fall(1.6f, .07f), 160, 800, 8)
            .Drive(1.5f)
            .Noise(Swell(.3f, .03f, 1.2f), 300, Glide(4200, 900, .5f), 5)
            .In(Room.Arena with { Loud = .3f }, -9.5f));

        Add("minigun/servo", 1, w => w
            .Tone(50, Steady(.1f))
            .Tone(100, Steady(.3f), .9f)
            .Tone(200, Steady(.22f), .6f)
            .Tone(400, Steady(.08f), .8f)
            .Loop(-27));
        Add("dryfire", .16f, w => w.Latch(0, .8f, 2300, .008f).At(-24));
        Add("reload/out", .42f, w => w
            .Latch(0, .5f, 1900, .01f)
            .Slide(.03f, .12f, .22f)
            .Struck(.14f, .45f, .028f, 410, 735, 1180, 2140)
            .Grit(.2f, .14f, .08f, 5, 900, 5000)
            .At(-22));
        Add("reload/in", .4f, w => w
            .Slide(0, .1f, .25f)
            .Tone(Glide(210, 120, .01f), Fall(.6f, .022f, .1f))
            .Struck(.1f, .6f, .02f, 330, 585, 990, 1730, 3010)
            .Noise(Fall(.7f, .005f, .1f), 900, 7500)
            .Struck(.155f, .22f, .012f, 1650, 2830, 4400)
            .At(-20));
        Add("reload/bolt", .46f, w => w
            .Slide(0, .1f, .3f)
            .Latch(.09f, .5f, 1250, .016f)
            .Noise(Fall(.9f, .006f, .2f), 700, 7000)
            .Struck(.2f, .75f, .022f, 470, 860, 1490, 2620, 4150)
            .Tone(Glide(190, 110, .01f), Fall(.5f, .02f, .2f))
            .At(-20));
        Add("reload/shell", .26f, w => w
            .Slide(0, .06f, .16f)
            .Latch(.055f, .6f, 1080, .014f)
            .Tone(Glide(260, 170, .01f), Fall(.4f, .016f, .055f))
            .At(-22.5f));
        Add("switchweapon", .45f, w => w
            .Cloth(0, .2f, .5f)
            .Struck(.17f, .35f, .02f, 520, 980, 1710)
            .Noise(Fall(.4f, .006f, .17f), 700, 5000)
            .Grit(.14f, .2f, .12f, 5, 800, 4500)
            .At(-23.5f));
        Add("Gun Change2", .45f, w => w
            .Cloth(0, .16f, .4f)
            .Latch(.15f, .55f, 1400, .014f)
            .Struck(.16f, .3f, .02f, 620, 1130, 1960)
            .At(-22.5f));
        Add("Melee", .4f, w => w
            .Noise(Swell(.8f, 0, .2f), 260, t => 900 + 3800 * MathF.Sin(Math.Min(1, t / .2f) * MathF.PI))
            .Noise(Swell(.25f, .03f, .17f), 2500, 9000, 4)
            .At(-20.5f));
    }

    /// <summary>A crack, a blast that closes, a thump that presses, the mechanism, and what the arena gives back.</summary>
    static void Shot(string id, Voice v) => Add(id, .45f + v.Weight * 2 + v.Echo * 1.6f, 3, (w, take) =>
    {
        uint chance = (uint)take * 10;
        float body = v.Body * (1 + .03f * (take - 1));
        w.Tone(Glide(body * 3.6f, body, v.Weight * .35f), Fall(1, v.Weight), .3f)
            .Noise(Fall(2.4f, v.Weight * .5f), body * 2, Glide(v.Bright * .7f, v.Bright * .1f, v.Weight * .5f), 7 + chance)
            .Noise(Fall(2.6f, v.Weight * .45f), 180, 900, 9 + chance)
            .Noise(Fall(2.4f, .0025f), 1600, 11000, 5 + chance)
            .Drive(1.5f);
        if (v.Action > 0)
            w.Latch(v.Action, .16f, 1500, .012f)
                .Noise(Fall(.1f, .012f, v.Action * 1.9f), 1800, 7000)
                .Struck(v.Action * 2, .07f, .014f, 980, 1870, 3320);
        return w.In(Room.Arena with { Loud = v.Echo, Seconds = .7f + v.Echo * 2.6f }, v.Loud);
    });

    // ---- hands and metal ----

    /// <summary>Two small pieces of steel meet.</summary>
    static Wave Latch(this Wave w, float at, float loud, float pitch, float ring) =>
        w.Noise(Fall(loud, .003f, at), pitch * .7f, 11000, (uint)pitch)
        .Struck(at, loud * .5f, ring, pitch, pitch * 1.73f, pitch * 2.61f, pitch * 3.94f)
        .Struck(at + .009f, loud * .2f, ring * .7f, pitch * 1.21f, pitch * 2.9f);

    /// <summary>Metal slides over metal.</summary>
    static Wave Slide(this Wave w, float from, float lasts, float loud) =>
        w.Noise(Swell(loud * .3f, from, from + lasts), 1600, 5200, 21).Grit(loud * .7f, from, lasts, 16, 1500, 7500, 22);
}
