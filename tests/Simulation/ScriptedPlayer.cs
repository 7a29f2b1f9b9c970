using System.Numerics;
using Engine;
using Engine.Input;
using Game.Arena;
using Game.Bots;
using Game.Core;
using Game.Hud;
using Game.Match;
using Game.Player;

namespace Simulation;

/// <summary>Plays with keys and mouse: walks about, shoots at opponents in sight, and presses the common keys now and then.</summary>
sealed class ScriptedPlayer(World world, Random random)
{
    const float DegreesPerPixel = .09f, SharpEnough = 5, WindowStep = .6f;

    static readonly Key[] common =
    [
        Key.Space, Key.C, Key.R, Key.Q, Key.G, Key.T, Key.V, Key.F, Key.Z, Key.H, Key.B, Key.M, Key.Enter, Key.Escape,
    ];

    /// <summary>Respawn, or walk through the shop and buy.</summary>
    static readonly Key[] onDeathScreen = [Key.Space, Key.Right, Key.Up, Key.Down, Key.Enter, Key.Enter];

    readonly HashSet<Key> held = [];
    readonly Queue<InputEvent> releases = new();
    PlayerManager? fighter;
    BotNavigation? legs;
    double nextKey, nextWindowStep;
    bool fires;

    /// <summary>How often Escape was pressed and the window is still there.</summary>
    public int EscapesInVain { get; private set; }

    public bool HoldsMovementKey => held.Count > 0;
    public bool HoldsTrigger => fires;

    /// <summary>The player's hands in one frame.</summary>
    /// <param name="rests">They let go of everything.</param>
    public void Act(bool rests)
    {
        while (releases.TryDequeue(out var release)) world.Input.Feed(release);
        var me = GameManager.Instance?.LocalPlayer;
        bool isFree = world.Interface.Front is null;
        if (world.Interface.Front is null or DeathScreen or RoundResult) EscapesInVain = 0;
        if (me is not null && isFree && !rests) Fight(me); else LetGo();
        if (rests || me is null || world.RealTime < nextKey) return;
        if (!isFree) UseWindow();
        else
        {
            nextKey = world.RealTime + .5 + 3.5 * random.NextDouble();
            Press(Pickup.Nearest is not null ? Key.E : common[random.Next(common.Length)]);
            nextWindowStep = world.RealTime + 1 + 2 * random.NextDouble();
        }
    }

    // ---- windows ----

    void UseWindow()
    {
        if (world.RealTime < nextWindowStep) return;
        nextWindowStep = world.RealTime + WindowStep;
        switch (world.Interface.Front)
        {
            case RoundResult: break;                              // the next round closes it
            case DeathScreen: Press(onDeathScreen[random.Next(onDeathScreen.Length)]); break;
            case Game.Hud.ChatInput when EscapesInVain == 0 && random.Next(2) == 0: Write(); break;
            default:
                Press(Key.Escape);
                EscapesInVain++;
                break;
        }
    }

    void Write()
    {
        for (int i = 0; i < 8; i++) world.Input.Feed(InputEvent.Typed((char)('a' + random.Next(26))));
        Press(Key.Enter);
    }

    void Press(Key key)
    {
        world.Input.Feed(InputEvent.Down(key));
        releases.Enqueue(InputEvent.Up(key));
    }

    // ---- the fight ----

    void Fight(PlayerManager me)
    {
        if (fighter != me) (fighter, legs) = (me, new(me));
        if (!me.IsAlive())
        {
            LetGo();
            return;
        }
        var opponent = VisibleOpponent(me);
        if (!legs!.HasPath) legs.GoTo(world.Navigation.RandomPoint(random));
        var way = legs.Direction(out bool jump);
        if (jump) Press(Key.Space);
        Walk(legs.StickInput(way));
        float off = LookTowards(me, opponent is null ? way : opponent.Chest - me.Eye);
        Fire(opponent is not null && off < SharpEnough);
    }

    PlayerManager? VisibleOpponent(PlayerManager me)
    {
        PlayerManager? nearest = null;
        float least = 60;
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other == me || !other.Exists() || !other.IsAlive() || !me.IsOpponentOf(other)) continue;
            float distance = Vector3.Distance(me.Eye, other.Chest);
            if (distance < least && !world.Physics.Blocked(me.Eye, other.Chest, GameLayers.Solid)) (least, nearest) = (distance, other);
        }
        return nearest;
    }

    /// <summary>Turns the mouse by a part of the error; the degrees that were missing.</summary>
    float LookTowards(PlayerManager me, Vector3 direction)
    {
        if (direction.LengthSquared() < .01f) return float.MaxValue;
        Vector3 wanted = Rotations.Angles(Rotations.Towards(direction)),
            now = Rotations.Angles(Rotations.Towards(me.PlayerRotation.Forward));
        var error = new Vector2(Rotations.Wrap(wanted.Y - now.Y), wanted.X - now.X);
        var pixels = Vector2.Round(error * .25f / DegreesPerPixel);
        if (pixels != default) world.Input.Feed(InputEvent.Moved(world.Input.Pointer + pixels, pixels));
        return error.Length();
    }

    void Walk(Vector2 stick)
    {
        const float enough = .38f;
        Hold(Key.W, stick.Y > enough);
        Hold(Key.S, stick.Y < -enough);
        Hold(Key.D, stick.X > enough);
        Hold(Key.A, stick.X < -enough);
    }

    void Hold(Key key, bool on)
    {
        if (on ? held.Add(key) : held.Remove(key)) world.Input.Feed(on ? InputEvent.Down(key) : InputEvent.Up(key));
    }

    void Fire(bool on)
    {
        if (on == fires) return;
        fires = on;
        var pointer = world.Input.Pointer;
        world.Input.Feed(on ? InputEvent.Down(MouseButton.Left, pointer) : InputEvent.Up(MouseButton.Left, pointer));
    }

    void LetGo()
    {
        Walk(default);
        Fire(false);
    }
}
