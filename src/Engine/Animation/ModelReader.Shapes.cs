using System.Globalization;
using System.Numerics;
using System.Xml.Linq;

namespace Engine;

// Builds meshes from the shapes in a model's file.
internal sealed partial class ModelReader
{
    /// <summary>Default softness of the shading on bodies: partly rounded, so that the flat faces remain visible. Scenery isn't rounded by default.</summary>
    private const float BodySoftness = 0.62f;

    /// <summary>Edges of a body are only rounded if the dot product of the normals of their faces is greater than this. Scenery has no limit.</summary>
    private const float BodyEdge = 0.25f;

    private void AddShape(XElement element, Bone bone, Matrix4x4 shapeMatrix, bool mirrored, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders)
    {
        var matrix = shapeMatrix * (mirrored ? Matrix4x4.CreateScale(-1, 1, 1) : Matrix4x4.Identity) * bone.Matrix;
        if (element.Name.LocalName == "Eye")
        {
            AddEye(element, mirrored, (color, glow) => Brush(color, glow, fade: null, builders, bone, matrix));
            return;
        }
        string color = Text(element, "color") ?? "#ffffff";
        var builder = Brush(color, Number(element, "glow", 1), Text(element, "fade"), builders, bone, matrix);
        builder.Variety = Number(element, "vary", 0.045f);
        builder.Outlined = Switch(element, "line", otherwise: true);
        (builder.Softness, builder.Edge) = plan.Length > 0 ? (Number(element, "soft", BodySoftness), BodyEdge) : (Number(element, "soft", 0), -1);
        string shape = element.Name.LocalName;
        builder.Paint = Text(element, "paint") is { } paint ? PaintOf(paint) : shape == "Crown" ? Paint.Leaf : Paint.None;
        builder.Sway = Number(element, "sway", shape is "Crown" or "Skirt" or "Frond" ? 0.2f : shape == "Blades" ? 1.6f : 0);
        switch (shape)
        {
            case "Limb":
                var r = Numbers(element, "r");
                builder.Limb(Vector(element, "from"), Vector(element, "to"), r[0], r.Length > 1 ? r[1] : r[0], Sides(7),
                    Number(element, "flat", 1), Number(element, "round", 0.5f), Number(element, "twist", 0));
                return;
            case "Ball":
                builder.Ball(
                    Vector(element, "at"), Vector(element, "r"), Sides(9), (int)Number(element, "rings", 6), Number(element, "rough", 0),
                    Rotation());
                return;
            case "Box":
                builder.Box(Vector(element, "at"), Vector(element, "size"), Number(element, "taper", 1), Rotation(), Number(element, "bevel", 0));
                return;
            case "Lathe":
                builder.Lathe(
                    Vector(element, "at"), Points<Vector2>(element, "profile"), Sides(9), Number(element, "flat", 1),
                    Number(element, "arc", 360), Number(element, "thick", 0), Rotation());
                return;
            case "Membrane":
                builder.Membrane(Points<Vector3>(element, "points"), Number(element, "thick", 0.02f));
                return;
            case "Blade":
                var bevel = Text(element, "bevel") is null ? [0.3f] : Numbers(element, "bevel");
                builder.Blade(Vector(element, "at"), Points<Vector3>(element, "cuts"), Number(element, "thick", 0.06f), new(bevel[0], bevel[^1]),
                    Text(element, "edge") is { } edge ? Baked(edge, Number(element, "glow", 1), FindColor(color).Slot, builders) : builder.Color, Rotation());
                return;
            case "Crown":
                builder.Crown(
                    Vector(element, "at"), Vector(element, "r"), (int)Number(element, "lobes", 12), Sides(12), (int)Number(element, "rings", 7));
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
                    $"Unknown shape `{shape}`. Expected Limb, Ball, Box, Lathe, Membrane, Blade, Eye, Fan, Crown, Skirt, Frond, Blades, Flowers, Roof, "
                        + "Course or Tile.");
        }

        // These are only read for shapes on which they have an effect. On other shapes they are reported as mistakes.
        Quaternion Rotation() => Rotations.FromEuler(Vector(element, "turn"));

        int Sides(int otherwise) => (int)Number(element, "sides", otherwise);
    }

    /// <summary>Returns the mesh builder for the material slot of a color, ready to draw with that color.</summary>
    private MeshBuilder Brush(
        string colorText, float glow, string? fade, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders, Bone bone, Matrix4x4 matrix)
    {
        var (color, slot) = FindColor(colorText);
        if (!builders.TryGetValue(slot, out var surface))
            builders[slot] = surface = (slot == Painted ? Color.White : color, new());
        var builder = surface.Builder;
        builder.Color = Baked(colorText, glow, slot, builders);
        builder.EndColor = fade is null ? null : Baked(fade, glow, slot, builders);
        builder.Bone = bones.IndexOf(bone);
        builder.Matrix = matrix;
        return builder;
    }

    /// <summary>
    /// Returns the vertex color to store in the mesh. In a material slot it is relative to the slot's color, because the material multiplies the two.
    /// </summary>
    private Color Baked(string text, float glow, int slot, SortedDictionary<int, (Color Color, MeshBuilder Builder)> builders)
    {
        var color = FindColor(text).Color;
        if (slot != Painted)
            color = new(Ratio(color.R, builders[slot].Color.R), Ratio(color.G, builders[slot].Color.G), Ratio(color.B, builders[slot].Color.B));
        return (color * glow).WithAlpha(1);

        static float Ratio(float a, float b) => b < 0.01f ? 1 : a / b;
    }

    /// <summary>Adds an eye to a surface: the white or the socket, an iris, a pupil, a highlight and an eyebrow.</summary>
    private void AddEye(XElement element, bool mirrored, Func<string, float, MeshBuilder> brush)
    {
        var at = Vector(element, "at");
        var r = Numbers(element, "r");
        float width = r[0], height = r.Length > 1 ? r[1] : width, depth = r.Length > 2 ? r[2] : width * 0.55f;
        var rotation = Rotations.FromEuler(Vector(element, "turn"));
        string pupil = Text(element, "pupil") ?? "#150f26";
        float glow = Number(element, "glow", 1.3f);
        float frown = Number(element, "frown", 16) * MathF.PI / 180;
        float slit = Number(element, "slit", 0.36f);

        Layer(Text(element, "color") ?? "#fff6e6", 1, Vector2.Zero, Vector2.One, 0, 1, 10);
        if (Text(element, "iris") is { } iris)
            Layer(iris, glow, Vector2.Zero, new(0.7f), 0.62f, 0.5f, 9);
        if (pupil is not ("no" or "false"))
            Layer(pupil, 1, Vector2.Zero, new(slit, slit < 0.3f ? 0.56f : slit * 1.15f), 0.9f, 0.45f, 7);
        if (Switch(element, "spark", otherwise: true))
            Layer("#ffffff", 1.2f, new(mirrored ? -0.28f : 0.28f, 0.36f), new(0.2f), 1, 0.45f, 5);
        if (Text(element, "brow") is not { } brow)
            return;
        var halfBrow = new Vector3(MathF.Cos(frown), MathF.Sin(frown), 0) * width * 1.1f;
        var middle = new Vector3(0, height * 1.08f, depth * 0.7f);
        var bar = Ready(brush(brow, 1));
        bar.Limb(Placed(middle - halfBrow), Placed(middle + halfBrow with { Z = -depth * 1.1f }), width * 0.34f, width * 0.26f, 5);

        void Layer(string color, float glow, Vector2 offset, Vector2 size, float depthShare, float bulge, int sides) =>
            Ready(brush(color, glow)).Dome(
                Placed(new(offset.X * width, offset.Y * height, depthShare * depth)), new(size.X * width, size.Y * height, bulge * depth), sides, rotation);

        Vector3 Placed(Vector3 local) => at + Vector3.Transform(local, rotation);

        static MeshBuilder Ready(MeshBuilder builder)
        {
            builder.Variety = 0;
            builder.Outlined = false;
            builder.Softness = 0.8f;
            return builder;
        }
    }

    private static Paint PaintOf(string text) =>
        Enum.TryParse<Paint>(text, ignoreCase: true, out var paint)
            ? paint
            : throw new FormatException($"Unknown paint `{text}`.{Nearest.Hint(text, Enum.GetNames<Paint>())}");

    /// <summary>Returns a color and its material slot. The text is a color name of the model or #RRGGBB, optionally followed by a factor ("fur*0.8").</summary>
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
            throw new FormatException($"Unknown color `{text}`.{Nearest.Hint(text, colors.Named.Keys)}");
        colors.Used.Add(text);
        return (FindColor(found.Value).Color, colors.IsFixed ? Painted : found.Slot);
    }
}
