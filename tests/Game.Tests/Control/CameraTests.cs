using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Control.Cameras;

namespace Tests;

public sealed class CameraTests : GameTest
{
    [Fact]
    public void Walls_pull_the_camera_in_immediately_and_release_it_smoothly()
    {
        var arm = new CameraArm();
        var watched = World.Add("watched");
        float Away()
        {
            World.Step(World.PhysicsStep);
            return -arm.PlaceCamera(default, Quaternion.Identity, new(0, 0, -6), watched).Position.Z;
        }
        Assert.Equal(6, Away(), .01f);
        var wall = World.Add(new SceneObject("wall") { LocalPosition = new(0, 0, -3) });
        wall.Attach(new BoxCollider(new(9, 9, 1)));
        Assert.Equal(1.9f, Away(), .01f);
        wall.Destroy();
        Assert.InRange(Away(), 1.9f, 3);
        for (int i = 0; i < 100; i++) Away();
        Assert.Equal(6, Away(), .05f);
    }

    [Fact]
    public void Turning_the_back_to_a_wall_moves_the_camera_calmly()
    {
        World.Add(new SceneObject("wall") { LocalPosition = new(5, 0, -1.2f) }).Attach(new BoxCollider(new(8.4f, 9, .5f)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        float before = 0, fastest = 0;
        for (float yaw = 0; yaw > -60; yaw -= 2)
        {
            World.Step(World.PhysicsStep);
            float away = arm.PlaceCamera(default, Rotations.Yaw(yaw), new(0, 0, -6), watched).Position.Length();
            if (yaw == 0) Assert.InRange(away, 2.9f, 6);
            (before, fastest) = (away, Math.Max(fastest, before - away));
        }
        Assert.InRange(before, 0, 2);
        Assert.InRange(fastest, 0, 1.8f);
    }

    /// <summary>The mouse reports its movement in every second frame.</summary>
    [Fact]
    public void Turning_towards_a_wall_with_a_slow_mouse_does_not_shake_the_camera()
    {
        World.Add(new SceneObject("wall") { LocalPosition = new(3, 0, 0) }).Attach(new BoxCollider(new(1, 9, 60)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        float before = 6;
        for (int frame = 0; frame < 60; frame++)
        {
            World.Step(1 / 240f);
            float away = arm.PlaceCamera(default, Rotations.Yaw(frame / 2 * -1.5f), new(0, 0, -6), watched).Position.Length();
            Assert.InRange(away, 0, before + .001f);
            before = away;
        }
    }

    [Theory]
    [InlineData(9, 1.9f)]                                          // a wall
    [InlineData(.5f, 6)]                                           // a post, which the camera ignores
    public void The_camera_ignores_slim_obstacles(float width, float away)
    {
        World.Add(new SceneObject("thing") { LocalPosition = new(0, 0, -3) }).Attach(new BoxCollider(new(width, 9, width > 1 ? 1 : width)));
        World.Step(World.PhysicsStep);
        var camera = new CameraArm().PlaceCamera(default, Quaternion.Identity, new(0, 0, -6), World.Add("watched"));
        Assert.Equal(-away, camera.Position.Z, .01f);
    }

    [Fact]
    public void The_camera_looks_over_the_other_shoulder_if_a_wall_is_behind_the_usual_one()
    {
        var wall = World.Add(new SceneObject("wall") { LocalPosition = new(2.5f, 0, -2) });
        wall.Attach(new BoxCollider(new(4, 9, 2)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        Vector3 Camera()
        {
            for (int i = 0; i < 100; i++)
            {
                World.Step(World.PhysicsStep);
                arm.PlaceCamera(default, Quaternion.Identity, new(1.3f, 0, -5), watched);
            }
            return arm.PlaceCamera(default, Quaternion.Identity, new(1.3f, 0, -5), watched).Position;
        }
        Assert.Equal(-1.3f, Camera().X, .1f);
        arm = new();                                              // after a respawn, it does so at once
        Assert.Equal(-1.3f, arm.PlaceCamera(default, Quaternion.Identity, new(1.3f, 0, -5), watched).Position.X, .1f);
        wall.Destroy();
        Assert.Equal(new Vector3(1.3f, 0, -5), Camera(), (a, b) => Vector3.Distance(a, b) < .1f);
    }

    [Fact]
    public void Running_past_a_row_of_walls_changes_the_shoulder_only_once()
    {
        for (int i = 0; i < 4; i++)
            World.Add(new SceneObject("wall") { LocalPosition = new(3, 0, i * 12) }).Attach(new BoxCollider(new(4, 9, 1)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        int changes = 0;
        float side = 1;
        for (float z = -5; z < 41; z += 1 / 6f)
        {
            World.Step(1 / 60f);
            if (arm.PlaceCamera(new(0, 0, z), Quaternion.Identity, new(1.35f, 0, -5.7f), watched).Position.X * side > -.5f) continue;
            side = -side;
            changes++;
        }
        Assert.Equal(1, changes);
    }

    [Fact]
    public void The_camera_stays_on_the_players_side_of_a_wall()
    {
        World.Add(new SceneObject("wall") { LocalPosition = new(2, 0, 0) }).Attach(new BoxCollider(new(1, 9, 30)));
        World.Step(World.PhysicsStep);
        var camera = new CameraArm().PlaceCamera(default, Quaternion.Identity, new(4, 0, -6), World.Add("watched"));
        Assert.InRange(camera.Position.X, 0, 1.5f);
    }

    [Fact]
    public void Strafing_in_front_of_a_wall_moves_the_camera_to_the_other_shoulder_without_a_jump()
    {
        World.Add(new SceneObject("wall") { LocalPosition = new(8, 0, -3) }).Attach(new BoxCollider(new(8, 9, 1)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        float before = 0;
        for (float x = 0; x < 3.5f; x += 1 / 6f)
        {
            World.Step(1 / 60f);
            float behind = -arm.PlaceCamera(new(x, 0, 0), Quaternion.Identity, new(1.35f, 0, -5.7f), watched).Position.Z;
            if (x > 0) Assert.InRange(behind, before - 1, before + 1);
            before = behind;
        }
    }

    [Fact]
    public void The_camera_follows_through_a_doorway_below_its_lintel()
    {
        World.Add(new SceneObject("lintel") { LocalPosition = new(0, 5, 0) }).Attach(new BoxCollider(new(9, 2, 1)));
        var (arm, watched) = (new CameraArm(), World.Add("watched"));
        var before = Vector3.Zero;
        for (float z = -3; z < 8; z += .2f)
        {
            World.Step(1 / 60f);
            var eye = new Vector3(0, 3.3f, z);
            var camera = arm.PlaceCamera(eye, Quaternion.Identity, new(0, .8f, -6), watched).Position;
            if (z > -3) Assert.InRange(Vector3.Distance(before, camera), 0, .9f);
            before = camera;
        }
    }
}
