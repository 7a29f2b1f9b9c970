/*
 * Simulates a person by feeding input events into a client's world, once per frame. Each update
 * first releases the keys tapped in the previous one, then either fights or releases everything,
 * and finally may tap a random key or deal with an open window. Walking uses the bots' navigation,
 * but its direction is turned into held keys, and aiming into mouse movements. The fields remember
 * what is held down, so events are sent only on a change.
 */
using System.Numerics;
using Engine;
using Engine.Input;
using Game.Arena;
using Game.Bots;
using Game.Core;
using Game.Hud;
using Game.Match;
using Game.Player;
using Game.Weapons.Guns;

namespace Simulation;

/// <summary>Plays with keyboard and mouse: walks around, shoots at visible opponents, and sometimes presses other keys.</summary>
sealed class ScriptedPlayer(World world, Random random)
{
    const float DegreesPerPixel = .09f, FiringAngle = 5, WindowStep = .6f;

    /// <summary>Players with a shield hold it up for half of this time.</summary>
    const double ShieldInterval = 4;

    static readonly Key[] common =
    [
        Key.Space, Key.C, Key.R, Key.Q, Key.G, Key.T, Key.V, Key.F, Key.Z, Key.H, Key.B, Key.M, Key.Enter, Key.Escape,
    ];

    /// <summary>Keys that respawn, or buy something in the shop.</summary>
    static readonly Key[] onDeathScreen = [Key.Space, Key.Right, Key.Up, Key.Down, Key.Enter, Key.Enter];

    /// <summary>
    /// Movement keys that are down now. Keys tapped with Press aren't included.
    /// </summary>
    readonly HashSet<Key> held = [];
    /// <summary>
    /// Key releases that are due at the start of the next update.
    /// </summary>
    readonly Queue<InputEvent> releases = new();
    PlayerManager? fighter;
    BotNavigation? legs;
    /// <summary>
    /// Both are compared with the world's real time, not with its scaled game time.
    /// </summary>
    double nextKey, nextWindowStep;
    bool fires, holdsShield;

    /// <summary>Number of times that Escape was pressed without closing the open window.</summary>
    public int IgnoredEscapes { get; private set; }

    public bool HoldsMovementKey => held.Count > 0;
    public bool HoldsTrigger => fires;

    /// <summary>Sends the player's input for the next frame.</summary>
    /// <param name="isIdle">Releases all keys and buttons.</param>
    public void Update(bool isIdle)
    {
        while (releases.TryDequeue(out var release)) world.Input.Feed(release);
        var me = GameManager.Instance?.LocalPlayer;
        bool isInMatch = world.Interface.Front is null;
        // These screens don't count as ignoring Escape, since the player doesn't try to close them
        // with it.
        if (world.Interface.Front is null or DeathScreen or RoundResult) IgnoredEscapes = 0;
        // Releasing on every other path keeps keys from staying down when a window opens, the
        // match ends or input must stop.
        if (me is not null && isInMatch && !isIdle) Fight(me); else ReleaseAll();
        // This delay holds for windows too, so a window can't be used before the last key's pause
        // is over.
        if (isIdle || me is null || world.RealTime < nextKey) return;
        if (!isInMatch) UseWindow();
        else
        {
            // The next key follows after 0.5 to 4 s.
            nextKey = world.RealTime + .5 + 3.5 * random.NextDouble();
            Press(Pickup.Nearest is not null ? Key.E : common[random.Next(common.Length)]);
            // If the key opens a window, it stays open for at least 1 to 3 s before the player
            // reacts.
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
            // Typing is only tried before the first Escape, so the chat can't keep the player from
            // closing it.
            case Game.Hud.ChatInput when IgnoredEscapes == 0 && random.Next(2) == 0: TypeMessage(); break;
            default:
                Press(Key.Escape);
                // Counted at once, even if the window is about to close. Update sets it back to 0
                // when no window is left, so only a window that stays open lets it grow.
                IgnoredEscapes++;
                break;
        }
    }

    void TypeMessage()
    {
        for (int i = 0; i < 8; i++) world.Input.Feed(InputEvent.Typed((char)('a' + random.Next(26))));
        Press(Key.Enter);
    }

    void Press(Key key)
    {
        // The key goes down now and up in the next update, so the client has a frame in which to
        // see it.
        world.Input.Feed(InputEvent.Down(key));
        releases.Enqueue(InputEvent.Up(key));
    }

    // ---- the fight ----

    void Fight(PlayerManager me)
    {
        // The navigation belongs to one player object, so a new one is needed when the local
        // player changes.
        if (fighter != me) (fighter, legs) = (me, new(me));
        if (!me.IsAlive())
        {
            ReleaseAll();
            return;
        }
        var opponent = VisibleOpponent(me);
        // Picks a new random destination whenever the last path is finished.
        if (!legs!.HasPath) legs.GoTo(world.Navigation.RandomPoint(random));
        var direction = legs.Direction(out bool jump);
        if (jump) Press(Key.Space);
        Walk(legs.StickInput(direction));
        float error = LookTowards(me, opponent is null ? direction : opponent.Chest - me.Eye);
        Fire(opponent is not null && error < FiringAngle);
        // The shield is up in the first half of each interval: at 9 s it is up (9 % 4 = 1), at 11
        // s it is down (3).
        HoldShield(me.WeaponManager.Gun.Handling.AimAction == AimAction.RaiseShield
            && world.RealTime % ShieldInterval < ShieldInterval / 2);
    }

    PlayerManager? VisibleOpponent(PlayerManager me)
    {
        PlayerManager? nearest = null;
        // Starts at the greatest range, so opponents at 60 or more are never chosen.
        float least = 60;
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other == me || !other.Exists() || !other.IsAlive() || !me.IsOpponentOf(other)) continue;
            float distance = Vector3.Distance(me.Eye, other.Chest);
            // Compares the distance first, so the line of sight is tested only for opponents
            // nearer than the best so far.
            if (distance < least && !world.Physics.Blocked(me.Eye, other.Chest, GameLayers.Solid)) (least, nearest) = (distance, other);
        }
        return nearest;
    }

    /// <summary>Turns towards a direction. Returns the remaining angle in degrees.</summary>
    float LookTowards(PlayerManager me, Vector3 direction)
    {
        // Too short a vector has no useful direction. The huge angle keeps the player from firing.
        if (direction.LengthSquared() < .01f) return float.MaxValue;
        Vector3 wanted = Rotations.Angles(Rotations.Towards(direction)),
            now = Rotations.Angles(Rotations.Towards(me.PlayerRotation.Forward));
        // X holds the error in yaw and Y that in pitch. Only yaw is wrapped, so a turn from 350 to
        // 10 degrees is 20 and not -340.
        var error = new Vector2(Rotations.Wrap(wanted.Y - now.Y), wanted.X - now.X);
        // Corrects a quarter of the error per frame, for a smooth turn: 18 degrees give 4.5 / 0.09
        // = 50 pixels. Errors below about 0.18 degrees round to no movement.
        var pixels = Vector2.Round(error * .25f / DegreesPerPixel);
        if (pixels != default) world.Input.Feed(InputEvent.Moved(world.Input.Pointer + pixels, pixels));
        // Measured before the movement just sent takes effect.
        return error.Length();
    }

    void Walk(Vector2 stick)
    {
        // Close to the sine of 22.5 degrees, so a full stick is split evenly into eight
        // directions. (0.5, 0.87) holds W and D, (0.3, 0.95) only W.
        const float enough = .38f;
        Hold(Key.W, stick.Y > enough);
        Hold(Key.S, stick.Y < -enough);
        Hold(Key.D, stick.X > enough);
        Hold(Key.A, stick.X < -enough);
    }

    void Hold(Key key, bool on)
    {
        // Add and Remove return true only if the set changed, so a key that is already held isn't
        // pressed again.
        if (on ? held.Add(key) : held.Remove(key)) world.Input.Feed(on ? InputEvent.Down(key) : InputEvent.Up(key));
    }

    void Fire(bool on) => Hold(MouseButton.Left, on, ref fires);
    void HoldShield(bool on) => Hold(MouseButton.Right, on, ref holdsShield);

    void Hold(MouseButton button, bool on, ref bool isHeld)
    {
        if (on == isHeld) return;
        isHeld = on;
        var pointer = world.Input.Pointer;
        world.Input.Feed(on ? InputEvent.Down(button, pointer) : InputEvent.Up(button, pointer));
    }

    void ReleaseAll()
    {
        // A zero stick is below the threshold on both axes and releases all four movement keys.
        Walk(default);
        Fire(false);
        HoldShield(false);
    }
}
