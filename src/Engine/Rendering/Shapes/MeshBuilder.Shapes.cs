using System.Numerics;

namespace Engine;

public sealed partial class MeshBuilder
{
    /// <summary>
    /// Adds a tapered limb between two joints, closed at both ends. A radius of 0 creates a point. `depthScale` scales the thickness from front to back, and
    /// `twist` rotates the limb around its axis, in degrees.
    /// </summary>
    public void Limb(Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides = 7, float depthScale = 1, float roundness = 0.5f, float twist = 0)
    {
        var axis = (to - from).Unit();
        if (axis == Vector3.Zero)
            return;
        Begin(ShapeVolume.Limb(from, to, fromRadius, toRadius, Matrix));
        // The broad side of a flat limb faces forward unless it is twisted.
        var widthAxis = (MathF.Abs(axis.X) > 0.95f ? Vector3.UnitY : Vector3.UnitX).InPlane(axis).Unit();
        if (twist != 0)
            widthAxis = Vector3.Transform(widthAxis, Quaternion.CreateFromAxisAngle(axis, twist * MathF.PI / 180));
        var depthAxis = Vector3.Cross(axis, widthAxis);
        var innerPoint = (from + to) / 2;
        for (int i = 0; i < sides; i++)
        {
            uint before = noise;
            Quad(Rim(from, fromRadius, i), Rim(from, fromRadius, i + 1), Rim(to, toRadius, i + 1), Rim(to, toRadius, i), innerPoint, 0, 1);
            uint after = noise;
            noise = before;
            if (toRadius > 0.001f)
                Triangle(Rim(to, toRadius, i), Rim(to, toRadius, i + 1), to + axis * toRadius * roundness, innerPoint, 1, 1, 1);
            noise = before;
            if (fromRadius > 0.001f)
                Triangle(Rim(from, fromRadius, i + 1), Rim(from, fromRadius, i), from - axis * fromRadius * roundness, innerPoint);
            noise = after;
        }

        Vector3 Rim(Vector3 center, float radius, int i)
        {
            float angle = i % sides * MathF.Tau / sides;
            return center + (widthAxis * MathF.Cos(angle) + depthAxis * (MathF.Sin(angle) * depthScale)) * radius;
        }
    }

    /// <summary>Adds a low-poly ball with a radius for each axis. `roughness` makes it uneven, like a boulder.</summary>
    public void Ball(Vector3 center, Vector3 radii, int sides = 9, int rings = 6, float roughness = 0, Quaternion? rotation = null)
    {
        var orientation = rotation ?? Quaternion.Identity;
        Begin(ShapeVolume.Ball(center, radii, orientation, Matrix));
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < sides; i++)
            {
                var (a, b, c, d) = (At(i, ring), At(i + 1, ring), At(i, ring + 1), At(i + 1, ring + 1));
                float top = (float)ring / rings, foot = (float)(ring + 1) / rings;
                bool odd = ring % 2 == 1;
                if (ring > 0)
                    Triangle(a, b, odd ? d : c, center, top, top, foot);
                if (ring < rings - 1)
                    Triangle(odd ? a : b, d, c, center, top, foot, foot);
            }

        Vector3 At(int i, int ring)
        {
            float polarAngle = MathF.PI * ring / rings, angle = (i % sides + ring % 2 * 0.5f) * MathF.Tau / sides;
            // Each pole is a single point, so it must be the same for all sides.
            float bump = ring == 0 || ring == rings ? 1 : 1 + roughness * MathF.Sin(i % sides * 12.9f + ring * 7.7f);
            var local = new Vector3(
                MathF.Sin(polarAngle) * MathF.Cos(angle) * radii.X, MathF.Cos(polarAngle) * radii.Y, MathF.Sin(polarAngle) * MathF.Sin(angle) * radii.Z);
            return center + Vector3.Transform(local * bump, orientation);
        }
    }

    /// <summary>Adds the front half of a low-poly ball, facing +z. For details on a surface, which don't need a back.</summary>
    public void Dome(Vector3 center, Vector3 radii, int sides, Quaternion rotation)
    {
        // Angle in radians. Slightly more than half a ball, so that the edge is hidden in the surface.
        const float edgeAngle = 1.92f;
        const int rings = 2;
        Begin(new(VolumeKind.None));
        for (int i = 0; i < sides; i++)
            for (int ring = 0; ring < rings; ring++)
            {
                var innerPoint = center - Vector3.Transform(Vector3.UnitZ, rotation) * radii.Z;
                Triangle(At(i, ring), At(i, ring + 1), At(i + 1, ring + 1), innerPoint);
                if (ring > 0)
                    Triangle(At(i, ring), At(i + 1, ring + 1), At(i + 1, ring), innerPoint);
            }

        Vector3 At(int i, int ring)
        {
            float polarAngle = edgeAngle * ring / rings, angle = i % sides * MathF.Tau / sides;
            return center + Vector3.Transform(
                new Vector3(MathF.Sin(polarAngle) * MathF.Cos(angle), MathF.Sin(polarAngle) * MathF.Sin(angle), MathF.Cos(polarAngle)) * radii, rotation);
        }
    }

    /// <summary>Adds a box that can taper toward its top and have beveled vertical edges.</summary>
    public void Box(Vector3 center, Vector3 size, float taper = 1, Quaternion? rotation = null, float bevel = 0)
    {
        var orientation = rotation ?? Quaternion.Identity;
        var half = size / 2;
        Begin(ShapeVolume.Box(center, half, orientation, Matrix));
        Span<Vector2> rim = stackalloc Vector2[bevel > 0 ? 8 : 4];
        int corners = 0;
        for (int corner = 0; corner < 4; corner++)
        {
            float x = corner is 0 or 3 ? 1 : -1, z = corner < 2 ? 1 : -1;
            if (bevel > 0)
                rim[corners++] = new(x * (half.X - bevel), z * half.Z);
            rim[corners++] = new(x * half.X, z * (half.Z - MathF.Max(0, bevel)));
        }
        rim.Sort(static (a, b) => MathF.Atan2(a.Y, a.X).CompareTo(MathF.Atan2(b.Y, b.X)));
        for (int i = 0; i < corners; i++)
        {
            var (a, b) = (rim[i], rim[(i + 1) % corners]);
            Quad(Foot(a), Foot(b), Top(b), Top(a), center, 1, 0);
        }
        for (int i = 1; i < corners - 1; i++)
        {
            uint before = noise;
            Triangle(Top(rim[0]), Top(rim[i]), Top(rim[i + 1]), center);
            Triangle(Foot(rim[0]), Foot(rim[i]), Foot(rim[i + 1]), center, 1, 1, 1);
            if (i < corners - 2)
                noise = before;
        }

        Vector3 Foot(Vector2 p) => center + Vector3.Transform(new(p.X, -half.Y, p.Y), orientation);
        Vector3 Top(Vector2 p) => center + Vector3.Transform(new(p.X * taper, half.Y, p.Y * taper), orientation);
    }

    /// <summary>
    /// Adds a shape by rotating a profile around a vertical axis. The profile consists of pairs of radius and height, from one end to the other. With an arc
    /// below 360 degrees the front stays open, and the thickness gives the open shell an inside.
    /// </summary>
    public void Lathe(
        Vector3 center, ReadOnlySpan<Vector2> profile, int sides = 9, float depthScale = 1, float arc = 360, float thickness = 0, Quaternion? rotation = null)
    {
        var orientation = rotation ?? Quaternion.Identity;
        Begin(ShapeVolume.Shell(center, profile, orientation, Matrix));
        bool open = arc < 360;
        float area = profile[^1].X * profile[^1].Y - profile[0].X * profile[0].Y;
        for (int ring = 0; ring < profile.Length - 1; ring++)
            area += profile[ring].X * profile[ring + 1].Y - profile[ring + 1].X * profile[ring].Y;
        bool rising = area > 0;
        for (int ring = 0; ring < profile.Length - 1; ring++)
        {
            var (low, high) = (profile[ring], profile[ring + 1]);
            float shadeLow = (float)ring / (profile.Length - 1), shadeHigh = (float)(ring + 1) / (profile.Length - 1);
            for (int i = 0; i < sides; i++)
            {
                Wall(low, high, i, 0, rising, shadeLow, shadeHigh);
                if (thickness <= 0)
                    continue;
                Wall(low, high, i, thickness, !rising, shadeLow, shadeHigh);
                if (ring == 0)
                    Quad(At(low, i, 0), At(low, i + 1, 0), At(low, i + 1, thickness), At(low, i, thickness), At(high, i, 0), shadeLow, shadeLow);
                if (ring == profile.Length - 2)
                    Quad(At(high, i, 0), At(high, i + 1, 0), At(high, i + 1, thickness), At(high, i, thickness), At(low, i, 0), shadeHigh, shadeHigh);
            }
            if (open && thickness > 0)
                for (int end = 0; end <= sides; end += sides)
                    Quad(
                        At(low, end, 0), At(low, end, thickness), At(high, end, thickness), At(high, end, 0),
                        At((low + high) / 2, end == 0 ? 1 : sides - 1, 0), shadeLow, shadeHigh);
        }

        void Wall(Vector2 low, Vector2 high, int i, float inset, bool outside, float shadeLow, float shadeHigh)
        {
            var (a, b, c, d) = (At(low, i, inset), At(low, i + 1, inset), At(high, i + 1, inset), At(high, i, inset));
            float brightness = Vary();
            if (outside)
            {
                Face(a, d, c, shadeLow, shadeHigh, shadeHigh, brightness);
                Face(a, c, b, shadeLow, shadeHigh, shadeLow, brightness);
            }
            else
            {
                Face(a, c, d, shadeLow, shadeHigh, shadeHigh, brightness);
                Face(a, b, c, shadeLow, shadeLow, shadeHigh, brightness);
            }
        }

        Vector3 At(Vector2 point, int i, float inset)
        {
            float angle = (open ? (float)i / sides * arc - arc / 2 : i % sides * 360f / sides) * MathF.PI / 180;
            float radius = MathF.Max(0, point.X - inset);
            return center + Vector3.Transform(new(MathF.Sin(angle) * radius, point.Y, -MathF.Cos(angle) * radius * depthScale), orientation);
        }
    }

    /// <summary>Adds a thin skin, such as a wing, a cloak, a leaf or a banner. The points follow its edge in order.</summary>
    public void Membrane(ReadOnlySpan<Vector3> points, float thickness = 0.02f)
    {
        if (points.Length < 3)
            return;
        Begin(new(VolumeKind.None));
        var middle = Vector3.Zero;
        foreach (var point in points)
            middle += point / points.Length;
        for (int i = 1; i < points.Length - 1; i++)
        {
            var (a, b, c) = (points[0], points[i], points[i + 1]);
            var normal = Vector3.Cross(b - a, c - a).Unit() * (thickness / 2);
            float shadeB = (float)i / (points.Length - 1), shadeC = (float)(i + 1) / (points.Length - 1);
            uint before = noise;
            Triangle(a + normal, b + normal, c + normal, (a + b + c) / 3, 0, shadeB, shadeC);
            noise = before;
            Triangle(a - normal, b - normal, c - normal, (a + b + c) / 3, 0, shadeB, shadeC);
            Quad(b + normal, c + normal, c - normal, b - normal, a, shadeB, shadeC);
            if (i == 1)
                Quad(a + normal, b + normal, b - normal, a - normal, c);
            if (i == points.Length - 2)
                Quad(c + normal, a + normal, a - normal, c - normal, b);
        }
    }

    /// <summary>
    /// Adds a blade or plate along z: a flat part between two sharpened edges in another color. The outline can have any form, such as a hook, a wave or a
    /// shield.
    /// </summary>
    /// <param name="cuts">Cross-sections from one end to the other: the position along z, and the heights of the lower and the upper edge.</param>
    /// <param name="bevel">Shares of the width that are sharpened at the lower and the upper edge.</param>
    public void Blade(Vector3 at, ReadOnlySpan<Vector3> cuts, float thickness, Vector2 bevel, Color edge, Quaternion? rotation = null)
    {
        var orientation = rotation ?? Quaternion.Identity;
        Begin(new(VolumeKind.None));
        var (flatColor, flatEndColor) = (Color, EndColor);
        for (int i = 0; i < cuts.Length - 1; i++)
        {
            float from = (float)i / (cuts.Length - 1), to = (float)(i + 1) / (cuts.Length - 1);
            var innerPoint = (Rim(cuts[i], 0) + Rim(cuts[i], 3) + Rim(cuts[i + 1], 0) + Rim(cuts[i + 1], 3)) / 4;
            for (int side = 0; side < 6; side++)
            {
                (Color, EndColor) = side is 1 or 4 ? (flatColor, flatEndColor) : (edge, null);
                Quad(Rim(cuts[i], side), Rim(cuts[i], side + 1), Rim(cuts[i + 1], side + 1), Rim(cuts[i + 1], side), innerPoint, from, to);
            }
        }
        Color = edge;
        EndColor = null;
        Close(cuts[0], Rim(cuts[1], 0));
        Close(cuts[^1], Rim(cuts[^2], 0));
        Color = flatColor;
        EndColor = flatEndColor;

        void Close(Vector3 cut, Vector3 innerPoint)
        {
            for (int i = 1; i < 5; i++)
                Triangle(Rim(cut, 0), Rim(cut, i), Rim(cut, i + 1), innerPoint);
        }

        // The six corners of a cross-section: the lower edge, two on one side, the upper edge, and two on the other side.
        Vector3 Rim(Vector3 cut, int corner)
        {
            float breadth = cut.Z - cut.Y, half = MathF.Min(thickness, breadth) / 2;
            var (x, y) = (corner % 6) switch
            {
                0 => (0, cut.Y),
                1 => (half, cut.Y + breadth * bevel.X),
                2 => (half, cut.Z - breadth * bevel.Y),
                3 => (0, cut.Z),
                4 => (-half, cut.Z - breadth * bevel.Y),
                _ => (-half, cut.Y + breadth * bevel.X),
            };
            return at + Vector3.Transform(new(x, y, cut.X), orientation);
        }
    }
}
