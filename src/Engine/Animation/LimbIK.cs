using System.Numerics;

namespace Engine.Animation;

/// <summary>Two-bone inverse kinematics for arms and legs.</summary>
public static class LimbIK
{
    /// <summary>
    /// Bends a limb so that its hand or foot reaches the target. The elbow or knee points towards the pole. The shoulder or hip
    /// must already be positioned.
    /// </summary>
    public static void Bend(Vector3[] places, Quaternion[] turned, Bone upper, Vector3 target, Vector3 pole)
    {
        int a = (int)upper;
        float first = Humanoid.Length(upper), second = Humanoid.Length(upper + 1);
        var way = target - places[a];
        float length = Math.Clamp(way.Length(), .1f, (first + second) * .999f);
        way = Vector3.Normalize(way + new Vector3(0, -1e-6f, 0));
        var aside = Vector3.Normalize(pole - way * Vector3.Dot(pole, way));
        float cosine = (first * first + length * length - second * second) / (2 * first * length),
            sine = MathF.Sqrt(Math.Max(0, 1 - cosine * cosine));
        var joint = places[a] + (way * cosine + aside * sine) * first;
        var end = places[a] + way * length;
        var ahead = upper >= Bone.LeftThigh ? aside : -aside;
        turned[a] = BoneRotation(joint - places[a], ahead);
        turned[a + 1] = BoneRotation(end - joint, ahead);
        (places[a + 1], places[a + 2]) = (joint, end);
    }

    /// <summary>Rotation of a bone that points down along one direction and faces another.</summary>
    static Quaternion BoneRotation(Vector3 down, Vector3 ahead)
    {
        var y = Vector3.Normalize(-down);
        var x = Vector3.Normalize(Vector3.Cross(y, ahead));
        var z = Vector3.Cross(x, y);
        return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }
}
