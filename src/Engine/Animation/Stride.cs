using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>Measures how fast a model's feet push the ground back in a walking clip.</summary>
internal static class Stride
{
    private const int Samples = 24;

    /// <summary>Height above the ground at which a foot still touches it, as a fraction of the model's height.</summary>
    private const float Contact = 0.03f;

    private static readonly ConcurrentDictionary<(ModelData, Clip), float> cache = [];

    /// <summary>Returns the speed in units per second at which the model walks without sliding, or 0 if it has no feet.</summary>
    public static float SpeedOf(ModelData model, Clip clip) => cache.GetOrAdd((model, clip), static key => Measure(key.Item1, key.Item2));

    private static float Measure(ModelData model, Clip clip)
    {
        var soles = SolesOf(model);
        var positions = new Vector3[Samples + 1][];
        for (int i = 0; i <= Samples; i++)
            positions[i] = SolesAt(model.Bones, clip, (float)i / Samples, soles);
        float ground = soles.Count > 0 ? positions.Min(static soles => soles.Min(static sole => sole.Y)) + model.Bounds.Size.Y * Contact : 0, sum = 0;
        int steps = 0;
        for (int i = 0; i < Samples; i++)
        {
            // Of all feet on the ground, the fastest one pushes. The others are just being lifted or put down.
            float fastest = 0;
            for (int sole = 0; sole < soles.Count; sole++)
                if (positions[i][sole].Y < ground && positions[i + 1][sole].Y < ground)
                    fastest = MathF.Max(fastest, positions[i][sole].Z - positions[i + 1][sole].Z);
            if (fastest > 0)
            {
                sum += fastest;
                steps++;
            }
        }
        return steps > 0 ? sum / steps * Samples / clip.Length : 0;
    }

    /// <summary>Returns the middle of the sole of each limb that reaches the ground at rest.</summary>
    private static List<(int Bone, Vector3 Point)> SolesOf(ModelData model)
    {
        // Plain loops, because a model has thousands of vertices, and it is measured in the frame in which it starts to walk.
        float height = model.Bounds.Size.Y, ground = float.PositiveInfinity;
        var lowest = new float[model.Bones.Count];
        Array.Fill(lowest, float.PositiveInfinity);
        foreach (var surface in model.Surfaces)
            if (surface.Mesh.Bones is { } bones)
                for (int i = 0; i < bones.Length; i++)
                    lowest[bones[i]] = MathF.Min(lowest[bones[i]], surface.Mesh.Positions[i].Y);
        for (int bone = 0; bone < lowest.Length; bone++)
            if (AnimationSet.OtherSide(model.Bones.Names[bone]) == model.Bones.Names[bone])
                lowest[bone] = float.PositiveInfinity;
            else
                ground = MathF.Min(ground, lowest[bone]);
        if (ground >= height * 0.2f)
            return [];

        var sums = new Vector4[lowest.Length];
        foreach (var surface in model.Surfaces)
            if (surface.Mesh.Bones is { } bones)
                for (int i = 0; i < bones.Length; i++)
                    if (surface.Mesh.Positions[i].Y < lowest[bones[i]] + height * Contact)
                        sums[bones[i]] += new Vector4(surface.Mesh.Positions[i], 1);
        var soles = new List<(int, Vector3)>();
        for (int bone = 0; bone < lowest.Length; bone++)
            if (lowest[bone] < ground + height * Contact * 2)
                soles.Add((bone, new Vector3(sums[bone].X, sums[bone].Y, sums[bone].Z) / sums[bone].W));
        return soles;
    }

    /// <summary>Returns where the soles are at a position (0 to 1) of the clip.</summary>
    private static Vector3[] SolesAt(BoneTree bones, Clip clip, float progress, List<(int Bone, Vector3 Point)> soles)
    {
        var tracks = bones.TracksOf(clip);
        var (frame, fraction) = clip.FrameAt(MathF.Min(progress, 0.9999f));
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
