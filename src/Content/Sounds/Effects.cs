using Engine;
using Engine.Sound;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>All effects by id. They are worked out when first heard, or ahead of time by <see cref="Prepare"/>.</summary>
static class Effects
{
    static readonly List<string> ids = [];

    public static void Offer()
    {
        Guns();
        Fight();
        Steps();
        Screens();
    }

    static void Add(string id, Func<SoundClip> make) { Resources.Offer(id, make); ids.Add(id); }

    /// <summary>Ahead of time, so that the first shot costs no frame.</summary>
    public static void Prepare() { foreach (string id in ids) Resources.Load<SoundClip>(id); }

    // ---- guns: a crack, a body, a tail that rolls through the arena, and the mechanism ----

    static void Guns()
    {
        Shot("fire/rifle", 150, .07f, .22f, 2600);
        Shot("fire/rifle-heavy", 105, .1f, .34f, 1900);
        Shot("fire/rifle-light", 210, .05f, .16f, 3600);
        Shot("fire/carbine", 175, .06f, .2f, 3000);
        Shot("fire/marksman", 95, .09f, .42f, 2400);
        Shot("fire/pistol", 240, .045f, .17f, 3900);
        Shot("fire/pistol-heavy", 130, .08f, .3f, 2700);
        Shot("fire/smg", 260, .035f, .11f, 4200);
        Shot("fire/minigun", 190, .035f, .09f, 3200);
        Shot("fire/shotgun", 80, .13f, .44f, 1700);
        Shot("fire/blaster", 120, .1f, .36f, 2100);
        Shot("fire/sniper", 70, .12f, .6f, 2000);
        Shot("fire/revolver", 115, .09f, .36f, 2500);
        Add("fire/bow", () => new Wave(.5f).Tone(Glide(420, 130, .05f), Fall(.5f, .09f), .5f).Noise(Fall(.5f, .05f), 900, 6000).Noise(Swell(.25f, .04f, .3f), 1800, 7000).Done(.2f));
        Add("fire/launcher", () => new Wave(1.2f).Tone(Glide(120, 45, .1f), Fall(1, .16f)).Noise(Fall(.9f, .3f), 60, 1500).Noise(Swell(.4f, .05f, .9f), 500, 3000).Drive(1.6f).Done(.34f));
        Add("spin", () => new Wave(1).Tone(_ => 96, _ => .4f, .7f).Tone(_ => 192, _ => .2f, .5f).Noise(_ => .06f, 900, 4000).Done(.1f));
        Add("dryfire", () => Click(.09f, 2100, .5f).Done(.12f));
        Add("reload/out", () => Click(.3f, 900, 1).Noise(Fall(.5f, .05f, .05f), 300, 2600).Mix(Click(.1f, 1500, .6f), .12f).Done(.15f));
        Add("reload/in", () => Click(.3f, 700, 1).Tone(_ => 170, Fall(.6f, .03f)).Mix(Click(.12f, 1250, .9f), .07f).Done(.18f));
        Add("reload/bolt", () => Click(.35f, 1300, .8f).Noise(Swell(.25f, .02f, .14f), 1200, 5000).Mix(Click(.12f, 900, 1), .15f).Done(.17f));
        Add("reload/shell", () => Click(.18f, 1000, .9f).Tone(_ => 220, Fall(.4f, .02f, .03f)).Done(.15f));
        Add("switchweapon", () => new Wave(.35f).Noise(Swell(.3f, 0, .14f), 700, 4500).Mix(Click(.1f, 1100, .8f), .14f).Mix(Click(.1f, 800, .8f), .2f).Done(.14f));
        Add("Gun Change2", () => new Wave(.35f).Noise(Swell(.3f, 0, .12f), 900, 5000).Mix(Click(.1f, 1250, .9f), .12f).Done(.14f));
        Add("Melee", () => new Wave(.35f).Noise(Swell(.8f, 0, .2f), 500, 3200).Noise(Swell(.4f, .05f, .25f), 1500, 7000).Done(.2f));
    }

    static void Shot(string id, float body, float punch, float tail, float bright) => Add(id, () => new Wave(.5f + tail * 2)
        .Noise(Fall(1.3f, .012f), 1500, 12000, 5)
        .Tone(Glide(body * 3.2f, body, .018f), Fall(1.2f, punch))
        .Noise(Fall(1, punch * .9f), 120, bright, 7)
        .Drive(1.9f)
        .Noise(Fall(.16f, tail, .02f), 150, bright * .45f, 11)
        .Room(.55f, .13f)
        .Mix(Click(.1f, 1700, .12f), .06f)
        .Done(.36f));

    static Wave Click(float seconds, float pitch, float loud) => new Wave(seconds)
        .Noise(Fall(loud, .008f), pitch * .6f, pitch * 4, (int)pitch).Tone(_ => pitch, Fall(loud * .35f, .012f), .6f).Tone(_ => pitch * 2.7f, Fall(loud * .15f, .02f));

    // ---- what happens to fighters and around them ----

    static void Fight()
    {
        Add("hit", () => new Wave(.14f).Tone(Glide(1500, 1150, .03f), Fall(.8f, .028f), .3f).Noise(Fall(.4f, .01f), 2000, 9000).Done(.16f));
        Add("hit/head", () => new Wave(.3f).Tone(_ => 2100, Fall(.8f, .05f), .5f).Tone(_ => 3150, Fall(.5f, .07f)).Noise(Fall(.5f, .01f), 2500, 11000).Done(.2f));
        Add("Kill sound", () => new Wave(.5f).Tone(_ => 660, Fall(.7f, .07f), .4f).Tone(_ => 990, Fall(.7f, .12f, .08f), .4f).Tone(_ => 1320, Fall(.3f, .1f, .08f)).Done(.2f));
        Add("hurt", () => new Wave(.3f).Tone(Glide(150, 70, .05f), Fall(1, .06f)).Noise(Fall(.8f, .04f), 150, 1500).Done(.24f));
        Add("death", () => new Wave(.8f).Tone(Glide(220, 60, .16f), Fall(.8f, .2f), .3f).Noise(Fall(.6f, .09f), 100, 1200).Noise(Fall(.8f, .05f, .3f), 80, 900).Done(.26f));
        Add("impact/stone", () => new Wave(.25f).Noise(Fall(1, .018f), 900, 7000).Noise(Fall(.4f, .07f, .01f), 2500, 9000).Tone(Glide(900, 300, .01f), Fall(.4f, .012f)).Done(.14f));
        Add("explosion", () => new Wave(2.4f).Noise(Fall(1.6f, .05f), 200, 6000).Tone(Glide(110, 32, .14f), Fall(1.6f, .4f)).Noise(Fall(1.3f, .35f), 40, 700, 9).Drive(1.8f)
            .Noise(Fall(.25f, .7f, .05f), 60, 900, 4).Room(1, .16f).Done(.5f));
        Add("Soundwave", () => new Wave(1.4f).Tone(Glide(700, 70, .25f), Fall(1, .4f), .7f).Tone(t => 320 + 90 * MathF.Sin(t * 40), Fall(.6f, .4f)).Noise(Fall(.7f, .1f), 100, 2000).Room(.7f, .2f).Done(.36f));
        Add("Smoke", () => new Wave(1.6f).Noise(Swell(.8f, 0, 1.6f), 1200, 7000).Noise(Fall(.9f, .05f), 200, 2000).Done(.2f));
        Add("gate", () => new Wave(2.2f).Tone(t => 64 + 5 * MathF.Sin(t * 23), Swell(.9f, 0, 1.9f), .8f).Noise(Swell(.5f, 0, 1.9f), 90, 900).Mix(Click(.3f, 300, 1.4f), 1.85f).Done(.26f));
        Add("medkit", () => new Wave(.8f).Noise(Swell(.4f, 0, .25f), 1500, 6000).Tone(_ => 523, Fall(.5f, .14f, .2f)).Tone(_ => 784, Fall(.5f, .2f, .32f)).Done(.17f));
        Add("pickup", () => new Wave(.4f).Mix(Click(.15f, 900, 1)).Tone(_ => 740, Fall(.4f, .06f, .06f), .3f).Tone(_ => 1110, Fall(.4f, .08f, .12f), .3f).Done(.17f));
    }

    static void Steps()
    {
        foreach (var (floor, low, high, deep) in ((string, float, float, float)[])[("stone", 500, 3400, 120), ("wood", 160, 1500, 170), ("metal", 900, 5200, 330)])
            for (int i = 0; i < 4; i++)
            {
                int n = i;
                Add($"step/{floor}/{n}", () => new Wave(.2f).Noise(Fall(.8f, .022f), low * (1 + n * .08f), high * (1 - n * .06f), 30 + n)
                    .Tone(Glide(deep * 1.5f, deep * (.9f + n * .05f), .02f), Fall(.6f, .03f)).Noise(Fall(.3f, .02f, .05f), low * 2, high, 50 + n).Done(.09f));
            }
        Add("jump", () => new Wave(.25f).Noise(Swell(.5f, 0, .18f), 300, 2200).Done(.09f));
        Add("land", () => new Wave(.3f).Tone(Glide(130, 55, .03f), Fall(1, .05f)).Noise(Fall(.8f, .04f), 200, 2400).Done(.17f));
        Add("climb", () => new Wave(.3f).Mix(Click(.12f, 600, .6f)).Mix(Click(.12f, 480, .5f), .12f).Done(.1f));
    }

    // ---- screens ----

    static void Screens()
    {
        Add("click", () => new Wave(.12f).Tone(Glide(1250, 900, .02f), Fall(.7f, .02f), .2f).Noise(Fall(.2f, .006f), 2000, 9000).Done(.11f));
        Add("HideDefault", () => new Wave(.16f).Tone(Glide(760, 520, .04f), Fall(.7f, .035f), .2f).Done(.11f));
        Add("InviteButton", () => new Wave(.3f).Tone(_ => 880, Fall(.5f, .05f), .2f).Tone(_ => 1174, Fall(.5f, .08f, .07f), .2f).Done(.12f));
        Chime("Ok and Save", .11f, 659, 880);
        Chime("Gold & Cash", .07f, 988, 1319, 1568, 1976);
        Chime("WIN - Congratulations", .13f, 523, 659, 784, 1047, 1319);
        Chime("Round Complete", .16f, 784, 659, 784);
        Chime("level up", .1f, 523, 784, 1047, 1568);
        Add("countdown", () => new Wave(.16f).Tone(_ => 620, Fall(.7f, .04f), .2f).Done(.13f));
        Add("go", () => new Wave(.7f).Tone(_ => 930, Fall(.7f, .18f), .4f).Tone(_ => 1395, Fall(.35f, .15f)).Done(.18f));
        Add("streak", () => new Wave(1.1f).Tone(Glide(98, 147, .05f), Fall(.8f, .3f), .8f).Tone(_ => 587, Fall(.5f, .25f, .08f), .5f).Tone(_ => 880, Fall(.5f, .3f, .16f), .5f).Noise(Fall(.6f, .03f), 300, 3000).Room(.5f, .2f).Done(.22f));
    }

    static void Chime(string id, float apart, params float[] notes) => Add(id, () =>
    {
        var wave = new Wave(.7f + apart * notes.Length);
        for (int i = 0; i < notes.Length; i++)
        {
            float note = notes[i];
            wave.Tone(_ => note, Fall(.6f, .16f, i * apart), .25f).Tone(_ => note * 2, Fall(.2f, .1f, i * apart));
        }
        return wave.Room(.35f, .14f).Done(.18f);
    });
}
