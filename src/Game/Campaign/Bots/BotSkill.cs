namespace Game.Campaign.Bots;

/// <summary>What makes one bot another than the next. Times in seconds, angles in degrees, distances in units.</summary>
/// <param name="Notice">From seeing somebody nearby to knowing it.</param>
/// <param name="TurnSpeed">The quickest turn.</param>
/// <param name="Error">How far the first aim is off; it shrinks to a third while the target is tracked.</param>
/// <param name="Steadies">How long that takes.</param>
/// <param name="Distance">From where it likes to fight.</param>
/// <param name="Courage">0 hides early, 1 hardly ever.</param>
/// <param name="Burst">Shots in a row.</param>
/// <param name="Mercy">How much worse it shoots at persons than at its like.</param>
public sealed record BotSkill(float Notice, float TurnSpeed, float Error, float Steadies, float Distance, float Courage, int Burst,
    float Mercy = 1)
{
    /// <summary>For a player that nobody steers.</summary>
    public static readonly BotSkill Veteran = new(.22f, 420, 2.6f, .8f, 22, .7f, 7);

    /// <summary>From careful to wild.</summary>
    static readonly BotSkill[] all =
    [
        new(.55f, 240, 6.0f, 1.7f, 30, .35f, 4), new(.42f, 330, 5.0f, 1.3f, 16, .80f, 6), new(.50f, 280, 4.4f, 1.5f, 38, .50f, 3),
        new(.38f, 360, 5.6f, 1.2f, 12, .95f, 8), new(.60f, 220, 5.2f, 1.8f, 24, .45f, 5), new(.45f, 300, 4.0f, 1.3f, 28, .60f, 4),
        new(.48f, 320, 6.4f, 1.4f, 18, .70f, 9),
    ];

    public static BotSkill Of(int number) => all[(number & int.MaxValue) % all.Length];

    /// <summary>It fights within this distance; those farther off it goes to meet.</summary>
    public float Range => Distance * 1.5f + 10;

    /// <summary>Slower and wilder for one who has yet to win, at 0; at 1 one has to work for it.</summary>
    public BotSkill Sharpened(float edge)
    {
        float clumsy = 1.8f - .9f * Math.Clamp(edge, 0, 1);
        return this with
        {
            Notice = Notice * clumsy, Error = Error * clumsy, Steadies = Steadies * clumsy,
            TurnSpeed = TurnSpeed / MathF.Sqrt(clumsy), Mercy = 1.1f + (clumsy - .9f) * 1.1f,
        };
    }
}
