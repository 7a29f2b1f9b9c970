using Engine;
using Engine.Animation;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Game;
using Game.Bots;
using Game.Control;
using Game.Control.Cameras;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Player;
using Game.Weapons;
using SkiaSharp;

namespace Look;

/// <summary>
/// Renders items in first person in a match. Each item is a row of pictures: at rest, aiming (or in its second grip), during a shot or strike, and in four phases
/// of a reload. Melee weapons show the second strike instead of a reload.
/// </summary>
sealed class FirstPerson : IDisposable
{
    const int Width = 400, Height = 225, Columns = 7;
    const float Frame = 1 / 60f;
    static readonly float[] phases = [.15f, .4f, .6f, .84f], strikePhases = [.2f, .4f, .55f, .75f];

    readonly World world = new() { Random = new Random(4) };
    readonly DesktopWindow window = new("look", 2 * Width, 2 * Height);
    readonly Renderer renderer;
    readonly PlayerManager player;

    public FirstPerson(string arena)
    {
        renderer = new Renderer(window, world, QualityLevel.High);
        using var scope = world.Enter();
        GameRoot.Build(world);
        var modes = GameModeManager.Instance!;
        modes.IsSinglePlayer = true;
        modes.SetGameMode("DeathMatch");
        (GameManager.Settings.BotCount, GameManager.Settings.RoundSeconds) = (1, 3000);
        world.LoadScene(arena);
        RunUntil(static () => GameManager.Instance is { } match && match.LocalPlayer.Exists() && match.LocalPlayer.Life.CanUseWeapons);
        player = GameManager.Instance!.LocalPlayer!;
        player.Find<WeaponInput>()!.Enabled = player.Find<PlayerInput>()!.Enabled = player.Find<AutoFire>()!.Enabled = false;
        CameraManager.Instance!.SetCameraMode(CameraMode.FPS);
    }

    /// <summary>Places an idle opponent beside the line of fire, so that you can judge what an item hides.</summary>
    void PlaceOpponent()
    {
        const float distance = 9, side = 1.3f;
        var forward = Enumerable.Range(0, 24).Select(static i => Rotations.Yaw(i * 15).Forward()).MaxBy(way =>
            World.Current.Physics.RayCast(player.Chest, way, 40, GameLayers.Solid, out var hit) ? hit.Distance : 40);
        player.PlayerRotation.LookTowards(forward);
        var opponent = GameManager.Instance!.Players.First(p => p != player);
        opponent.Find<BotBrain>()!.Enabled = false;
        opponent.PlayerController.Input = default;
        opponent.Mover.Teleport(player.Object.Position + forward * distance - player.Object.Right * side);
        opponent.PlayerRotation.LookTowards(-forward);
    }

    /// <summary>Renders one row for each weapon to a picture file.</summary>
    public void Save(string file, int[] ids)
    {
        using var sheet = new SKBitmap(Columns * Width, ids.Length * Height);
        using var canvas = new SKCanvas(sheet);
        using var scope = world.Enter();
        for (int row = 0; row < ids.Length; row++)
        {
            int column = 0;
            foreach (bool _ in Phases(ids[row]))
            {
                using var picture = Draw();
                canvas.DrawBitmap(picture, SKRect.Create(column++ * Width, row * Height, Width, Height),
                    new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            }
        }
        using var png = sheet.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.Span);
        Console.WriteLine($"{file}: {string.Join(", ", ids)}");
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
        yield return true;

        if (gun.Grip.HasSecond) gun.Grip.Switch();
        for (float t = 0; t < .7f; t += Frame)
        {
            gun.AimInput = true;
            world.Step(Frame);
        }
        yield return true;

        if (gun.Grip.HasSecond) gun.Grip.Switch();
        gun.AimInput = gun.Handling.DrawSeconds > 0;
        if (!gun.AimInput) Run(.5f);
        bool isStrike = gun.Handling.IsMelee;
        gun.FireInput = true;
        world.Step(Frame);
        Run(isStrike ? .25f : .03f);
        yield return true;

        gun.AimInput = false;
        RunUntil(() => player.Animator.Motion == Motion.Ready);
        if (isStrike) gun.FireInput = true;
        else
        {
            weapons.CurrentWeapon?.SetAmmo(Math.Min(1, weapons.CurrentWeapon.ClipSize - 1), 100);
            gun.ReloadInput = true;
        }
        world.Step(Frame);
        foreach (float phase in isStrike ? strikePhases : phases)
        {
            RunUntil(() => player.Animator.Progress >= phase || player.Animator.Motion == Motion.Ready);
            yield return true;
        }
        gun.EndReload();
    }

    void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += Frame) world.Step(Frame);
    }

    void RunUntil(Func<bool> condition)
    {
        for (int i = 0; i < 3000 && !condition(); i++) world.Step(Frame);
    }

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
