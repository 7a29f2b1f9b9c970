using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;

namespace Game.Player.Movement;

/// <summary>Plays a player's movement sounds: footsteps by surface, ladder rungs, jumps and landings.</summary>
sealed class Footsteps(PlayerManager player)
{
    const float Stride = 3, CrouchedStride = 3.4f, LandingInterval = .6f;

    /// <summary>Volume of crouched steps and of the local player's own, so that other players' steps stand out.</summary>
    const float QuietVolume = .35f;

    float walked;
    double nextLanding;
    bool wasGrounded = true;

    /// <summary>Call once per frame with the distance walked or climbed in it.</summary>
    public void Update(float distance, bool isClimbing, bool isCrouching)
    {
        var world = World.Current;
        bool grounded = player.Mover.Grounded;
        if (grounded && !wasGrounded && world.Time > nextLanding)
        {
            world.Sound.Play("land", player.Object);
            nextLanding = world.Time + LandingInterval;
        }
        wasGrounded = grounded;
        if (!grounded && !isClimbing) return;
        walked += distance;
        if (walked < (isCrouching ? CrouchedStride : Stride)) return;
        walked = 0;
        bool isQuiet = isCrouching || player.PlayerId.IsLocalPlayer();
        world.Sound.Play(isClimbing ? "climb" : StepSound(), player.Object, volume: isQuiet ? QuietVolume : 1);
    }

    public void PlayJump() => World.Current.Sound.Play("jump", player.Object);

    /// <summary>Step sound for the surface underfoot, taken from the scenery's tag.</summary>
    string StepSound()
    {
        World.Current.Physics.RayCastObstacles(player.Object.Position + Vector3.UnitY, -Vector3.UnitY, 2, GameLayers.Solid,
            out var floor, player.Object);
        return floor.Collider.IfExists()?.Object.Tag switch { nameof(Surface.Metal) => "step/metal", nameof(Surface.Planks) => "step/wood",
            _ => MatchBase.Instance?.Plan.StepSound ?? "" };
    }
}
