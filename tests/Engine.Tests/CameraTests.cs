/*
 * Checks where a turned camera sees a point in its viewport, with and without an orthographic
 * size.
 */
using Engine;
using Engine.Drawing;

namespace Tests;

public sealed class CameraTests : GameTest
{
    [Theory]
    [InlineData(0), InlineData(12)]
    public void Points_project_to_the_screen(float orthographic)
    {
        var eye = new SceneObject { LocalPosition = new(5, 3, -10), LocalRotation = Rotations.Euler(15, 40) };
        var camera = eye.Attach(new Camera { OrthographicSize = orthographic });
        World.Add(eye);
        // Right of and above the centre, so both coordinates exceed .5. Depth is 20, measured
        // along Forward, without the sideways offsets.
        var point = eye.Position + eye.Forward * 20 + eye.Right * 4 + eye.Up * 2;
        var seen = camera.ToViewport(point);
        Assert.InRange(seen.X, 0.51f, 1);
        Assert.InRange(seen.Y, 0.51f, 1);
        Assert.Equal(20, seen.Z, 3);
    }
}
