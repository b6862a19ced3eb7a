using System.Numerics;

namespace Engine;

/// <summary>
/// The bones of a model. In the rest pose all bones have the axes of the model, so a rotation has the same effect on all models: positive x leans forward,
/// positive y turns right, and positive z lifts a limb on the right side.
/// </summary>
public sealed class BoneTree
{
    /// <summary>Height of the hips that the offsets in clips are written for.</summary>
    private const float UsualHeight = 0.65f;

    private readonly Dictionary<string, int> indices = [];
    private readonly Dictionary<Clip, short[]> tracks = [];

    public BoneTree(IReadOnlyList<(string Name, int Parent, Vector3 Pivot)> bones)
    {
        Names = new string[bones.Count];
        Parents = new int[bones.Count];
        Pivots = new Vector3[bones.Count];
        Offsets = new Vector3[bones.Count];
        for (int i = 0; i < bones.Count; i++)
        {
            (Names[i], Parents[i], Pivots[i]) = bones[i];
            Offsets[i] = Parents[i] < 0 ? Pivots[i] : Pivots[i] - Pivots[Parents[i]];
            indices.TryAdd(Names[i], i);
        }
        Seat = Array.ConvertAll(Names, static name =>
            name == "Hips" || name.EndsWith("Leg", StringComparison.Ordinal) || name.EndsWith("Foot", StringComparison.Ordinal));
        Legs = [.. new[] { "Right", "Left" }.Select(side => (IndexOf(side + "UpLeg"), IndexOf(side + "Leg"), IndexOf(side + "Foot")))
            .Where(leg => leg.Item1 >= 0 && Parents[leg.Item1] == 0 && leg.Item2 >= 0 && leg.Item3 >= 0)];
        if (Count > 0 && Pivots[0].Y > UsualHeight / 2)
            Stature = Pivots[0].Y / UsualHeight;
    }

    public int Count => Names.Length;

    /// <summary>Factor for the offsets in clips. It makes tall and small models bend their knees equally far.</summary>
    public float Stature { get; } = 1;

    /// <summary>Names of the bones. Parents come before their children.</summary>
    public string[] Names { get; }

    public int[] Parents { get; }

    /// <summary>Point around which each bone rotates, in the space of the model at rest.</summary>
    public Vector3[] Pivots { get; }

    /// <summary>Offset of each pivot from the pivot of the parent bone.</summary>
    internal Vector3[] Offsets { get; }

    /// <summary>Whether each bone belongs to the hips or legs, which don't move while riding.</summary>
    internal bool[] Seat { get; }

    /// <summary>Bones of the legs that are attached to the first bone, the hips.</summary>
    internal (int Thigh, int Shin, int Foot)[] Legs { get; }

    /// <summary>Returns the index of a bone, or −1 if there is none with this name.</summary>
    public int IndexOf(string name) => indices.GetValueOrDefault(name, -1);

    /// <summary>Returns whether another model has the same bones in the same positions. Clothes for one model then also fit the other.</summary>
    internal bool Fits(BoneTree other)
    {
        if (Count != other.Count)
            return false;
        for (int i = 0; i < Count; i++)
            if (Names[i] != other.Names[i] || Vector3.Distance(Pivots[i], other.Pivots[i]) > 0.001f)
                return false;
        return true;
    }

    /// <summary>Returns the clip's track for each bone, or −1 for bones that the clip doesn't move.</summary>
    internal short[] TracksOf(Clip clip)
    {
        if (tracks.TryGetValue(clip, out var cached))
            return cached;
        var found = new short[Count];
        Array.Fill(found, (short)-1);
        for (int track = 0; track < clip.BoneNames.Length; track++)
            if (IndexOf(clip.BoneNames[track]) is >= 0 and var bone)
                found[bone] = (short)track;
        return tracks[clip] = found;
    }
}

/// <summary>How one bone differs from its rest pose.</summary>
public readonly record struct BonePose(Quaternion Turn, Vector3 Offset, Vector3 Scale)
{
    public static readonly BonePose Rest = new(Quaternion.Identity, Vector3.Zero, Vector3.One);

    public static BonePose Blend(in BonePose a, in BonePose b, float share) => share >= 1
        ? b
        : new(Quaternion.Lerp(a.Turn, b.Turn, share), Vector3.Lerp(a.Offset, b.Offset, share), Vector3.Lerp(a.Scale, b.Scale, share));
}
