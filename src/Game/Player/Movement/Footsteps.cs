using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Match;

namespace Game.Player.Movement;

/// <summary>
/// Plays the sounds of the movement that this device shows, for its own and for remote players: footsteps by surface, ladder rungs, jumps
/// and landings.
/// </summary>
sealed class Footsteps(PlayerManager player)
{
    /// <summary>
    /// Distance in units from one audible step to the next, at least. Feet that only turn a standing body are silent, and so are most of
    /// the small steps of crouching players.
    /// </summary>
    const float MinStride = 1.5f, MinCrouchedStride = 3.2f;

    const float LandingInterval = .6f;

    /// <summary>Volume of crouched steps, of the local or spectated player, and of team-mates, so that opponents stand out.</summary>
    const float QuietVolume = .35f;

    /// <summary>
    /// Steps of opponents are loud nearby and fade faster with distance than other sounds, so that players hear who comes near.
    /// </summary>
    const float OpponentVolume = 1.8f, Falloff = 1.4f;

    /// <summary>Speed upwards in the air, in units per second, that only a jump reaches.</summary>
    const float MinJumpSpeed = 4;

    /// <summary>Height in units from which a landing is heard. Players spawn slightly above the ground.</summary>
    const float MinFall = .4f;

    /// <summary>Distance in one frame above which a player was teleported.</summary>
    const float MaxDistance = 4;

    Vector3 position;
    float walked, fallen;
    double nextLanding;
    bool isRising, wasOnLeftFoot;

    /// <summary>Call once per frame, after the player has moved.</summary>
    public void Update()
    {
        var (world, body) = (World.Current, player.Animator);
        var movement = player.Object.Position - position;
        position = player.Object.Position;
        if (movement.Length() > MaxDistance) (movement, fallen) = (default, 0);
        bool wasRising = isRising;
        float rise = player.IsOwned ? player.PlayerController.VerticalSpeed * world.FrameTime : movement.Y;
        isRising = body.IsInAir && (wasRising ? rise >= 0 : rise > MinJumpSpeed * world.FrameTime);
        // Samples of a remote player can miss the moment on the ground between two jumps.
        if (body.IsInAir && !isRising) fallen -= movement.Y;
        else
        {
            if (fallen > 0 && fallen - movement.Y > MinFall && world.Time > nextLanding)
            {
                world.Sound.Play("land", player.Object, Falloff);
                nextLanding = world.Time + LandingInterval;
            }
            fallen = 0;
        }
        if (isRising && !wasRising) world.Sound.Play("jump", player.Object, Falloff);
        bool isStep = player.Pose.IsOnLeftFoot != wasOnLeftFoot;
        wasOnLeftFoot = player.Pose.IsOnLeftFoot;
        if (body.IsInAir) return;
        walked += body.IsClimbing ? MathF.Abs(movement.Y) : (movement with { Y = 0 }).Length();
        if (!isStep || walked < (body.IsCrouching ? MinCrouchedStride : MinStride)) return;
        walked = 0;
        bool isQuiet = body.IsCrouching || AudioListener.Instance?.Target == player.Object || player.IsLocalTeammate;
        world.Sound.Play(body.IsClimbing ? "climb" : StepSound(), player.Object, Falloff, isQuiet ? QuietVolume : OpponentVolume);
    }

    /// <summary>Step sound for the surface underfoot, taken from the scenery's tag.</summary>
    string StepSound()
    {
        World.Current.Physics.RayCastObstacles(player.Object.Position + Vector3.UnitY, -Vector3.UnitY, 2, GameLayers.Solid,
            out var floor, player.Object);
        return floor.Collider.IfExists()?.Object.Tag switch { nameof(Surface.Metal) => "step/metal", nameof(Surface.Planks) => "step/wood",
            _ => GameManager.Instance?.Plan.StepSound ?? "" };
    }
}
