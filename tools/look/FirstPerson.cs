/*
 * Drives a real match with one bot to chosen moments of handling a weapon and joins the pictures
 * into one sheet. The constructor starts the match and takes control from the local player. For
 * each weapon, Save walks through the iterator from Phases, which steps the world and yields
 * whenever a picture is due, so simulation and drawing alternate. The yielded values mean nothing;
 * only the pause counts. Each row must have exactly seven pictures, because Save derives rows and
 * positions from their number.
 */
using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Game;
using Game.Bots;
using Game.Control;
using Game.Control.Cameras;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Player;
using Game.Weapons;
using Game.Weapons.Guns;
using SkiaSharp;

namespace Look;

/// <summary>
/// Renders items in first person in a match. Each item is a row of pictures: at rest, aiming, during a shot, and in four phases of a
/// reload. Melee weapons show three phases of both strikes instead, in a row for each grip.
/// </summary>
sealed class FirstPerson : IDisposable
{
    /// <summary>
    /// Seven columns fit both kinds of rows: rest, aim, shot and four reload phases, or rest and
    /// two strikes with three phases each.
    /// </summary>
    const int Width = 800, Height = 450, Columns = 7;
    const float Frame = 1 / 60f;
    /// <summary>
    /// Values must rise within each list, since the simulation only runs forwards. Reload phases
    /// are compared with the animator's Progress, strike phases with its InState.
    /// </summary>
    static readonly float[] reloadPhases = [.15f, .4f, .6f, .84f],
        strikePhases = [.14f, Gun.MeleeHitDelay, Gun.MeleeHitDelay + .12f]; // in seconds

    readonly World world = new() { Random = new Random(4) };
    readonly DesktopWindow window = new("look", (Width, Height));
    readonly Renderer renderer;
    readonly PlayerManager player;

    public FirstPerson(string arena)
    {
        renderer = new Renderer(window, world, QualityLevel.High);
        using var scope = world.Enter();
        GameRoot.Build(world);
        MatchSettings.Current.Mode = GameMode.Of("DeathMatch")!;
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (1, 3000);
        world.LoadScene(arena);
        // The player can't be used before it has spawned and may handle weapons.
        RunUntil(static () => GameManager.Instance is { } match && match.LocalPlayer.Exists() && match.LocalPlayer.Life.CanUseWeapons);
        player = GameManager.Instance!.LocalPlayer!;
        // With these inputs off, only this class operates the gun. They would otherwise interfere
        // with the poses.
        player.Find<WeaponInput>()!.Enabled = player.Find<PlayerInput>()!.Enabled = player.Find<AutoFire>()!.Enabled = false;
        CameraManager.Instance!.SetCameraMode(CameraMode.FPS);
    }

    /// <summary>Places an idle opponent beside the line of fire, so that you can judge what an item hides.</summary>
    void PlaceOpponent()
    {
        const float distance = 9, side = 1.3f;
        // Tries 24 directions, 15 degrees apart, and takes the one with the most free space, so
        // that walls don't fill the picture.
        var forward = Enumerable.Range(0, 24).Select(static i => Rotations.Yaw(i * 15).Forward()).MaxBy(ClearDistance);
        player.PlayerRotation.LookTowards(forward);
        var opponent = GameManager.Instance!.Players.First(p => p != player);
        opponent.Find<BotBrain>()!.Enabled = false;
        // Clears the last input of the switched-off brain, which could otherwise keep the opponent
        // moving.
        opponent.PlayerController.Input = default;
        // Subtracting the right vector puts the opponent 1.3 units to the left of the line of
        // fire, 9 units ahead.
        opponent.Mover.Teleport(player.Object.Position + forward * distance - player.Object.Right * side);
        opponent.PlayerRotation.LookTowards(-forward);
    }

    /// <summary>
    /// Casts three parallel rays, 2 units apart. Each is only as long as the shortest so far, so
    /// the result is the smallest distance: hits at 25 and 12 give 12, and no hit gives 40.
    /// </summary>
    float ClearDistance(Vector3 way)
    {
        float clear = 40;
        foreach (float side in (ReadOnlySpan<float>)[-2, 0, 2])
            if (world.Physics.RayCast(player.Eye + Vector3.Cross(Vector3.UnitY, way) * side, way, clear, GameLayers.Solid, out var hit))
                clear = hit.Distance;
        return clear;
    }

    /// <summary>Renders the given weapons to a picture file. Up to four are shown in full size.</summary>
    public void Save(string file, int[] ids)
    {
        using var scope = world.Enter();
        var pictures = new List<SKBitmap>();
        foreach (int id in ids)
        {
            // A melee weapon with two grips fills two rows, so the number comes from the pictures
            // taken so far, not from the index of the weapon.
            Console.WriteLine($"row {pictures.Count / Columns + 1}: {WeaponTable.Instance.Get(id).Name} ({id})");
            foreach (bool _ in Phases(id)) pictures.Add(Draw());
        }
        // With more than four weapons, each picture shrinks to 400 x 225.
        int width = ids.Length > 4 ? Width / 2 : Width, height = width * Height / Width;
        using var sheet = new SKBitmap(Columns * width, pictures.Count / Columns * height);
        using var canvas = new SKCanvas(sheet);
        for (int i = 0; i < pictures.Count; i++)
        {
            // Picture 9 goes to column 2 of row 1, at 1600, 450 in full size.
            canvas.DrawBitmap(pictures[i], SKRect.Create(i % Columns * width, i / Columns * height, width, height),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            pictures[i].Dispose();
        }
        using var png = sheet.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.Span);
    }

    /// <summary>Plays all phases of an item and pauses at each picture.</summary>
    IEnumerable<bool> Phases(int id)
    {
        var (weapons, gun) = (player.WeaponManager, player.WeaponManager.Gun);
        PlaceOpponent();
        weapons.RequestWeapon(id);
        RunUntil(() => weapons.CurrentWeaponId == id && weapons.Selector.CanSwitch);
        weapons.ApplyUpgrade(id);                                 // refills it
        Run(.6f);
        return gun.Handling.IsMelee ? Strikes(gun) : Shots(gun, weapons.CurrentWeapon!);
    }

    IEnumerable<bool> Strikes(Gun gun)
    {
        for (int grip = 0; grip < (gun.Grip.HasSecond ? 2 : 1); grip++)
        {
            if (grip > 0) gun.Grip.Switch();
            Run(.6f);
            yield return true;
            for (int strike = 0; strike < 2; strike++)
            {
                gun.FireInput = true;
                // One step lets the strike begin. InState could otherwise still be the time spent
                // in the previous state and pass the first phase at once.
                world.Step(Frame);
                foreach (float seconds in strikePhases)
                {
                    RunUntil(() => player.Animator.InState >= seconds);
                    yield return true;
                }
                RunUntil(() => player.Animator.Motion == Motion.Ready);
            }
        }
    }

    IEnumerable<bool> Shots(Gun gun, CarriedWeapon weapon)
    {
        yield return true;
        for (float t = 0; t < .7f; t += Frame)
        {
            gun.AimInput = true;
            world.Step(Frame);
        }
        yield return true;

        // Weapons with a draw time stay aimed for the shot. Others are lowered for half a second
        // and fire from the hip.
        gun.AimInput = weapon.Parameters.DrawSeconds > 0;
        if (!gun.AimInput) Run(.5f);
        gun.FireInput = true;
        world.Step(Frame);
        // Adds two steps to the one above, so the picture shows the gun 0.05 s after the trigger.
        Run(.03f);
        yield return true;

        gun.AimInput = false;
        RunUntil(() => player.Animator.Motion == Motion.Ready);
        // Leaves room in the clip for a reload: one round stays in a clip of 30, none in a clip of
        // 1.
        weapon.SetAmmo(Math.Min(1, weapon.ClipSize - 1), 100);
        gun.ReloadInput = true;
        world.Step(Frame);
        foreach (float phase in reloadPhases)
        {
            // The second condition ends the wait if the reload is over before the phase is
            // reached. A picture is still taken, which keeps the row at seven.
            RunUntil(() => player.Animator.Progress >= phase || player.Animator.Motion == Motion.Ready);
            yield return true;
        }
        // Runs when Save asks for another picture after the last one, so no reload carries over to
        // the next weapon.
        gun.EndReload();
    }

    void Run(float seconds)
    {
        // Rounds up to whole frames.
        for (float t = 0; t < seconds; t += Frame) world.Step(Frame);
    }

    void RunUntil(Func<bool> condition)
    {
        // Gives up after 3000 steps, 50 seconds of match time, and returns normally even if the
        // condition is still false.
        for (int i = 0; i < 3000 && !condition(); i++) world.Step(Frame);
    }

    /// <summary>
    /// Passes the picture through a temporary file, since the renderer saves to a path. The caller
    /// must dispose of the bitmap.
    /// </summary>
    SKBitmap Draw()
    {
        string file = Path.GetTempFileName();
        renderer.Draw();
        renderer.SaveScreenshot(file);
        var picture = SKBitmap.Decode(file);
        File.Delete(file);
        return picture;
    }

    public void Dispose() => window.Dispose();
}
