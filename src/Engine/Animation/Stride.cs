using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>Measures how fast a model's feet push the ground back in a walking clip.</summary>
internal static class Stride
{
    private const int Samples = 24;

    /// <summary>Height above the ground at which a foot still touches it, as a fraction of the model's height.</summary>
    private const float Contact = 0.03f;

    private static readonly ConcurrentDictionary<(ModelData, Clip), float> known = [];

    /// <summary>Returns the speed in units per second at which the model walks without sliding, or 0 if it has no feet.</summary>
    public static float SpeedOf(ModelData model, Clip clip) => known.GetOrAdd((model, clip), static key => Measure(key.Item1, key.Item2));

    private static float Measure(ModelData model, Clip clip)
    {
        var soles = SolesOf(model);
        var places = new Vector3[Samples + 1][];
        for (int i = 0; i <= Samples; i++)
            places[i] = Place(model.Bones, clip, (float)i / Samples, soles);
        float ground = soles.Count > 0 ? places.Min(static soles => soles.Min(static sole => sole.Y)) + model.Bounds.Size.Y * Contact : 0, sum = 0;
        int steps = 0;
        for (int i = 0; i < Samples; i++)
        {
            // Of all feet on the ground, the fastest one pushes. The others are just being lifted or put down.
            float fastest = 0;
            for (int sole = 0; sole < soles.Count; sole++)
                if (places[i][sole].Y < ground && places[i + 1][sole].Y < ground)
                    fastest = MathF.Max(fastest, places[i][sole].Z - places[i + 1][sole].Z);
            if (fastest > 0)
                (sum, steps) = (sum + fastest, steps + 1);
        }
        return steps > 0 ? sum / steps * Samples / clip.Length : 0;
    }

    /// <summary>Returns the middle of the sole of each limb that reaches the ground at rest.</summary>
    private static List<(int Bone, Vector3 Point)> SolesOf(ModelData model)
    {
        var limbs = model.Surfaces
            .SelectMany(static s => (s.Mesh.Bones ?? []).Zip(s.Mesh.Positions, static (bone, point) => (Bone: (int)bone, Point: point)))
            .Where(vertex => AnimationSet.OtherSide(model.Bones.Names[vertex.Bone]) != model.Bones.Names[vertex.Bone])
            .GroupBy(static vertex => vertex.Bone, static vertex => vertex.Point)
            .Select(static limb => (Bone: limb.Key, Points: limb.ToList(), Low: limb.Min(static point => point.Y))).ToList();
        float height = model.Bounds.Size.Y, ground = limbs.Count > 0 ? limbs.Min(static limb => limb.Low) : 0;
        var soles = new List<(int, Vector3)>();
        foreach (var (bone, points, low) in limbs)
            if (low < ground + height * Contact * 2 && ground < height * 0.2f)
            {
                var sole = points.FindAll(point => point.Y < low + height * Contact);
                soles.Add((bone, sole.Aggregate(Vector3.Add) / sole.Count));
            }
        return soles;
    }

    /// <summary>Returns where the soles are at a position (0 to 1) of the clip.</summary>
    private static Vector3[] Place(BoneTree bones, Clip clip, float part, List<(int Bone, Vector3 Point)> soles)
    {
        var tracks = bones.TracksOf(clip);
        var (frame, fraction) = clip.FrameAt(MathF.Min(part, 0.9999f));
        var matrices = new Matrix4x4[bones.Count];
        for (int i = 0; i < matrices.Length; i++)
        {
            var pose = tracks[i] >= 0 ? clip.Sample(tracks[i], frame, fraction) : BonePose.Rest;
            matrices[i] = Matrix4x4.CreateScale(pose.Scale) * Matrix4x4.CreateFromQuaternion(pose.Turn)
                * Matrix4x4.CreateTranslation(bones.Offsets[i] + pose.Offset * bones.Stature)
                * (bones.Parents[i] < 0 ? Matrix4x4.Identity : matrices[bones.Parents[i]]);
        }
        return [.. soles.Select(sole => Vector3.Transform(sole.Point - bones.Pivots[sole.Bone], matrices[sole.Bone]))];
    }
}
