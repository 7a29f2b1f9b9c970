using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using Engine.Interface;
using Game.Guns;
using SkiaSharp;

namespace Content.Weapons;

/// <summary>Each weapon seen from its right side: as it looks, and white as a sign. Both are drawn from its model.</summary>
static class GunPictures
{
    const float Width = 220, Height = 90, Largest = 118;          // units of the picture for one unit of a gun

    readonly record struct Face(Vector3 A, Vector3 B, Vector3 C, uint Colour)
    {
        public float Depth => A.X + B.X + C.X;
    }

    public static void Offer(int id)
    {
        Resources.Offer("GunImage/" + id, () => new Sprite(canvas => Paint(canvas, FacesOf(id), plain: false), Width, Height));
        Resources.Offer("GunWhite/" + id, () => new Sprite(canvas => Paint(canvas, FacesOf(id), plain: true), Width, Height));
    }

    /// <summary>
    /// From far to near. What is broad is seen a little from ahead, else a pair would look like one and a shield like a
    /// stick.
    /// </summary>
    static List<Face> FacesOf(int id)
    {
        var look = GunLook.Of(id);
        var faces = new List<Face>();
        Add(faces, look.Body, Pose.Zero);
        var still = new GunMoment(Motion.Ready, 0, HandPose.Rest(look.Handling), 6, 0);
        foreach (var part in look.Parts) if (part.Motion(still) is { } at) Add(faces, part.Mesh, at);
        faces.Sort((a, b) => a.Depth.CompareTo(b.Depth));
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

    static void Paint(SKCanvas canvas, List<Face> faces, bool plain)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var face in faces)
            foreach (var p in (ReadOnlySpan<Vector3>)[face.A, face.B, face.C])
                (min, max) = (Vector2.Min(min, new(p.Z, p.Y)), Vector2.Max(max, new(p.Z, p.Y)));
        var size = max - min;
        float scale = Math.Min(Largest, Math.Min((Width - 8) / size.X, (Height - 8) / size.Y));
        var middle = (min + max) / 2;
        // A thin line of the same colour about each face closes the seams between them.
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = .5f,
            StrokeJoin = SKStrokeJoin.Round, Color = SKColors.White };
        using var outline = new SKPathBuilder();
        foreach (var face in faces)
        {
            outline.AddPoly([On(face.A), On(face.B), On(face.C)], true);
            using var path = outline.Detach();
            if (!plain) paint.Color = new((byte)face.Colour, (byte)(face.Colour >> 8), (byte)(face.Colour >> 16));
            canvas.DrawPath(path, paint);
        }
        SKPoint On(Vector3 p) => new(Width / 2 + (p.Z - middle.X) * scale, Height / 2 - (p.Y - middle.Y) * scale);
    }
}
