using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>The block that frame.glsl declares: written once for each eye that looks at the scene.</summary>
public sealed unsafe class FrameUniforms
{
    /// <summary>The share of the depth range that belongs to the weapon in hand.</summary>
    public const float InHand = 0.05f;
    const int Lamps = 8, Vectors = 20 + 2 * Lamps;

    readonly GL gl;
    readonly uint buffer;
    readonly Vector4[] data = new Vector4[Vectors];
    readonly float[] distances = new float[Lamps];
    Matrix4x4 shadow;

    public FrameUniforms(GL gl)
    {
        this.gl = gl;
        buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        gl.BufferData(BufferTargetARB.UniformBuffer, Vectors * 16, null, BufferUsageARB.DynamicDraw);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, buffer);
    }

    /// <summary>The sun's eye, remembered for all that follow.</summary>
    public void SetShadow(in Matrix4x4 viewProjection)
    {
        shadow = viewProjection;
        SetMatrix(0, viewProjection);
        Send();
    }

    public void Set(Camera camera, Atmosphere air, Effects effects, float time)
    {
        var matrix = camera.ViewMatrix * camera.Projection;
        Matrix4x4.Invert(matrix, out var inverse);
        SetMatrix(0, matrix);
        SetMatrix(4, shadow);
        SetMatrix(8, inverse);
        bool flat = camera.OrthographicSize > 0;
        var eye = camera.Object.Position;
        data[12] = new(eye, flat ? 1 : 0);
        data[13] = new(air.SunDirection, 0);
        data[14] = new(air.Sun, air.Day);
        data[15] = new(air.FromAbove, air.Exposure);
        data[16] = new(air.FromBelow, 0);
        data[17] = new(air.Haze, air.HazeStart, flat ? 0 : 1, 0);
        data[18] = new(time, air.HalfGround.X, air.HalfGround.Y, InHand);
        data[19] = new(camera.Near, camera.Far, camera.Aspect, 0);
        SetLamps(air, effects, eye + camera.Object.Forward * (flat ? 0 : 16));
        Send();
    }

    /// <summary>Flashes first, then the lamps nearest to what is looked at.</summary>
    void SetLamps(Atmosphere air, Effects effects, Vector3 centre)
    {
        Array.Clear(data, 20, 2 * Lamps);
        int count = 0;
        for (int i = effects.FlashCount - 1; i >= 0 && count < Lamps / 2; i--) Put(count++, effects.Flashing(i));
        int first = count;
        for (int l = 0; l < air.Lamps.Count; l++)
        {
            var lamp = air.Lamps[l];
            float distance = Vector3.DistanceSquared(lamp.Position, centre);
            int at = count;
            while (at > first && distances[at - 1] > distance) at--;
            if (at >= Lamps) continue;
            for (int i = Math.Min(count, Lamps - 1); i > at; i--)
            {
                distances[i] = distances[i - 1];
                data[20 + i] = data[19 + i];
                data[20 + Lamps + i] = data[19 + Lamps + i];
            }
            distances[at] = distance;
            Put(at, lamp);
            count = Math.Min(count + 1, Lamps);
        }
    }

    void Put(int i, Lamp lamp)
    {
        data[20 + i] = new(lamp.Position, lamp.Reach);
        data[20 + Lamps + i] = new(lamp.Colour, 0);
    }

    void SetMatrix(int at, in Matrix4x4 m)
    {
        data[at] = new(m.M11, m.M12, m.M13, m.M14);
        data[at + 1] = new(m.M21, m.M22, m.M23, m.M24);
        data[at + 2] = new(m.M31, m.M32, m.M33, m.M34);
        data[at + 3] = new(m.M41, m.M42, m.M43, m.M44);
    }

    void Send()
    {
        gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        fixed (Vector4* p = data) gl.BufferSubData(BufferTargetARB.UniformBuffer, 0, Vectors * 16, p);
    }
}
