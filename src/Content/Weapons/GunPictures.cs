using System.Numerics;
using System.Runtime.InteropServices;
using Content.Sprites;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using Engine.Interface;
using Game.Core.Tables;
using Game.Weapons.Guns;
using SkiaSharp;

namespace Content.Weapons;

/// <summary>Pictures and white icons of all weapons, rendered from the right side of their models.</summary>
static class GunPictures
{
    const float Width = 220, Height = 90, Largest = 118;          // units of the picture per unit of the gun

    static readonly SKColorFilter white = Only(0xffffff), edge = Only(0x8fa6cc);

    static SKColorFilter Only(uint rgb) => SKColorFilter.CreateBlendMode(Pen.Ink(rgb, 1), SKBlendMode.SrcIn);

    readonly record struct Face(Vector3 A, Vector3 B, Vector3 C, uint Colour);

    /// <summary>The model is rendered once. Three sizes are kept, each scaled down from the next larger one.</summary>
    public static void Register(int id)
    {
        // In proportion to guns, these would be too small to see.
        float largest = WeaponTable.Instance.Get(id).Kind switch
        {
            WeaponKind.Thrown or WeaponKind.Medkit or WeaponKind.Detonator => float.PositiveInfinity,
            WeaponKind.Knife => 200,
            _ => Largest,
        };
        var drawn = new Lazy<SKImage[]>(() => Draw(FacesOf(id), largest));
        Resources.Register("GunImage/" + id, () => new Sprite(canvas => CopyWithEdge(canvas, drawn.Value), Width, Height));
        Resources.Register("GunWhite/" + id, () => new Sprite(canvas => Copy(canvas, drawn.Value, white), Width, Height));
    }

    /// <summary>The light edge keeps dark weapons visible on dark cards.</summary>
    static void CopyWithEdge(SKCanvas canvas, SKImage[] sizes)
    {
        foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(-1, 0), (1, 0), (0, -1), (0, 1)])
        {
            canvas.Translate(x, y);
            Copy(canvas, sizes, edge);
            canvas.Translate(-x, -y);
        }
        Copy(canvas, sizes, null);
    }

    static void Copy(SKCanvas canvas, SKImage[] sizes, SKColorFilter? colours)
    {
        float wanted = canvas.TotalMatrix.ScaleX * Width;
        using var paint = new SKPaint { ColorFilter = colours };
        canvas.DrawImage(sizes.FirstOrDefault(size => size.Width >= wanted, sizes[^1]), SKRect.Create(Width, Height),
            new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    /// <summary>
    /// Broad weapons are seen slightly from the front, or dual pistols would look like one. Shields are turned further, or they would
    /// look like a stick. Bows and detonators lie on their side, or their icons would be too small to see.
    /// </summary>
    static List<Face> FacesOf(int id)
    {
        var look = GunLook.Of(id);
        var faces = new List<Face>();
        var turn = WeaponTable.Instance.Get(id).Kind switch
        {
            WeaponKind.Bow or WeaponKind.Detonator => Rotations.Euler(-90, 0),
            WeaponKind.Shield => Rotations.Yaw(55),
            _ => Quaternion.Identity,
        };
        Add(faces, look.Body, new(default, turn));
        var still = new GunState(Motion.Ready, 0, look.Grip.Rest, 6, 0);
        foreach (var part in look.Parts)
            if (part.Motion(still) is { } at) Add(faces, part.Mesh, new(Vector3.Transform(at.Position, turn), turn * at.Rotation));
        float left = faces.Min(f => f.A.X), right = faces.Max(f => f.A.X);
        if (right - left < .45f) return faces;
        var lean = new Vector3(0, -.16f, .42f);
        return [.. faces.Select(f => f with { A = f.A + lean * f.A.X, B = f.B + lean * f.B.X, C = f.C + lean * f.C.X })];
    }

    static void Add(List<Face> faces, Mesh mesh, Pose at)
    {
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            Vertex a = mesh.Vertices[mesh.Indices[i]], b = mesh.Vertices[mesh.Indices[i + 1]], c = mesh.Vertices[mesh.Indices[i + 2]];
            var normal = Vector3.Transform(Vector3.Normalize(a.Normal + b.Normal + c.Normal), at.Rotation);
            if (normal.X < -.02f) continue;
            bool glows = (a.Material >> 16 & 255) > 60;
            float light = glows ? 1.2f : .62f + .34f * normal.Y + .3f * normal.X + .1f * normal.Z;
            faces.Add(new(Put(a), Put(b), Put(c), Colour.Shade(a.Colour, light)));
        }
        Vector3 Put(in Vertex v) => at.Position + Vector3.Transform(v.Position, at.Rotation);
    }

    /// <summary>Rendered at a higher resolution without smoothing, then scaled down: this gives smooth edges without seams.</summary>
    static SKImage[] Draw(List<Face> faces, float largest)
    {
        const int finer = 4, wide = (int)Width * finer, high = (int)Height * finer;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var face in faces)
            foreach (var p in (ReadOnlySpan<Vector3>)[face.A, face.B, face.C])
                (min, max) = (Vector2.Min(min, new(p.Z, p.Y)), Vector2.Max(max, new(p.Z, p.Y)));
        var (size, middle) = (max - min, (min + max) / 2);
        float scale = Math.Min(largest, Math.Min((Width - 8) / size.X, (Height - 8) / size.Y)) * finer;
        uint[] pixels = new uint[wide * high];
        float[] nearest = new float[pixels.Length];
        Array.Fill(nearest, float.MinValue);
        foreach (var face in faces) Fill(pixels, nearest, wide, On(face.A), On(face.B), On(face.C), face.Colour | 0xff000000);
        var sizes = new SKImage[3];
        for (int i = sizes.Length - 1, now = wide; i >= 0; i--)
        {
            pixels = Half(pixels, now);
            now /= 2;
            sizes[i] = SKImage.FromPixelCopy(new SKImageInfo(now, pixels.Length / now, SKColorType.Rgba8888, SKAlphaType.Premul),
                MemoryMarshal.AsBytes<uint>(pixels));
        }
        return sizes;

        Vector3 On(Vector3 p) => new(wide / 2 + (p.Z - middle.X) * scale, high / 2 - (p.Y - middle.Y) * scale, p.X);
    }

    /// <summary>Halves the size by averaging four pixels.</summary>
    static uint[] Half(uint[] pixels, int wide)
    {
        int columns = wide / 2;
        uint[] half = new uint[pixels.Length / wide / 2 * columns];
        for (int i = 0; i < half.Length; i++)
        {
            int at = i / columns * 2 * wide + i % columns * 2;
            half[i] = Mean(Mean(pixels[at], pixels[at + 1]), Mean(pixels[at + wide], pixels[at + wide + 1]));
        }
        return half;

        static uint Mean(uint a, uint b) => (a & b) + (((a ^ b) & 0xfefefefe) >> 1);
    }

    /// <summary>Fills every pixel whose centre is inside the triangle, and not behind what is already there.</summary>
    static void Fill(uint[] pixels, float[] nearest, int wide, Vector3 a, Vector3 b, Vector3 c, uint colour)
    {
        float area = Cross(a, b, c.X, c.Y);
        if (area < 0) (b, c, area) = (c, b, -area);
        Vector3 from = Vector3.Min(a, Vector3.Min(b, c)), to = Vector3.Max(a, Vector3.Max(b, c));
        int right = Math.Min(wide - 1, (int)to.X), bottom = Math.Min(pixels.Length / wide - 1, (int)to.Y);
        for (int y = Math.Max(0, (int)from.Y); y <= bottom; y++)
            for (int x = Math.Max(0, (int)from.X); x <= right; x++)
            {
                float ofA = Cross(b, c, x + .5f, y + .5f), ofB = Cross(c, a, x + .5f, y + .5f), ofC = Cross(a, b, x + .5f, y + .5f);
                if (ofA < 0 || ofB < 0 || ofC < 0) continue;
                float near = (a.Z * ofA + b.Z * ofB + c.Z * ofC) / area;
                if (near > nearest[y * wide + x]) (nearest[y * wide + x], pixels[y * wide + x]) = (near, colour);
            }

        static float Cross(Vector3 a, Vector3 b, float x, float y) => (b.X - a.X) * (y - a.Y) - (b.Y - a.Y) * (x - a.X);
    }
}
