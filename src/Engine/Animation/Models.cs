using System.Collections.Concurrent;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>The triangles of a model that share a material slot.</summary>
/// <param name="Slot">The number of the slot. What has a fixed colour comes after all named slots: in slot 0 of a model without any.</param>
/// <param name="Color">The authored colour of the slot: the mesh itself is white there. White for fixed colours, which stand in the mesh.</param>
public sealed record ModelSurface(int Slot, Color Color, Mesh Mesh);

/// <summary>A blend shape: a named change of some bones that can be turned on by degrees: closed eyes, hair under a helmet.</summary>
/// <param name="isBuild">How this body is built: always on.</param>
public sealed class ModelShape(string name, (int Bone, BonePose Pose)[] bones, bool isBuild = false)
{
    public string Name => name;

    public bool IsBuild => isBuild;

    internal void ApplyTo(int bone, ref BonePose pose, float part)
    {
        foreach (var (changed, change) in bones)
            if (changed == bone)
                pose = new(
                    pose.Turn * Quaternion.Slerp(Quaternion.Identity, change.Turn, part),
                    pose.Offset + change.Offset * part,
                    pose.Scale * Vector3.Lerp(Vector3.One, change.Scale, part));
    }
}

/// <summary>What a model's file describes, ready to be shown: the same for all creatures that use it.</summary>
public sealed class ModelData
{
    public required BoneTree Bones { get; init; }

    public required IReadOnlyList<ModelSurface> Surfaces { get; init; }

    /// <summary>Named places on bones, in the space of the model at rest.</summary>
    public required IReadOnlyDictionary<string, (int Bone, Vector3 At, Quaternion Turn)> Sockets { get; init; }

    public required IReadOnlyList<ModelShape> Shapes { get; init; }

    /// <summary>The clips it moves by, below <c>content/clips</c>.</summary>
    public required string Plan { get; init; }

    /// <summary>How it lies in its picture: a record of <c>content/data/poses</c>.</summary>
    public string Pose { get; init; } = "";

    public Bounds Bounds { get; init; }

    /// <summary>A hero walks through it, however high it stands.</summary>
    public bool IsSoft { get; init; }

    internal BodyLight? Light { get; init; }
}

/// <summary>
/// The models below <c>content/models</c>, one XML file each: a tree of named bones that carry a few simple shapes.
/// All places are those of the model at rest, facing +z, in units of the world.
/// <code>
/// &lt;Model plan="beast"&gt;
///   &lt;Color name="fur" value="#6d7690"/&gt;
///   &lt;Bone name="Hips" at="0 0.6 -0.4"&gt;
///     &lt;Limb from="0 0.6 -0.5" to="0 0.7 0.3" r="0.24 0.33" color="fur"/&gt;
///     &lt;Bone name="RightUpLeg" at="0.2 0.5 -0.4"&gt; ... &lt;/Bone&gt;      the left one comes by itself
/// </code>
/// <c>base="Wolf"</c> starts from another model: then <c>Color</c> replaces colours, <c>Bone</c> without a place adds shapes to a bone
/// (or gives it a <c>size</c>), and <c>Hide</c> leaves out what stands under a <c>part</c> name. <c>bones="Hero"</c> takes only its bones, for what is worn.
/// A <c>Socket</c> with <c>top="yes"</c> lies on the highest point near the middle, whatever a variant adds.
/// <c>Fan</c> repeats the shapes in it around a place; <c>Eye</c> is a whole eye.
/// <c>soft="yes"</c> lets a hero walk through it, as through reeds. <c>slots="no"</c> bakes all colours into one surface. <c>Wear</c> takes in the shapes of something worn, with colours of its own.
/// </summary>
public static class Models
{
    private static readonly ConcurrentDictionary<string, Lazy<ModelData?>> known = [];

    public static IEnumerable<string> Keys => ContentFiles.List("models", ".xml").Select(file => Path.GetFileNameWithoutExtension(file)!);

    /// <summary>The model of a key; null with a log line when there is none.</summary>
    public static ModelData? Get(string key) =>
        known.GetOrAdd(key, static key => new(() => ReadFile(key) is { } element ? new ModelReader(key).Read(element) : null)).Value;

    /// <summary>Reads a model and its moves on another core; whoever wants them earlier waits for the rest.</summary>
    public static void ReadAhead(string key) => Task.Run(() =>
    {
        if (Get(key) is { Plan.Length: > 0 } model)
            AnimationSet.Get(model.Plan);
    }).Forget();

    /// <summary>A model given as text: for tests and tools. Later look-ups find it under the key.</summary>
    public static ModelData Add(string key, string xml)
    {
        var made = new ModelReader(key).Read(XElement.Parse(xml, LoadOptions.SetLineInfo));
        known[key] = new(made);
        return made;
    }

    public static bool Exists(string key) => known.TryGetValue(key, out var found) && found.Value is not null || Files.ContainsKey(key);

    private static Lazy<Dictionary<string, string>> files = new(FindFiles);

    private static Dictionary<string, string> Files => files.Value;

    private static Dictionary<string, string> FindFiles()
    {
        var found = new Dictionary<string, string>();
        foreach (string path in ContentFiles.List("models", ".xml"))
            if (!found.TryAdd(Path.GetFileNameWithoutExtension(path), path))
                Log.Error($"{path}: the model stands in {found[Path.GetFileNameWithoutExtension(path)]} already.");
        return found;
    }

    internal static XElement? ReadFile(string key)
    {
        if (!Files.TryGetValue(key, out var file))
        {
            Log.Error($"There is no model \"{key}\".{Nearest.Hint(key, Files.Keys)}");
            return null;
        }
        try
        {
            return ContentFiles.ReadText(file) is { } text ? XElement.Parse(text, LoadOptions.SetLineInfo) : null;
        }
        catch (XmlException e)
        {
            Log.Error($"{file}:{e.LineNumber}: {e.Message}");
            return null;
        }
    }
}
