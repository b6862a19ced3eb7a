using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Creates a model from its file and the files that it is based on. First collects all bones, colors and shapes. Then builds one mesh per material slot from
/// the shapes that aren't hidden.
/// </summary>
internal sealed partial class ModelReader(string key)
{
    /// <summary>Placeholder for the extra slot that all colors without a slot share. Its number isn't known until all shapes are built.</summary>
    private const int Painted = -1;

    private readonly List<Bone> bones = [];
    private readonly List<(XElement Element, Bone Bone, Matrix4x4 Matrix, bool Mirrored, string File, Palette Colors)> shapes = [];
    private readonly List<(XElement Element, string File)> sockets = [], morphs = [];
    private readonly HashSet<string> hiddenParts = [];
    private string file = "";
    private string plan = "", pose = "";
    private readonly List<(XElement Element, Palette Colors)> newColors = [];
    private bool isDerived, isSoft;
    private Palette colors = new(isFixed: false);
    private BoneTree? sharedBones;

    /// <summary>Attributes that the reader has looked for, by element. Any other attribute is a mistake.</summary>
    private readonly HashSet<(XName Element, XName Attribute)> knownAttributes = [];

    /// <summary>Errors that have been logged. A shape can be read several times, for example for both sides, but is only reported once.</summary>
    private readonly HashSet<string> reported = [];

    /// <summary>Colors by name, either of the model itself or of something that it wears.</summary>
    private sealed class Palette(bool isFixed)
    {
        /// <summary>Whether the colors ignore material slots. True for everything that a model wears, and for models with `slots="no"`.</summary>
        public bool IsFixed = isFixed;

        public readonly Dictionary<string, (string Value, int Slot)> Named = [];

        public readonly HashSet<string> Used = [];
    }

    private sealed class Bone(string name, Bone? parent, Vector3 pivot)
    {
        public string Name => name;
        public Bone? Parent => parent;
        public Vector3 Pivot => pivot;
        public Vector3 Size = Vector3.One, Move;

        /// <summary>The point from which the bone is scaled. The first bone is scaled from the ground, so that the feet stay on it.</summary>
        private Vector3 Middle => parent is null ? pivot with { Y = 0 } : pivot;

        /// <summary>Transforms positions in the file to the rest pose, which includes the scales and offsets of this bone and its parents.</summary>
        public Matrix4x4 Matrix =>
            Matrix4x4.CreateTranslation(-Middle) * Matrix4x4.CreateScale(Size) * Matrix4x4.CreateTranslation(Middle + Move)
                * (parent?.Matrix ?? Matrix4x4.Identity);
    }

    public ModelData Read(XElement root)
    {
        file = key;
        isDerived = Text(root, "base") is not null;
        Collect(root, withShapes: true);
        GatherEyes();
        var tree = new BoneTree([.. bones.Select(b => (b.Name, b.Parent is null ? -1 : bones.IndexOf(b.Parent), Vector3.Transform(b.Pivot, b.Matrix)))]);
        if (sharedBones is not null && sharedBones.Fits(tree))
            tree = sharedBones;
        var builders = new SortedDictionary<int, (Color Color, MeshBuilder Builder)>();
        foreach (var (element, bone, matrix, mirrored, from, palette) in shapes)
            if (!IsHidden(element))
            {
                colors = palette;
                TryRead(element, from, () =>
                {
                    AddShape(element, bone, matrix, mirrored, builders);
                    // Includes the Fan elements around the shape.
                    for (var part = element; part.Name.LocalName != "Bone"; part = part.Parent!)
                        CheckAttributes(part);
                });
            }
        foreach (var (element, palette) in newColors)
            TryRead(element, key, () =>
            {
                if (Text(element, "name") is { } name && !palette.Used.Contains(name))
                    throw new FormatException($"No shape uses the color `{name}`.{Nearest.Hint(name, palette.Used)}");
            });
        // Clothes are shaded with the light of the body that they are made for. Otherwise the seam would be visible.
        var light = plan.Length == 0
            ? null
            : new BodyLight(builders.Values.Select(b => b.Builder), Text(root, "bones") is { } body ? Models.Get(body)?.Light : null);
        int painted = builders.Count == 0 || builders.Last().Key == Painted ? 0 : builders.Last().Key + 1;
        var surfaces = builders.OrderBy(b => b.Key == Painted)
            .Select(b => new ModelSurface(b.Key == Painted ? painted : b.Key, b.Value.Color, b.Value.Builder.Build(key, withBones: true, light))).ToList();
        return new()
        {
            Bones = tree,
            Plan = plan,
            Pose = pose,
            IsSoft = isSoft,
            Surfaces = surfaces,
            Light = light,
            Sockets = ReadSockets(tree, surfaces),
            Shapes = ReadMorphs(tree),
            Bounds = surfaces.Count == 0 ? default : surfaces.Select(s => s.Mesh.Bounds).Aggregate((a, b) => a.Including(b)),
        };
    }

    private void Collect(XElement root, bool withShapes)
    {
        foreach (string link in (string[])["base", "bones"])
            if (Text(root, link) is { } other && Models.ReadFile(other) is { } source)
            {
                string before = file;
                file = other;
                Collect(source, withShapes && link == "base");
                file = before;
                sharedBones ??= Models.Get(other)?.Bones;
            }
        plan = Text(root, "plan") ?? plan;
        pose = Text(root, "pose") ?? pose;
        TryRead(root, file, () =>
        {
            isSoft |= Switch(root, "soft", otherwise: false);
            colors.IsFixed |= !Switch(root, "slots", otherwise: true);
            CheckAttributes(root);
        });
        foreach (var element in root.Elements())
            TryRead(element, file, () => CollectElement(element, parent: null, mirrored: false, withShapes));
    }

    private void CollectElement(XElement element, Bone? parent, bool mirrored, bool withShapes)
    {
        switch (element.Name.LocalName)
        {
            case "Color":
                string name = Text(element, "name") ?? throw new FormatException("A Color element needs a `name`.");
                int slot = Text(element, "slot") is { } number ? int.Parse(number, CultureInfo.InvariantCulture)
                    : colors.Named.TryGetValue(name, out var before) ? before.Slot
                    : Painted;
                // A model that is based on another one mostly changes existing colors, so a new name may be a typo. It is reported later if no shape uses it.
                if (isDerived && file == key && !colors.Named.ContainsKey(name))
                    newColors.Add((element, colors));
                colors.Named[name] = (Text(element, "value") ?? throw new FormatException("A Color element needs a `value`."), slot);
                CheckAttributes(element);
                return;
            case "Wear":
                Wear(element);
                CheckAttributes(element);
                return;
            case "Hide":
                hiddenParts.Add(Text(element, "part") ?? "");
                CheckAttributes(element);
                return;
            case "Socket":
                sockets.Add((element, file));
                return;
            case "Shape" when !withShapes:
                return;
            case "Shape":
                morphs.Add((element, file));
                return;
            case "Bone":
                CollectBone(element, parent, mirrored, withShapes);
                return;
            default:
                if (!withShapes)
                    return;
                if (parent is null)
                    throw new FormatException("A shape must be inside a Bone element.");
                CollectShape(element, parent, Matrix4x4.Identity, mirrored);
                return;
        }
    }

    private void CollectShape(XElement element, Bone bone, Matrix4x4 matrix, bool mirrored)
    {
        if (element.Name.LocalName == "Fan")
        {
            CollectFan(element, bone, matrix, mirrored);
            return;
        }
        shapes.Add((element, bone, matrix, mirrored, file, colors));
        if (Switch(element, "both", otherwise: false))
            shapes.Add((element, bone, matrix, !mirrored, file, colors));
    }

    /// <summary>
    /// Repeats the shapes in a `Fan` element, rotating each copy one step further. The copies fan out evenly to both sides of the original position.
    /// </summary>
    private void CollectFan(XElement element, Bone bone, Matrix4x4 matrix, bool mirrored)
    {
        int count = (int)Number(element, "count", 2);
        var about = Vector(element, "about");
        var step = Vector(element, "turn");
        float shrink = Number(element, "shrink", 1);
        for (int i = 0; i < count; i++)
        {
            float offset = i - (count - 1) / 2f;
            var turned = Matrix4x4.CreateTranslation(-about) * Matrix4x4.CreateScale(MathF.Pow(shrink, MathF.Abs(offset)))
                * Matrix4x4.CreateFromQuaternion(Rotations.FromEuler(step * offset)) * Matrix4x4.CreateTranslation(about) * matrix;
            foreach (var child in element.Elements())
                CollectShape(child, bone, turned, mirrored);
        }
    }

    /// <summary>Gives each row of eyes a separate bone ("Eyes", "Eyes2" and "Eyes3"), so that clips can close and widen them.</summary>
    private void GatherEyes()
    {
        const int maxRows = 3;
        var rows = new List<(Bone Face, Bone Eyes)>();
        for (int i = 0; i < shapes.Count; i++)
        {
            var shape = shapes[i];
            if (shape.Element.Name.LocalName != "Eye" || IsHidden(shape.Element))
                continue;
            TryRead(shape.Element, shape.File, () =>
            {
                var at = Vector3.Transform(Vector(shape.Element, "at"), shape.Matrix) with { X = 0 };
                var row = rows.Find(r => r.Face == shape.Bone && MathF.Abs(r.Eyes.Pivot.Y - at.Y) < 0.03f).Eyes;
                string name = rows.Count == 0 ? "Eyes" : $"Eyes{rows.Count + 1}";
                if (row is null && (rows.Count == maxRows || bones.Exists(b => b.Name == name)))
                    return;
                if (row is null)
                {
                    bones.Add(row = new(name, shape.Bone, at));
                    rows.Add((shape.Bone, row));
                }
                shapes[i] = shape with { Bone = row };
            });
        }
    }

    private bool IsHidden(XElement shape) =>
        Text(shape, "part") is { } part && hiddenParts.Contains(part) || shape.Parent is { Name.LocalName: "Fan" } fan && IsHidden(fan);

    /// <summary>Adds the shapes of another model for the same bones, such as clothes. They keep their own colors.</summary>
    private void Wear(XElement element)
    {
        string other = Text(element, "model") ?? throw new FormatException("A Wear element needs a `model`.");
        if (Models.ReadFile(other) is not { } source)
            return;
        var (before, ownColors) = (file, colors);
        (file, colors) = (other, new(isFixed: true));
        foreach (var child in source.Elements().Where(e => e.Name.LocalName is not ("Socket" or "Shape")))
            TryRead(child, file, () => CollectElement(child, parent: null, mirrored: false, withShapes: true));
        file = before;
        foreach (var child in element.Elements())
            TryRead(child, file, () => CollectElement(child, parent: null, mirrored: false, withShapes: true));
        colors = ownColors;
    }

    private void CollectBone(XElement element, Bone? parent, bool mirrored, bool withShapes)
    {
        string rawName = Text(element, "name") ?? throw new FormatException("A Bone element needs a `name`.");
        string name = mirrored ? AnimationSet.OtherSide(rawName) : rawName;
        var bone = bones.Find(b => b.Name == name);
        var at = Vector(element, "at");
        if (bone is null)
        {
            if (Text(element, "at") is null)
                throw new FormatException($"There is no bone `{name}`. To add it, set its position with `at`.{Nearest.Hint(name, bones.Select(b => b.Name))}");
            bones.Add(bone = new(name, parent, mirrored ? at with { X = -at.X } : at));
        }
        var (size, move) = (Vector(element, "size", Vector3.One), Vector(element, "move"));
        if (withShapes || sharedBones is null)
        {
            bone.Size *= size;
            bone.Move += mirrored ? move with { X = -move.X } : move;
        }
        foreach (var child in element.Elements())
            TryRead(child, file, () => CollectElement(child, bone, mirrored, withShapes));
        bool belongsToOneSide = parent is not null && AnimationSet.OtherSide(parent.Name) != parent.Name;
        bool isMirrored = Switch(element, "mirror", otherwise: true);
        if (!mirrored && !belongsToOneSide && AnimationSet.OtherSide(rawName) != rawName && isMirrored)
            CollectBone(element, parent, mirrored: true, withShapes);
        CheckAttributes(element);
    }

    private Dictionary<string, (int, Vector3, Quaternion)> ReadSockets(BoneTree tree, List<ModelSurface> surfaces)
    {
        var found = new Dictionary<string, (int, Vector3, Quaternion)>();
        foreach (var (element, from) in sockets)
            TryRead(element, from, () =>
            {
                int bone = BoneOf(tree, element);
                var at = Text(element, "at") is null ? tree.Pivots[bone] : Vector3.Transform(Vector(element, "at"), bones[bone].Matrix);
                if (Switch(element, "top", otherwise: false))
                    at.Y = TopAbove(at.X, surfaces);
                found[Text(element, "name") ?? throw new FormatException("A Socket element needs a `name`.")] =
                    (bone, at, Rotations.FromEuler(Vector(element, "turn")));
                CheckAttributes(element);
            });
        return found;
    }

    /// <summary>Returns the height of the body near x. Wings and claws at the sides don't count.</summary>
    private static float TopAbove(float x, List<ModelSurface> surfaces)
    {
        float maxOffset = surfaces.Max(s => s.Mesh.Bounds.Size.X) / 5;
        return surfaces.SelectMany(s => s.Mesh.Positions).Where(p => MathF.Abs(p.X - x) <= maxOffset).Select(p => p.Y).DefaultIfEmpty().Max();
    }

    private List<ModelShape> ReadMorphs(BoneTree tree)
    {
        var found = new List<ModelShape>();
        foreach (var (element, from) in morphs)
            TryRead(element, from, () =>
            {
                XElement[] changes = element.HasElements ? [.. element.Elements()] : [element];
                var poses = changes.Select(change => (BoneOf(tree, change),
                    new BonePose(Rotations.FromEuler(Vector(change, "turn")), Vector(change, "move"), Vector(change, "size", Vector3.One))));
                found.Add(new(Text(element, "name") ?? "", [.. poses], Switch(element, "always", otherwise: false)));
                Array.ForEach([element, .. changes], CheckAttributes);
            });
        return found;
    }

    private int BoneOf(BoneTree tree, XElement element)
    {
        string name = Text(element, "bone") ?? "";
        return tree.IndexOf(name) is >= 0 and var index
            ? index
            : throw new FormatException($"`bone` must be a bone of this model, not `{name}`.{Nearest.Hint(name, tree.Names)}");
    }

    private void TryRead(XElement element, string file, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e) when (e is FormatException or IndexOutOfRangeException or OverflowException)
        {
            string message = $"{file}.xml:{((IXmlLineInfo)element).LineNumber}: {e.Message}";
            if (reported.Add(message))
                Log.Error(message);
        }
    }

    /// <summary>Reports an attribute that has no effect. Call this when the element has been read.</summary>
    private void CheckAttributes(XElement element)
    {
        foreach (var attribute in element.Attributes())
            if (!knownAttributes.Contains((element.Name, attribute.Name)))
            {
                string name = attribute.Name.LocalName;
                var names = knownAttributes.Where(k => k.Element == element.Name).Select(static k => k.Attribute.LocalName);
                throw new FormatException($"{element.Name} has no attribute `{name}`.{Nearest.Hint(name, names)}");
            }
    }

    private string? Text(XElement element, XName name)
    {
        knownAttributes.Add((element.Name, name));
        return element.Attribute(name)?.Value;
    }

    private bool Switch(XElement element, string name, bool otherwise)
    {
        if (Text(element, name) is not { } text)
            return otherwise;
        try
        {
            return (bool)Authoring.Parse(typeof(bool), text)!;
        }
        catch (FormatException e)
        {
            throw new FormatException($"`{name}` can't be \"{text}\": {e.Message}");
        }
    }

    private float Number(XElement element, string name, float otherwise) =>
        Text(element, name) is { } text ? float.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    /// <summary>Reads a list of vectors with two or three numbers each.</summary>
    private T[] Points<T>(XElement element, string name)
        where T : struct => MemoryMarshal.Cast<float, T>(Numbers(element, name)).ToArray();

    private float[] Numbers(XElement element, string name) =>
        Numbers(Text(element, name) ?? throw new FormatException($"The attribute `{name}` is missing."));

    private static float[] Numbers(string text) =>
        [.. text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(static part => float.Parse(part, CultureInfo.InvariantCulture))];

    private Vector3 Vector(XElement element, string name, Vector3 otherwise = default)
    {
        if (Text(element, name) is not { } text)
            return otherwise;
        var numbers = Numbers(text);
        return numbers.Length switch
        {
            1 => new(numbers[0]),
            3 => new(numbers[0], numbers[1], numbers[2]),
            _ => throw new FormatException($"`{name}` must have one or three numbers."),
        };
    }
}
