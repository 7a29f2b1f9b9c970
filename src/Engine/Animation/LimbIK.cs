using System.Numerics;

namespace Engine.Animation;

/// <summary>Two-bone inverse kinematics for arms and legs.</summary>
public static class LimbIK
{
    /// <summary>
    /// Bends a limb so that its hand or foot reaches the target. The elbow or knee points towards the pole. The shoulder or hip
    /// must already be positioned.
    /// </summary>
    public static void Bend(Vector3[] positions, Quaternion[] rotations, Bone upper, Vector3 target, Vector3 pole)
    {
        int a = (int)upper;
        float first = Humanoid.Length(upper), second = Humanoid.Length(upper + 1);
        var direction = target - positions[a];
        float length = Math.Clamp(direction.Length(), .1f, (first + second) * .999f);
        direction = Vector3.Normalize(direction + new Vector3(0, -1e-6f, 0));
        var sideways = Vector3.Normalize(pole - direction * Vector3.Dot(pole, direction));
        float cosine = (first * first + length * length - second * second) / (2 * first * length),
            sine = MathF.Sqrt(Math.Max(0, 1 - cosine * cosine));
        var joint = positions[a] + (direction * cosine + sideways * sine) * first;
        var end = positions[a] + direction * length;
        var ahead = upper >= Bone.LeftThigh ? sideways : -sideways;
        rotations[a] = BoneRotation(joint - positions[a], ahead);
        rotations[a + 1] = BoneRotation(end - joint, ahead);
        (positions[a + 1], positions[a + 2]) = (joint, end);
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
