using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Core.Tables;
using Game.Modes;

namespace Game.Films;

/// <summary>Captions of a shot in the film.</summary>
readonly record struct FilmTitle(string Title, string Subtitle = "");

/// <summary>
/// A short film made in the engine: a flight over an arena, one gun up close and another in action. It
/// builds its own set from the arena's plan.
/// </summary>
sealed class Trailer(World world, ArenaPlan plan, Outfit outfit, int presentedGun, int firedGun, Action<FilmTitle> showTitle)
{
    public const float Seconds = FlightSeconds + PortraitSeconds + FightSeconds + TitleSeconds;
    const float FlightSeconds = 6, PortraitSeconds = 6, FightSeconds = 6, TitleSeconds = 2, EyeHeight = 2.5f;

    readonly SceneObject filmSet = new("film");
    readonly SceneObject cameraObject = new("eye");
    Camera camera = null!;

    /// <summary>Builds the set. Destroying the returned object removes it.</summary>
    public SceneObject Build()
    {
        filmSet.Add(plan.Scenery());
        filmSet.Add(cameraObject);
        camera = cameraObject.Attach(new Camera());
        if (AudioListener.Instance is { } listener) listener.Target = listener.View = cameraObject;
        world.Drawing.Atmosphere = plan.Atmosphere;
        return world.Add(filmSet);
    }

    public IEnumerator<Wait> Play()
    {
        showTitle(new(Texts.Of(ArenaPlan.TitleOf(plan.Name))));
        camera.FieldOfView = 52;
        foreach (float share in ProgressOver(FlightSeconds))
        {
            FlyOver(share);
            yield return Wait.Frame;
        }
        var (place, yaw) = FindOpenSpawn();
        var actor = new FilmActor(outfit, presentedGun);
        Place(actor, place, yaw);
        showTitle(NameOf(presentedGun));
        camera.FieldOfView = 34;
        foreach (float share in ProgressOver(PortraitSeconds))
        {
            Orbit(place, yaw, 34 - 52 * share, 6.4f - 1.4f * share);
            yield return Wait.Frame;
        }
        actor.Fire(firedGun);
        showTitle(NameOf(firedGun));
        camera.FieldOfView = 46;
        foreach (float share in ProgressOver(FightSeconds + TitleSeconds))
        {
            if (share > FightSeconds / (FightSeconds + TitleSeconds)) showTitle(new("ZANTORIX"));
            Orbit(place, yaw, 150 + 22 * share, 5 + 1.5f * share, ahead: 5);
            yield return Wait.Frame;
        }
    }

    /// <summary>Yields the progress from 0 to 1, once per frame.</summary>
    IEnumerable<float> ProgressOver(float seconds)
    {
        for (float passed = 0; passed < seconds; passed += world.FrameTime) yield return passed / seconds;
    }

    static FilmTitle NameOf(int gun)
    {
        var row = WeaponTable.Instance.Get(gun);
        return new(Texts.Of(row.Name), Texts.Of(row.Description));
    }

    void FlyOver(float share)
    {
        float angle = (20 + 70 * share) * Rotations.Degree, distance = Math.Min(plan.HalfSize.X, plan.HalfSize.Y) * (.95f - .25f * share);
        PointCamera(new(MathF.Sin(angle) * distance, 19 - 7 * share, MathF.Cos(angle) * distance), new(0, 3, 0));
    }

    void Orbit(Vector3 feet, float yaw, float angle, float distance, float ahead = 0)
    {
        var side = Vector3.Transform(new(0, 0, distance), Rotations.Yaw(yaw + angle));
        PointCamera(feet + side + new Vector3(0, EyeHeight + .3f, 0), feet + Rotations.Yaw(yaw).Forward() * ahead
            + new Vector3(0, EyeHeight - .3f, 0));
    }

    void PointCamera(Vector3 from, Vector3 to) => cameraObject.SetPose(from, Rotations.Towards(to - from));

    void Place(FilmActor actor, Vector3 place, float yaw)
    {
        var fighter = new SceneObject("fighter") { LocalPosition = place, LocalRotation = Rotations.Yaw(yaw) };
        fighter.Attach(actor);
        filmSet.Add(fighter);
    }

    /// <summary>
    /// The spawn point and direction with the longest free view that leave room for the camera, so that no wall hides the fighter.
    /// </summary>
    (Vector3 Position, float Yaw) FindOpenSpawn()
    {
        const int directions = 24;
        const float maxDistance = 40, cameraDistance = 7, cameraWeight = 10;
        ReadOnlySpan<int> cameraDirections = [-2, -1, 0, 1, 2, 3, 10, 11, 12]; // of both shots, in steps of 15 degrees
        var (best, highest) = ((Position: plan.FreeSpawns[0], Yaw: 0f), 0f);
        float[] free = new float[directions];
        foreach (var spawn in plan.FreeSpawns)
        {
            for (int i = 0; i < directions; i++)
                free[i] = world.Physics.RayCast(spawn + new Vector3(0, EyeHeight, 0), Rotations.Yaw(YawOf(i)).Forward(), maxDistance,
                    GameLayers.Solid, out var hit) ? hit.Distance : maxDistance;
            for (int i = 0; i < directions; i++)
            {
                float room = cameraDistance;
                foreach (int turn in cameraDirections) room = Math.Min(room, free[(i + turn + directions) % directions]);
                if (room * cameraWeight + free[i] is var score && score > highest) (best, highest) = ((spawn, YawOf(i)), score);
            }
        }
        return best;

        static float YawOf(int direction) => direction * 360f / directions;
    }
}
