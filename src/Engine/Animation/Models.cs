using System.Collections.Concurrent;
using System.Globalization;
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
/// <c>slots="no"</c> bakes all colours into one surface. <c>Wear</c> takes in the shapes of something worn, with colours of its own.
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
            Moves.Get(model.Plan);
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

internal sealed class ModelReader(string key)
{
    /// <summary>Stands for the slot of everything with a fixed colour until the others are known.</summary>
    private const int Painted = -1;

    /// <summary>Round enough to look painted, flat enough to stay a toy.</summary>
    private const float BodySoftness = 0.62f;

    /// <summary>Faces of a body that meet at a sharper angle keep their edge (cosine); on scenery none do.</summary>
    private const float BodyEdge = 0.25f;

    private readonly List<Bone> bones = [];
    private readonly List<(XElement Element, Bone Bone, Matrix4x4 Place, bool Mirrored, string File, Palette Colors)> shapes = [];
    private readonly List<(XElement Element, string File)> sockets = [], morphs = [];
    private readonly HashSet<string> hidden = [];
    private string file = "";
    private string plan = "", pose = "";
    private readonly List<(XElement Element, Palette Colors)> newColors = [];
    private bool isChanged;
    private Palette colors = new(false);
    private BoneTree? borrowed;

    /// <summary>Colours by name: those of the model itself, or of something that it wears.</summary>
    private sealed class Palette(bool isFixed)
    {
        /// <summary>No slots: what a model wears brings none, and most people need none.</summary>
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

        /// <summary>A size grows from here: the first bone's from the ground, so that feet stay on it.</summary>
        private Vector3 Middle => parent is null ? pivot with { Y = 0 } : pivot;

        /// <summary>From the written place to the one at rest, after sizes and moves of this bone and its parents.</summary>
        public Matrix4x4 Place =>
            Matrix4x4.CreateTranslation(-Middle) * Matrix4x4.CreateScale(Size) * Matrix4x4.CreateTranslation(Middle + Move)
                * (parent?.Place ?? Matrix4x4.Identity);
    }

    public ModelData Read(XElement root)
    {
        file = key;
        isChanged = Text(root, "base") is not null;
        Take(root, withShapes: true);
        GatherEyes();
        BoneTree tree;
        tree = new([.. bones.Select(b => (b.Name, b.Parent is null ? -1 : bones.IndexOf(b.Parent), Vector3.Transform(b.Pivot, b.Place)))]);
        if (borrowed is not null && borrowed.Fits(tree))
            tree = borrowed;
        var builders = new SortedDictionary<int, (Color Color, MeshBuilder Builder)>();
        foreach (var (element, bone, place, mirrored, from, palette) in shapes)
            if (!IsHidden(element))
            {
                colors = palette;
                Guarded(element, from, () => AddShape(element, bone, place, mirrored, builders));
            }
        foreach (var (element, palette) in newColors)
            Guarded(element, key, () =>
            {
                if (Text(element, "name") is { } name && !palette.Used.Contains(name))
                    throw new FormatException($"no shape has the colour `{name}`.{Nearest.Hint(name, palette.Used)}");
            });
        // What is worn takes the light of the body below it, so that nobody sees where one ends.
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
            Surfaces = surfaces,
            Light = light,
            Sockets = ReadSockets(tree, surfaces),
            Shapes = ReadMorphs(tree),
            Bounds = surfaces.Count == 0 ? default : surfaces.Select(s => s.Mesh.Bounds).Aggregate((a, b) => a.Including(b)),
        };
    }

    private void Take(XElement root, bool withShapes)
    {
        foreach (string link in (string[])["base", "bones"])
            if (Text(root, link) is { } other && Models.ReadFile(other) is { } source)
            {
                string before = file;
                file = other;
                Take(source, withShapes && link == "base");
                file = before;
                borrowed ??= Models.Get(other)?.Bones;
            }
        plan = Text(root, "plan") ?? plan;
        pose = Text(root, "pose") ?? pose;
        if (Text(root, "slots") == "no")
            colors.IsFixed = true;
        foreach (var element in root.Elements())
            Guarded(element, file, () => TakeElement(element, null, mirrored: false, withShapes));
    }

    private void TakeElement(XElement element, Bone? parent, bool mirrored, bool withShapes)
    {
        switch (element.Name.LocalName)
        {
            case "Color":
                string name = Text(element, "name") ?? throw new FormatException("a colour needs a name");
                int slot = Text(element, "slot") is { } number ? int.Parse(number, CultureInfo.InvariantCulture)
                    : colors.Named.TryGetValue(name, out var before) ? before.Slot
                    : Painted;
                // A model that starts from another one mostly changes colours; a wrong name would change none.
                if (isChanged && file == key && !colors.Named.ContainsKey(name))
                    newColors.Add((element, colors));
                colors.Named[name] = (Text(element, "value") ?? throw new FormatException("a colour needs a value"), slot);
                return;
            case "Wear":
                Wear(element);
                return;
            case "Hide":
                hidden.Add(Text(element, "part") ?? "");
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
                TakeBone(element, parent, mirrored, withShapes);
                return;
            default:
                if (!withShapes)
                    return;
                if (parent is null)
                    throw new FormatException("a shape belongs below a bone");
                TakeShape(element, parent, Matrix4x4.Identity, mirrored);
                return;
        }
    }

    private void TakeShape(XElement element, Bone bone, Matrix4x4 place, bool mirrored)
    {
        if (element.Name.LocalName == "Fan")
        {
            TakeFan(element, bone, place, mirrored);
            return;
        }
        shapes.Add((element, bone, place, mirrored, file, colors));
        if (Text(element, "both") == "yes")
            shapes.Add((element, bone, place, !mirrored, file, colors));
    }

    /// <summary>The same shapes again and again, each turned a step further; the drawn ones stand in the middle.</summary>
    private void TakeFan(XElement element, Bone bone, Matrix4x4 place, bool mirrored)
    {
        int count = (int)Number(element, "count", 2);
        var about = Vector(element, "about");
        var step = Vector(element, "turn");
        float shrink = Number(element, "shrink", 1);
        for (int i = 0; i < count; i++)
        {
            float away = i - (count - 1) / 2f;
            var turned = Matrix4x4.CreateTranslation(-about) * Matrix4x4.CreateScale(MathF.Pow(shrink, MathF.Abs(away)))
                * Matrix4x4.CreateFromQuaternion(Rotations.FromEuler(step * away)) * Matrix4x4.CreateTranslation(about) * place;
            foreach (var child in element.Elements())
                TakeShape(child, bone, turned, mirrored);
        }
    }

    /// <summary>Eyes side by side get a bone of their own: "Eyes", further rows "Eyes2" and "Eyes3". So clips can close and widen them.</summary>
    private void GatherEyes()
    {
        const int MostRows = 3;
        var rows = new List<(Bone Face, Bone Eyes)>();
        for (int i = 0; i < shapes.Count; i++)
        {
            var shape = shapes[i];
            if (shape.Element.Name.LocalName != "Eye" || IsHidden(shape.Element))
                continue;
            Guarded(shape.Element, shape.File, () =>
            {
                var at = Vector3.Transform(Vector(shape.Element, "at"), shape.Place) with { X = 0 };
                var row = rows.Find(r => r.Face == shape.Bone && MathF.Abs(r.Eyes.Pivot.Y - at.Y) < 0.03f).Eyes;
                string name = rows.Count == 0 ? "Eyes" : $"Eyes{rows.Count + 1}";
                if (row is null && (rows.Count == MostRows || bones.Exists(b => b.Name == name)))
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
        Text(shape, "part") is { } part && hidden.Contains(part) || shape.Parent is { Name.LocalName: "Fan" } fan && IsHidden(fan);

    /// <summary>Takes in the shapes of something made for the same bones, with colours of its own.</summary>
    private void Wear(XElement element)
    {
        string other = Text(element, "model") ?? throw new FormatException("what to wear is named by `model`");
        if (Models.ReadFile(other) is not { } source)
            return;
        var (before, ownColors) = (file, colors);
        (file, colors) = (other, new(isFixed: true));
        foreach (var child in source.Elements().Where(e => e.Name.LocalName is not ("Socket" or "Shape")))
            Guarded(child, file, () => TakeElement(child, null, mirrored: false, withShapes: true));
        file = before;
        foreach (var child in element.Elements())
            Guarded(child, file, () => TakeElement(child, null, mirrored: false, withShapes: true));
        colors = ownColors;
    }

    private void TakeBone(XElement element, Bone? parent, bool mirrored, bool withShapes)
    {
        string written = Text(element, "name") ?? throw new FormatException("a bone needs a name");
        string name = mirrored ? Moves.OtherSide(written) : written;
        var bone = bones.Find(b => b.Name == name);
        if (bone is null)
        {
            if (Text(element, "at") is null)
                throw new FormatException($"there is no bone `{name}` yet, so it needs a place.{Nearest.Hint(name, bones.Select(b => b.Name))}");
            var at = Vector(element, "at");
            bones.Add(bone = new(name, parent, mirrored ? at with { X = -at.X } : at));
        }
        if (withShapes || borrowed is null)
        {
            bone.Size *= Vector(element, "size", Vector3.One);
            var move = Vector(element, "move");
            bone.Move += mirrored ? move with { X = -move.X } : move;
        }
        foreach (var child in element.Elements())
            Guarded(child, file, () => TakeElement(child, bone, mirrored, withShapes));
        bool belongsToOneSide = parent is not null && Moves.OtherSide(parent.Name) != parent.Name;
        if (!mirrored && !belongsToOneSide && Moves.OtherSide(written) != written && Text(element, "mirror") != "no")
            TakeBone(element, parent, mirrored: true, withShapes);
    }

    private void AddShape(XElement element, Bone bone, Matrix4x4 place, bool mirrored, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders)
    {
        var whole = place * (mirrored ? Matrix4x4.CreateScale(-1, 1, 1) : Matrix4x4.Identity) * bone.Place;
        if (element.Name.LocalName == "Eye")
        {
            AddEye(element, mirrored, (color, glow) => Brush(color, glow, null, builders, bone, whole));
            return;
        }
        string color = Text(element, "color") ?? "#ffffff";
        var builder = Brush(color, Number(element, "glow", 1), Text(element, "fade"), builders, bone, whole);
        builder.Variety = Number(element, "vary", 0.045f);
        builder.Outlined = Text(element, "line") != "no";
        (builder.Softness, builder.Edge) = plan.Length > 0 ? (Number(element, "soft", BodySoftness), BodyEdge) : (Number(element, "soft", 0), -1);
        string shape = element.Name.LocalName;
        builder.Paint = Text(element, "paint") is { } paint ? PaintOf(paint) : shape == "Crown" ? Paint.Leaf : Paint.None;
        builder.Sway = Number(element, "sway", shape is "Crown" or "Skirt" or "Frond" ? 0.2f : shape == "Blades" ? 1.6f : 0);
        var turn = Rotations.FromEuler(Vector(element, "turn"));
        int sides = (int)Number(element, "sides", 0);
        switch (shape)
        {
            case "Limb":
                var r = Numbers(element, "r");
                builder.Limb(Vector(element, "from"), Vector(element, "to"), r[0], r.Length > 1 ? r[1] : r[0], sides > 0 ? sides : 7,
                    Number(element, "flat", 1), Number(element, "round", 0.5f), Number(element, "twist", 0));
                return;
            case "Ball":
                builder.Ball(
                    Vector(element, "at"), Vector(element, "r"), sides > 0 ? sides : 9, (int)Number(element, "rings", 6), Number(element, "rough", 0), turn);
                return;
            case "Box":
                builder.Box(Vector(element, "at"), Vector(element, "size"), Number(element, "taper", 1), turn, Number(element, "bevel", 0));
                return;
            case "Lathe":
                var profile = Numbers(element, "profile");
                var points = new Vector2[profile.Length / 2];
                for (int i = 0; i < points.Length; i++)
                    points[i] = new(profile[i * 2], profile[i * 2 + 1]);
                builder.Lathe(
                    Vector(element, "at"), points, sides > 0 ? sides : 9, Number(element, "flat", 1),
                    Number(element, "arc", 360), Number(element, "thick", 0), turn);
                return;
            case "Membrane":
                var corners = Numbers(element, "points");
                var rim = new Vector3[corners.Length / 3];
                for (int i = 0; i < rim.Length; i++)
                    rim[i] = new(corners[i * 3], corners[i * 3 + 1], corners[i * 3 + 2]);
                builder.Membrane(rim, Number(element, "thick", 0.02f));
                return;
            case "Blade":
                var edges = Numbers(element, "cuts");
                var cuts = new Vector3[edges.Length / 3];
                for (int i = 0; i < cuts.Length; i++)
                    cuts[i] = new(edges[i * 3], edges[i * 3 + 1], edges[i * 3 + 2]);
                var bevel = Text(element, "bevel") is null ? [0.3f] : Numbers(element, "bevel");
                builder.Blade(Vector(element, "at"), cuts, Number(element, "thick", 0.06f), new(bevel[0], bevel[^1]),
                    Text(element, "edge") is { } edge ? Baked(edge, Number(element, "glow", 1), FindColor(color).Slot, builders) : builder.Color, turn);
                return;
            case "Crown":
                builder.Crown(
                    Vector(element, "at"), Vector(element, "r"), (int)Number(element, "lobes", 12), sides > 0 ? sides : 12, (int)Number(element, "rings", 7));
                return;
            case "Skirt":
                builder.Skirt(
                    Vector(element, "at"), Number(element, "radius", 1), Number(element, "height", 1),
                    (int)Number(element, "tips", 9), Number(element, "twist", 0));
                return;
            case "Frond":
                builder.Frond(
                    Vector(element, "at"), Number(element, "angle", 0), Number(element, "length", 2), Number(element, "rise", 1),
                    Number(element, "droop", 2), Number(element, "width", 0.6f));
                return;
            case "Blades":
                builder.Blades(
                    Vector(element, "at"), Number(element, "radius", 0.3f), (int)Number(element, "count", 12),
                    Number(element, "height", 0.4f), Number(element, "width", 0.12f));
                return;
            case "Flowers":
                builder.Flowers(
                    Vector(element, "at"), Number(element, "radius", 0.7f), (int)Number(element, "count", 16),
                    Number(element, "height", 0.3f), Number(element, "size", 0.1f),
                    FindColor(Text(element, "heart") ?? "#f2d870").Color);
                return;
            case "Roof":
                builder.Roof(
                    Vector(element, "at"), Number(element, "half", 2), Number(element, "fall", 2), Number(element, "length", 4),
                    (int)Number(element, "rows", 6), (int)Number(element, "across", 8));
                return;
            case "Tile":
                builder.Tile(Number(element, "size", 4), Number(element, "rim", 0.3f), Number(element, "depth", 0));
                return;
            case "Course":
                var size = Numbers(element, "size");
                builder.Course(Vector(element, "from"), Vector(element, "to"), new(size[0], size[^1]), Number(element, "stone", 0.55f));
                return;
            default:
                throw new FormatException(
                    $"`{shape}` is no shape: Limb, Ball, Box, Lathe, Membrane, Blade, Eye, Fan, Crown, Skirt, Frond, Blades, Flowers, Roof, "
                        + "Course or Tile expected");
        }
    }

    /// <summary>The mesh that a colour belongs to, ready to draw with it.</summary>
    private MeshBuilder Brush(
        string colorText, float glow, string? fade, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders, Bone bone, Matrix4x4 place)
    {
        var (color, slot) = FindColor(colorText);
        if (!builders.TryGetValue(slot, out var surface))
            builders[slot] = surface = (slot == Painted ? Color.White : color, new());
        var builder = surface.Builder;
        builder.Color = Baked(colorText, glow, slot, builders);
        builder.EndColor = fade is null ? null : Baked(fade, glow, slot, builders);
        builder.Bone = bones.IndexOf(bone);
        builder.Place = place;
        return builder;
    }

    /// <summary>What stands in the mesh. In a slot only the differences from its colour do, for the material brings the colour.</summary>
    private Color Baked(string text, float glow, int slot, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders)
    {
        var color = FindColor(text).Color;
        if (slot != Painted)
            color = new(Ratio(color.R, builders[slot].Color.R), Ratio(color.G, builders[slot].Color.G), Ratio(color.B, builders[slot].Color.B));
        return (color * glow).WithAlpha(1);

        static float Ratio(float a, float b) => b < 0.01f ? 1 : a / b;
    }

    /// <summary>An eye that lies on a surface: white or socket, iris, pupil, a spark of light above, and a brow that frowns or wonders.</summary>
    private void AddEye(XElement element, bool mirrored, Func<string, float, MeshBuilder> brush)
    {
        var at = Vector(element, "at");
        var r = Numbers(element, "r");
        float wide = r[0], high = r.Length > 1 ? r[1] : wide, deep = r.Length > 2 ? r[2] : wide * 0.55f;
        var turn = Rotations.FromEuler(Vector(element, "turn"));
        string pupil = Text(element, "pupil") ?? "#150f26";
        float slit = Number(element, "slit", 0.36f);

        Layer(Text(element, "color") ?? "#fff6e6", 1, Vector2.Zero, Vector2.One, 0, 1, 10);
        if (Text(element, "iris") is { } iris)
            Layer(iris, Number(element, "glow", 1.3f), Vector2.Zero, new(0.7f), 0.62f, 0.5f, 9);
        if (pupil != "no")
            Layer(pupil, 1, Vector2.Zero, new(slit, slit < 0.3f ? 0.56f : slit * 1.15f), 0.9f, 0.45f, 7);
        if (Text(element, "spark") != "no")
            Layer("#ffffff", 1.2f, new(mirrored ? -0.28f : 0.28f, 0.36f), new(0.2f), 1, 0.45f, 5);
        if (Text(element, "brow") is not { } brow)
            return;
        float frown = Number(element, "frown", 16) * MathF.PI / 180;
        var along = new Vector3(MathF.Cos(frown), MathF.Sin(frown), 0) * wide * 1.1f;
        var middle = new Vector3(0, high * 1.08f, deep * 0.7f);
        var bar = Ready(brush(brow, 1));
        bar.Limb(Placed(middle - along), Placed(middle + along with { Z = -deep * 1.1f }), wide * 0.34f, wide * 0.26f, 5);

        void Layer(string color, float glow, Vector2 aside, Vector2 size, float ahead, float bulge, int sides) =>
            Ready(brush(color, glow)).Dome(
                Placed(new(aside.X * wide, aside.Y * high, ahead * deep)), new(size.X * wide, size.Y * high, bulge * deep), sides, turn);

        Vector3 Placed(Vector3 local) => at + Vector3.Transform(local, turn);

        static MeshBuilder Ready(MeshBuilder builder)
        {
            (builder.Variety, builder.Outlined, builder.Softness) = (0, false, 0.8f);
            return builder;
        }
    }

    private static Paint PaintOf(string text) =>
        Enum.TryParse<Paint>(text, ignoreCase: true, out var paint)
            ? paint
            : throw new FormatException($"`{text}` is no paint.{Nearest.Hint(text, Enum.GetNames<Paint>())}");

    /// <summary>A colour of the model by name or as #RRGGBB, with a factor if one follows ("fur*0.8").</summary>
    private (Color Color, int Slot) FindColor(string text)
    {
        int star = text.IndexOf('*');
        if (star > 0)
        {
            var (color, slot) = FindColor(text[..star]);
            return ((color * float.Parse(text[(star + 1)..], CultureInfo.InvariantCulture)).WithAlpha(1), slot);
        }
        if (text.StartsWith('#'))
            return (Color.Parse(text), Painted);
        if (!colors.Named.TryGetValue(text, out var found))
            throw new FormatException($"there is no colour `{text}`.{Nearest.Hint(text, colors.Named.Keys)}");
        colors.Used.Add(text);
        return (FindColor(found.Value).Color, colors.IsFixed ? Painted : found.Slot);
    }

    private Dictionary<string, (int, Vector3, Quaternion)> ReadSockets(BoneTree tree, List<ModelSurface> surfaces)
    {
        var found = new Dictionary<string, (int, Vector3, Quaternion)>();
        foreach (var (element, from) in sockets)
            Guarded(element, from, () =>
            {
                int bone = BoneOf(tree, element);
                var at = Text(element, "at") is null ? tree.Pivots[bone] : Vector3.Transform(Vector(element, "at"), bones[bone].Place);
                if (Text(element, "top") == "yes")
                    at.Y = TopAbove(at.X, surfaces);
                found[Text(element, "name") ?? throw new FormatException("a socket needs a name")] = (bone, at, Rotations.FromEuler(Vector(element, "turn")));
            });
        return found;
    }

    /// <summary>How high a body stands around its middle: wings and claws beside it do not count.</summary>
    private static float TopAbove(float x, List<ModelSurface> surfaces)
    {
        float near = surfaces.Max(s => s.Mesh.Bounds.Size.X) / 5;
        return surfaces.SelectMany(s => s.Mesh.Positions).Where(p => MathF.Abs(p.X - x) <= near).Select(p => p.Y).DefaultIfEmpty().Max();
    }

    private List<ModelShape> ReadMorphs(BoneTree tree)
    {
        var found = new List<ModelShape>();
        foreach (var (element, from) in morphs)
            Guarded(element, from, () =>
            {
                var changes = (element.HasElements ? element.Elements() : [element]).Select(change => (BoneOf(tree, change),
                    new BonePose(Rotations.FromEuler(Vector(change, "turn")), Vector(change, "move"), Vector(change, "size", Vector3.One))));
                found.Add(new(Text(element, "name") ?? "", [.. changes], Text(element, "always") == "yes"));
            });
        return found;
    }

    private static int BoneOf(BoneTree tree, XElement element)
    {
        string name = Text(element, "bone") ?? "";
        return tree.IndexOf(name) is >= 0 and var index ? index : throw new FormatException($"there is no bone `{name}`.{Nearest.Hint(name, tree.Names)}");
    }

    private static void Guarded(XElement element, string file, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e) when (e is FormatException or IndexOutOfRangeException or OverflowException)
        {
            Log.Error($"{file}.xml:{((IXmlLineInfo)element).LineNumber}: {e.Message}");
        }
    }

    private static string? Text(XElement element, string name) => element.Attribute(name)?.Value;

    private static float Number(XElement element, string name, float otherwise) =>
        Text(element, name) is { } text ? float.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    private static float[] Numbers(XElement element, string name) =>
        [.. (Text(element, name) ?? throw new FormatException($"`{name}` is missing")).Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
            .Select(part => float.Parse(part, CultureInfo.InvariantCulture))];

    private static Vector3 Vector(XElement element, string name, Vector3 otherwise = default)
    {
        if (Text(element, name) is null)
            return otherwise;
        var numbers = Numbers(element, name);
        return numbers.Length switch
        {
            1 => new(numbers[0]),
            3 => new(numbers[0], numbers[1], numbers[2]),
            _ => throw new FormatException($"`{name}` needs three numbers"),
        };
    }
}
