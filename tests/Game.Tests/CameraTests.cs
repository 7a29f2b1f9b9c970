using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Match.Cameras;

namespace Tests;

public sealed class CameraTests : GameTest
{
    [Fact]
    public void A_wall_brings_the_camera_near_at_once_and_it_goes_back_gently()
    {
        var arm = new CameraArm();
        var watched = World.Add("watched");
        float Away()
        {
            World.Step(World.PhysicsStep);
            return -arm.Hold(default, Quaternion.Identity, new(0, 0, -6), watched).Position.Z;
        }
        Assert.Equal(6, Away(), .01f);
        var wall = World.Add(new SceneObject("wall") { LocalPosition = new(0, 0, -3) });
        wall.Attach(new BoxCollider(new(9, 9, 1)));
        Assert.Equal(2.1f, Away(), .01f);
        wall.Destroy();
        Assert.InRange(Away(), 2.1f, 3);
        for (int i = 0; i < 100; i++) Away();
        Assert.Equal(6, Away(), .05f);
    }
}
