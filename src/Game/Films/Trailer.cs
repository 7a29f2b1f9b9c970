using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Core.Tables;
using Game.Modes;

namespace Game.Films;

/// <summary>Captions of a shot in the film.</summary>
readonly record struct FilmTitle(string Title, string About = "");

/// <summary>
/// A short film made in the engine: a flight over an arena, one gun up close and another in action. It
/// builds its own set from the arena's plan.
/// </summary>
sealed class Trailer(World world, ArenaPlan plan, Outfit worn, int shown, int fired, Action<FilmTitle> write)
{
    public const float Seconds = Flight + Portrait + Fight + End;
    const float Flight = 6, Portrait = 6, Fight = 6, End = 2, Eyes = 2.5f;

    readonly SceneObject set = new("film");
    readonly SceneObject eye = new("eye");
    Camera camera = null!;

    /// <summary>Builds the set. Destroying the returned object removes it.</summary>
    public SceneObject Build()
    {
        set.Add(plan.Scenery());
        set.Add(eye);
        camera = eye.Attach(new Camera());
        world.Drawing.Atmosphere = plan.Atmosphere;
        return world.Add(set);
    }

    public IEnumerator<Wait> Play()
    {
        write(new(Texts.Of(ArenaPlan.TitleOf(plan.Name))));
        camera.FieldOfView = 52;
        foreach (float share in Over(Flight))
        {
            FlyOver(share);
            yield return Wait.Frame;
        }
        var (place, towards) = OpenPlace();
        var actor = new Actor(worn, shown);
        Put(actor, place, towards);
        write(NameOf(shown));
        camera.FieldOfView = 34;
        foreach (float share in Over(Portrait))
        {
            LookAround(place, towards, 34 - 52 * share, 6.4f - 1.4f * share);
            yield return Wait.Frame;
        }
        actor.Fire(fired);
        write(NameOf(fired));
        camera.FieldOfView = 46;
        foreach (float share in Over(Fight + End))
        {
            if (share > Fight / (Fight + End)) write(new("ZANTORIX"));
            LookAround(place, towards, 150 + 22 * share, 5 + 1.5f * share, ahead: 5);
            yield return Wait.Frame;
        }
    }

    /// <summary>Yields the progress from 0 to 1, once per frame.</summary>
    IEnumerable<float> Over(float seconds)
    {
        for (float passed = 0; passed < seconds; passed += world.FrameTime) yield return passed / seconds;
    }

    static FilmTitle NameOf(int gun)
    {
        var row = WeaponTable.Instance.GetWeaponUpgradeDataOf(gun);
        return new(Texts.Of(row.Name), Texts.Of(row.Purpose));
    }

    void FlyOver(float share)
    {
        float angle = (20 + 70 * share) * Rotations.Degree, away = Math.Min(plan.HalfSize.X, plan.HalfSize.Y) * (.95f - .25f * share);
        Look(new(MathF.Sin(angle) * away, 19 - 7 * share, MathF.Cos(angle) * away), new(0, 3, 0));
    }

    void LookAround(Vector3 feet, float towards, float turned, float away, float ahead = 0)
    {
        var side = Vector3.Transform(new(0, 0, away), Rotations.Yaw(towards + turned));
        Look(feet + side + new Vector3(0, Eyes + .3f, 0), feet + Rotations.Yaw(towards).Forward() * ahead + new Vector3(0, Eyes - .3f, 0));
    }

    void Look(Vector3 from, Vector3 to) => eye.SetPose(from, Rotations.Towards(to - from));

    void Put(Actor actor, Vector3 place, float towards)
    {
        var fighter = new SceneObject("fighter") { LocalPosition = place, LocalRotation = Rotations.Yaw(towards) };
        fighter.Attach(actor);
        set.Add(fighter);
    }

    /// <summary>The spawn point with the most open space, and the direction with the longest free view.</summary>
    (Vector3 Place, float Towards) OpenPlace()
    {
        const int ways = 12;
        const float far = 40;
        var (best, room) = ((Place: plan.FreeSpawns[0], Towards: 0f), 0f);
        foreach (var place in plan.FreeSpawns)
        {
            float least = far, most = 0, towards = 0;
            for (int i = 0; i < ways; i++)
            {
                float yaw = i * 360f / ways;
                var way = Rotations.Yaw(yaw).Forward();
                float free = world.Physics.RayCast(place + new Vector3(0, Eyes, 0), way, far, GameLayers.Solid, out var hit)
                    ? hit.Distance : far;
                least = Math.Min(least, free);
                if (free > most) (most, towards) = (free, yaw);
            }
            if (least * 3 + most > room) (best, room) = ((place, towards), least * 3 + most);
        }
        return best;
    }
}
