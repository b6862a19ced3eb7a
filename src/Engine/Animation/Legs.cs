using System.Numerics;

namespace Engine;

/// <summary>Bends a body's legs so that its feet stay in place while an attack moves its hips. Otherwise they would slide with every strike.</summary>
internal static class Legs
{
    /// <summary>Longest distance between hip and ankle, as a fraction of the leg's length. The knee of a straight leg would snap forward when it bends.</summary>
    private const float MaxReach = 0.98f;

    /// <summary>Distance that the hips must move until the legs fully adapt. Otherwise the knees would bend suddenly at the start.</summary>
    private const float FullShift = 0.08f;

    /// <param name="pose">The pose to change. Its hips have already moved, but its legs haven't adapted yet.</param>
    /// <param name="hips">The pose of the hips before they moved.</param>
    /// <param name="share">How much (0 to 1) the legs adapt.</param>
    public static void KeepFeet(BoneTree bones, BonePose[] pose, in BonePose hips, float share)
    {
        share *= MathF.Min(1, Vector3.Distance(pose[0].Offset, hips.Offset) / FullShift);
        if (share <= 0)
            return;
        foreach (var (thigh, shin, foot) in bones.Legs)
        {
            Quaternion thighRotation = hips.Turn * pose[thigh].Turn, footRotation = thighRotation * pose[shin].Turn * pose[foot].Turn;
            Vector3 toKnee = OffsetOf(shin), toAnkle = OffsetOf(foot);
            var ankle = JointOf(hips, thigh) + Vector3.Transform(toKnee + Vector3.Transform(toAnkle, pose[shin].Turn), thighRotation);
            var leg = ankle - JointOf(pose[0], thigh);

            // The knee only turns around x. Its angle determines the distance between hip and ankle.
            float distance = MathF.Min(leg.Length(), (toKnee.Length() + toAnkle.Length()) * MaxReach);
            float cosineTerm = toKnee.Y * toAnkle.Y + toKnee.Z * toAnkle.Z, sineTerm = toKnee.Z * toAnkle.Y - toKnee.Y * toAnkle.Z;
            float dotProduct = (distance * distance - toKnee.LengthSquared() - toAnkle.LengthSquared()) / 2 - toKnee.X * toAnkle.X;
            float bend = MathF.Atan2(sineTerm, cosineTerm)
                + MathF.Acos(Math.Clamp(dotProduct / MathF.Sqrt(cosineTerm * cosineTerm + sineTerm * sineTerm), -1, 1));
            var shinRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, bend);

            var straight = Vector3.Transform(toKnee + Vector3.Transform(toAnkle, shinRotation), thighRotation);
            thighRotation = Rotations.Between(straight, leg) * thighRotation;
            Turn(thigh, Quaternion.Conjugate(pose[0].Turn) * thighRotation);
            Turn(shin, shinRotation);
            Turn(foot, Quaternion.Conjugate(thighRotation * shinRotation) * footRotation);
        }

        Vector3 OffsetOf(int bone) => bones.Offsets[bone] + pose[bone].Offset * bones.Stature;

        Vector3 JointOf(in BonePose root, int bone) => root.Offset * bones.Stature + Vector3.Transform(OffsetOf(bone), root.Turn);

        void Turn(int bone, Quaternion rotation) => pose[bone] = pose[bone] with { Turn = Quaternion.Slerp(pose[bone].Turn, rotation, share) };
    }
}
