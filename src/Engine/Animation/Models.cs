using System.Collections.Concurrent;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>The triangles of a model that share a material slot.</summary>
/// <param name="Slot">Number of the material slot. Colors without a slot share an extra one.</param>
/// <param name="Color">Color of the slot. The material multiplies the vertex colors by it. White for the extra slot, whose colors are in the mesh.</param>
public sealed record ModelSurface(int Slot, Color Color, Mesh Mesh);

/// <summary>A blend shape: a named change of some bones that can be applied gradually, such as closed eyes or hair under a helmet.</summary>
/// <param name="isBuild">Whether the shape belongs to the body's build and is always applied.</param>
public sealed class ModelShape(string name, (int Bone, BonePose Pose)[] bones, bool isBuild = false)
{
    public string Name => name;

    public bool IsBuild => isBuild;

    internal void ApplyTo(int bone, ref BonePose pose, float share)
    {
        foreach (var (changed, change) in bones)
            if (changed == bone)
                pose = new(
                    pose.Turn * Quaternion.Slerp(Quaternion.Identity, change.Turn, share),
                    pose.Offset + change.Offset * share,
                    pose.Scale * Vector3.Lerp(Vector3.One, change.Scale, share));
    }
}

/// <summary>A model that has been read from its file. Shared by all objects that show it.</summary>
public sealed class ModelData
{
    public required BoneTree Bones { get; init; }

    public required IReadOnlyList<ModelSurface> Surfaces { get; init; }

    /// <summary>Named attachment points on bones, in the space of the model at rest.</summary>
    public required IReadOnlyDictionary<string, (int Bone, Vector3 At, Quaternion Rotation)> Sockets { get; init; }

    public required IReadOnlyList<ModelShape> Shapes { get; init; }

    /// <summary>Name of the file in <c>content/clips</c> that contains the model's clips, or an empty string.</summary>
    public required string Plan { get; init; }

    /// <summary>Name of the record in <c>content/data/poses</c> that defines how the model is posed in its image, or an empty string.</summary>
    public string Pose { get; init; } = "";

    public Bounds Bounds { get; init; }

    /// <summary>Whether heroes can walk through scenery with this model. It then never gets a collider.</summary>
    public bool IsSoft { get; init; }

    internal BodyLight? Light { get; init; }
}

/// <summary>
/// The models in <c>content/models</c>, one XML file each: a tree of named bones with a few simple shapes.
/// All positions are those of the model at rest, facing +z, in world units.
/// <code>
/// &lt;Model plan="beast"&gt;
///   &lt;Color name="fur" value="#6d7690"/&gt;
///   &lt;Bone name="Hips" at="0 0.6 -0.4"&gt;
///     &lt;Limb from="0 0.6 -0.5" to="0 0.7 0.3" r="0.24 0.33" color="fur"/&gt;
///     &lt;Bone name="RightUpLeg" at="0.2 0.5 -0.4"&gt; ... &lt;/Bone&gt;      also creates the left leg
/// </code>
/// <c>base="Wolf"</c> extends another model. Then <c>Color</c> replaces colors, <c>Bone</c> without a position adds shapes to a bone
/// (or gives it a <c>size</c>), and <c>Hide</c> omits the shapes with a <c>part</c> name. Clothes use <c>bones="Hero"</c>, which takes only the bones of the
/// other model.
/// A <c>Socket</c> with <c>top="yes"</c> is placed on the highest point near the center, including the shapes that a variant adds.
/// <c>Fan</c> repeats the shapes in it around a point. <c>Eye</c> is a complete eye. <c>Wear</c> adds the shapes of clothes, with their own colors.
/// <c>soft="yes"</c> is for models that heroes can walk through, such as reeds. <c>slots="no"</c> stores all colors in the mesh instead of in material slots.
/// </summary>
public static class Models
{
    private static readonly ConcurrentDictionary<string, Lazy<ModelData?>> cache = [];

    public static IEnumerable<string> Keys => ContentFiles.List("models", ".xml").Select(file => Path.GetFileNameWithoutExtension(file)!);

    /// <summary>Returns the model with the given key. If there is none or its file is invalid, logs an error and returns null.</summary>
    public static ModelData? Get(string key) =>
        cache.GetOrAdd(key, static key => new(() => ReadFile(key) is { } element ? new ModelReader(key).Read(element) : null)).Value;

    /// <summary>Starts reading a model and its clips in the background. Code that needs them earlier waits for the result.</summary>
    public static void ReadAhead(string key) => Task.Run(() =>
    {
        if (Get(key) is { Plan.Length: > 0 } model)
            AnimationSet.Get(model.Plan);
    }).Forget();

    /// <summary>Creates a model from XML and registers it under the key. For tests and tools.</summary>
    public static ModelData Add(string key, string xml)
    {
        var model = new ModelReader(key).Read(XElement.Parse(xml, LoadOptions.SetLineInfo));
        cache[key] = new(model);
        return model;
    }

    public static bool Exists(string key) => cache.TryGetValue(key, out var found) && found.Value is not null || Files.ContainsKey(key);

    private static Lazy<Dictionary<string, string>> files = new(FindFiles);

    private static Dictionary<string, string> Files => files.Value;

    private static Dictionary<string, string> FindFiles()
    {
        var found = new Dictionary<string, string>();
        foreach (string path in ContentFiles.List("models", ".xml"))
            if (!found.TryAdd(Path.GetFileNameWithoutExtension(path), path))
                Log.Error($"{path}: This file has the same name as {found[Path.GetFileNameWithoutExtension(path)]}. Rename one of them.");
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
