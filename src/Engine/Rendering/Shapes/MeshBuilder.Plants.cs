using System.Numerics;

namespace Engine;

// Plants. Most have normals that point up or outward, so that they look soft despite their flat faces.
public sealed partial class MeshBuilder
{
    /// <summary>Angle in radians that spreads points evenly, without visible rows.</summary>
    private const float GoldenAngle = 2.39996f;

    /// <summary>Adds a ball of leaves with soft lobes and darker gaps between them. <see cref="EndColor"/> is the color at its bottom.</summary>
    public void Crown(Vector3 center, Vector3 radii, int lobes = 12, int sides = 12, int rings = 7)
    {
        const float swelling = 0.14f;
        var tops = new Vector3[lobes];
        for (int i = 0; i < lobes; i++)
        {
            float height = 1 - 1.7f * (i + 0.5f) / lobes, angle = i * GoldenAngle, width = MathF.Sqrt(1 - height * height);
            tops[i] = new(width * MathF.Cos(angle), height, width * MathF.Sin(angle));
        }
        float edgeCosine = MathF.Cos(1.9f / MathF.Sqrt(lobes));
        var oldEndColor = EndColor;
        EndColor ??= Color * 0.5f;
        BeginPlant();
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < sides; i++)
            {
                var (a, b, c, d) = (At(i, ring), At(i + 1, ring), At(i, ring + 1), At(i + 1, ring + 1));
                bool odd = ring % 2 == 1;
                if (ring > 0)
                    Leaves(a, odd ? d : c, b);
                if (ring < rings - 1)
                    Leaves(odd ? a : b, c, d);
            }
        EndColor = oldEndColor;

        void Leaves((Vector3 At, float Shade) a, (Vector3 At, float Shade) b, (Vector3 At, float Shade) c)
        {
            if (Vector3.Dot(Vector3.Cross(b.At - a.At, c.At - a.At), a.At + b.At + c.At - 3 * center) < 0)
                (b, c) = (c, b);
            Face(a.At, b.At, c.At, a.Shade, b.Shade, c.Shade, Vary(), Away);
        }

        Vector3 Away(Vector3 at) => (at - center) / (radii * radii);

        (Vector3, float) At(int i, int ring)
        {
            float polarAngle = MathF.PI * ring / rings, angle = (i % sides + ring % 2 * 0.5f) * MathF.Tau / sides;
            var direction = new Vector3(MathF.Sin(polarAngle) * MathF.Cos(angle), MathF.Cos(polarAngle), MathF.Sin(polarAngle) * MathF.Sin(angle));
            float maxCosine = -1;
            foreach (var top in tops)
                maxCosine = MathF.Max(maxCosine, Vector3.Dot(direction, top));
            // 1 on top of a lobe, 0 between two lobes.
            float lobe = Maths.Clamp01((maxCosine - edgeCosine) / (1 - edgeCosine));
            lobe = lobe * (2 - lobe);
            return (center + direction * radii * (1 + swelling * lobe), Maths.Clamp01(0.5f - 0.62f * direction.Y + 0.34f * (1 - lobe)));
        }
    }

    /// <summary>Adds one layer of a fir tree: a cone whose rim hangs down in tips. <see cref="EndColor"/> is the color of the tips.</summary>
    /// <param name="top">Top of the cone, at the trunk.</param>
    public void Skirt(Vector3 top, float radius, float height, int tips = 9, float twist = 0)
    {
        BeginPlant(isOutlined: true);
        for (int i = 0; i < tips; i++)
        {
            float brightness = Vary();
            // Two corners halfway out, and two notches in the rim. The tip is between them.
            Vector3 high = At(i, 0.5f, 0.36f), higher = At(i + 1, 0.5f, 0.36f), notch = At(i, 0.8f, 0.74f), next = At(i + 1, 0.8f, 0.74f);
            Vector3 ridge = At(i + 0.5f, 0.58f, 0.36f), tip = At(i + 0.5f, i % 2 == 0 ? 1 : 0.92f, 1);
            Needles(top, high, ridge, 0, 0.4f, 0.45f);
            Needles(top, ridge, higher, 0, 0.45f, 0.4f);
            Needles(high, notch, ridge, 0.4f, 0.5f, 0.45f);
            Needles(ridge, notch, tip, 0.45f, 0.5f, 1);
            Needles(ridge, tip, next, 0.45f, 1, 0.5f);
            Needles(ridge, next, higher, 0.45f, 0.5f, 0.4f);

            void Needles(Vector3 a, Vector3 b, Vector3 c, float shadeA, float shadeB, float shadeC)
            {
                if (Vector3.Cross(b - a, c - a).Y < 0)
                    (b, c, shadeB, shadeC) = (c, b, shadeC, shadeB);
                Face(a, b, c, shadeA, shadeB, shadeC, brightness, Away);
            }
        }

        Vector3 At(float number, float radiusShare, float heightShare)
        {
            float angle = (number + twist) * MathF.Tau / tips;
            return top + new Vector3(MathF.Cos(angle) * radius * radiusShare, -height * heightShare, MathF.Sin(angle) * radius * radiusShare);
        }

        Vector3 Away(Vector3 at) => ((at - top).WithY(0).Unit() + new Vector3(0, 0.8f, 0)).Unit();
    }

    /// <summary>Adds a palm leaf: pairs of leaflets on a rib that first rises and then hangs down.</summary>
    /// <param name="angle">Direction of the leaf in degrees around the trunk.</param>
    public void Frond(Vector3 foot, float angle, float length, float rise, float droop, float width)
    {
        const int pairs = 9;
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        Vector3 direction = new(cos, 0, sin), sideDirection = new(-sin, 0, cos);
        BeginPlant();
        for (int i = 0; i < pairs; i++)
        {
            float from = 0.06f + i * 0.94f / pairs, to = from + 1.5f / pairs, widthShare = MathF.Sin(MathF.PI * MathF.Min(0.98f, 0.16f + from * 0.8f));
            float brightness = Vary();
            for (int side = -1; side <= 1; side += 2)
            {
                var tip = Rib(MathF.Min(1.12f, to + 0.07f)) + sideDirection * (side * width * widthShare) - new Vector3(0, 0.22f * width * widthShare, 0);
                Sheet(Rib(from), Rib(MathF.Min(1, to)), tip, from * 0.7f, from * 0.7f + 0.2f, 1, brightness);
            }
        }

        Vector3 Rib(float progress) => foot + direction * (length * progress) + new Vector3(0, rise * progress - droop * progress * progress, 0);
    }

    /// <summary>Adds individual blades of grass. They are lit like the ground, so they seem to grow out of it.</summary>
    public void Blades(Vector3 middle, float radius, int count, float height, float width)
    {
        float oldVariety = Variety;
        Variety = 1;
        BeginPlant();
        for (int i = 0; i < count; i++)
        {
            float angle = i * GoldenAngle, distance = radius * MathF.Sqrt((i + 0.5f) / count),
                bladeHeight = height * (0.78f + 0.22f * Vary()) * (1 - 0.25f * distance / radius);
            var (sin, cos) = MathF.SinCos(angle * 1.7f);
            var foot = middle + new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * distance;
            var half = new Vector3(cos, 0, sin) * (width / 2);
            var tipOffset = new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * (bladeHeight * 0.38f * Vary());
            // One side is enough, because low plants are drawn from both sides.
            Face(foot - half, foot + half, foot + tipOffset + new Vector3(0, bladeHeight, 0), 0, 0, 1, 1, Up);
        }
        Variety = oldVariety;
    }

    /// <summary>Adds open flowers without stems above the grass: flat cups with a differently colored center.</summary>
    public void Flowers(Vector3 middle, float radius, int count, float height, float size, Color heart)
    {
        const int petals = 6;
        BeginPlant();
        var petal = Color;
        for (int i = 0; i < count; i++)
        {
            float angle = i * GoldenAngle, distance = radius * MathF.Sqrt((i + 0.4f) / count);
            float brightness = Vary(), petalLength = size * (0.8f + 0.4f * Random()), flowerHeight = height * (0.75f + 0.5f * Random());
            var at = middle + new Vector3(MathF.Cos(angle) * distance, flowerHeight, MathF.Sin(angle) * distance);
            var rotation = Quaternion.CreateFromYawPitchRoll(angle * 3, 0.3f * Random(), 0.3f * Random() - 0.15f);
            Color = petal * 0.72f;
            EndColor = petal;
            for (int side = 0; side < petals; side++)
                Face(at, Rim(side + 1, 1, 0.1f), Rim(side, 1, 0.1f), 0, 1, 1, brightness, Up);
            Color = heart;
            EndColor = null;
            Face(Rim(0, 0.42f, 0.13f), Rim(4, 0.42f, 0.13f), Rim(2, 0.42f, 0.13f), 0, 0, 0, 1, Up);

            Vector3 Rim(int side, float lengthShare, float lift)
            {
                float petalAngle = side * MathF.Tau / petals;
                return at + Vector3.Transform(
                    new Vector3(MathF.Cos(petalAngle) * lengthShare, lift, MathF.Sin(petalAngle) * lengthShare) * petalLength, rotation);
            }
        }
    }

    private static Vector3 Up(Vector3 _) => Vector3.UnitY;

    private float Random()
    {
        Vary();
        return (noise >> 8) / (float)(1 << 24);
    }

    /// <summary>Starts a shape without softness, because plants have their own normals.</summary>
    private void BeginPlant(bool isOutlined = false)
    {
        // Most plants have no outline, because outlines around individual leaves would look like scribbles.
        Softness = 0;
        Outlined = isOutlined;
        Begin(new(VolumeKind.None));
    }

    /// <summary>Adds a triangle that is visible from both sides, and lit from above on both.</summary>
    private void Sheet(Vector3 a, Vector3 b, Vector3 c, float shadeA, float shadeB, float shadeC, float brightness)
    {
        Face(a, b, c, shadeA, shadeB, shadeC, brightness, Up);
        Face(a, c, b, shadeA, shadeC, shadeB, brightness, Up);
    }
}
