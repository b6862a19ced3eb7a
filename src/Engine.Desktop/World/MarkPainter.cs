using System.Numerics;

namespace Engine.Desktop;

/// <summary>Draws marks on the ground. They are divided into pieces that follow the terrain.</summary>
internal static partial class MarkPainter
{
    /// <summary>Size of the pieces on uneven ground.</summary>
    private const float PieceSize = 1.2f;

    /// <summary>Maximum height difference between a mark and the ground that it follows.</summary>
    private const float MaxStepHeight = 1.5f;

    /// <summary>How far the faces of a terrain can be above or below its exact height.</summary>
    private const float Unevenness = 0.05f;

    /// <summary>
    /// Minimum distance that marks are moved toward the camera, so that the terrain doesn't hide them. On slopes, its faces can be even higher
    /// than <see cref="Unevenness"/>.
    /// </summary>
    private const float OutOfFaces = 0.35f;

    private const int CircleSteps = 40, SmallCircleSteps = 20;

    /// <summary>Maximum radius of circles that look round with fewer segments.</summary>
    private const float SmallCircle = 1;

    /// <summary>Width of the lines on both sides of a danger zone's edge.</summary>
    private const float LineWidth = 0.09f;

    /// <summary>
    /// Colors of the lines outside and inside the edge of a danger zone. One of them is visible on every ground, even for players who can't see
    /// red.
    /// </summary>
    private static readonly Color ink = new(0.12f, 0.01f, 0.03f, 0.7f), shine = new(1, 0.84f, 0.72f, 0.6f);

    /// <summary>Additional height difference allowed for each unit from the center of a mark, so that it can lie on a slope.</summary>
    private const float SteepestLand = 1.2f;

    /// <summary>Position of a mark on the ground.</summary>
    /// <param name="Lift">Height above the ground, or null if the mark doesn't follow it.</param>
    /// <param name="TowardsEye">Distance that the corners are moved toward the camera, in front of faces that are slightly higher. This doesn't
    /// change where they appear.</param>
    private readonly record struct Footing(Vector3 Middle, float? Lift, float TowardsEye)
    {
        public static Footing Of(GroundShape shape)
        {
            var middle = shape.Transform.Position;
            bool isOnGround = !shape.IsUpright && Terrain.At(middle) is { IsTiled: false }
                && MathF.Abs(Terrain.HeightAt(middle) - middle.Y) <= MaxStepHeight;
            return new(middle, isOnGround ? shape.Lift : null, MathF.Max(OutOfFaces, shape.Over));
        }

        /// <summary>
        /// Returns the number of pieces between two points. Marks that are moved farther toward the camera don't have to follow the ground
        /// as closely.
        /// </summary>
        public int Pieces(Vector3 from, Vector3 to) =>
            Lift is null ? 1 : Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(from, to) / PieceSize * (OutOfFaces / TowardsEye)));

        /// <summary>
        /// Returns a corner at the height of the ground. Marks on bridges and roofs stay where they are, and so do parts that extend over a
        /// cliff.
        /// </summary>
        public Vector3 OnGround(Vector3 corner)
        {
            if (Lift is { } above)
            {
                float height = Terrain.HeightAt(corner);
                float distance = Vector2.Distance(new(corner.X, corner.Z), new(Middle.X, Middle.Z));
                if (MathF.Abs(height - corner.Y) < MaxStepHeight + SteepestLand * distance)
                    return Raised(corner with { Y = height + above + Unevenness });
            }
            return TowardsEye > OutOfFaces ? Raised(corner) : corner;
        }

        private Vector3 Raised(Vector3 position) => position + (EffectBatch.Eye - position).Unit() * TowardsEye;
    }

    public static void Draw(GroundShape shape)
    {
        // Together, the overlapping areas should be only slightly more opaque than one.
        float overlap = FindOverlapping(shape);
        uint color = EffectBatch.Pack(shape.Color.WithAlpha(shape.Alpha * shape.Remaining / MathF.Sqrt(1 + overlap)), additive: false);
        if (color == 0)
            return;
        var transform = shape.Transform;
        var scale = transform.Scale;
        var rotation = shape.IsUpright ? transform.Rotation : Rotations.FromEuler(0, transform.EulerAngles.Y, 0);
        Vector3 right = Vector3.Transform(Vector3.UnitX, rotation) * scale.X, forward = Vector3.Transform(Vector3.UnitZ, rotation) * scale.Z;
        var middle = transform.Position + Vector3.Transform(Vector3.UnitY, rotation) * shape.Lift;
        var footing = Footing.Of(shape);
        if (shape.Picture != GroundPicture.None)
        {
            right *= shape.Radius;
            forward *= shape.Radius;
            Sheet(
                footing, middle - right + forward, middle + right + forward, middle + right - forward,
                middle - right - forward, color, GroundPictures.Uv(shape.Picture));
            return;
        }
        switch (shape.Kind)
        {
            case GroundShapeKind.Rectangle:
                var side = right * (shape.Size.X / 2);
                var end = middle + forward * (shape.Size.Y * shape.Filled);
                Sheet(footing, middle - side, end - side, end + side, middle + side, color);
                if (shape.Rim <= 0)
                    break;
                var half = forward * (shape.Size.Y / 2);
                if (shape.Over > 0)
                {
                    float lineOffset = (shape.Thickness + LineWidth) / 2;
                    Frame(lineOffset, LineWidth, Beside(shape, ink, shape.Rim));
                    Frame(-lineOffset, LineWidth, Beside(shape, shine, shape.Rim));
                    if (shape.Filled < 1)
                        Stroke(footing, end - side, end + side, LineWidth, Beside(shape, shine, shape.Rim));
                }
                Frame(0, shape.Thickness, EffectBatch.Pack(shape.Color.WithAlpha(shape.Alpha * shape.Rim), additive: false));
                break;

                void Frame(float offset, float width, uint line)
                {
                    Vector3 across = Longer(side, offset), along = Longer(half, offset), near = middle + half - along, far = middle + half + along;
                    Stroke(footing, near - across, far - across, width, line);
                    Stroke(footing, far - across, far + across, width, line);
                    Stroke(footing, far + across, near + across, width, line);
                    Stroke(footing, near + across, near - across, width, line);
                }
            case GroundShapeKind.Line:
                int dashes = Math.Max(1, shape.Dashes);
                var step = forward * (shape.Size.Y / dashes);
                for (int i = 0; i < dashes; i++)
                    Stroke(footing, middle + step * i, middle + step * (i + (shape.Dashes > 0 ? 0.6f : 1)), shape.Thickness, color);
                break;
            case GroundShapeKind.Disc:
                float filledRadius = shape.Radius * shape.Filled;
                Circle(footing, middle, right, forward, 0, filledRadius, 0, 0, color);
                // The edge of a growing danger zone gets a line, which shows when the attack will hit.
                if (shape is { Over: > 0, Filled: > 0 and < 1 })
                    Circle(
                        footing, middle, right, forward, MathF.Max(0, filledRadius - LineWidth / 2 * UnitOf(scale)), filledRadius, 0, 0,
                        Beside(shape, shine, 2));
                if (shape.Rim > 0)
                    Ring(shape.Rim, 0, 0);
                break;
            case GroundShapeKind.Ring:
                Ring(1, shape.Dashes, shape.DashOffset);
                break;
        }

        void Ring(float strength, int dashes, float dashOffset)
        {
            float unit = UnitOf(scale), inner = shape.Radius - shape.Thickness * unit;
            if (shape.Over > 0)
            {
                Circle(footing, middle, right, forward, inner - LineWidth * unit, inner, dashes, dashOffset, Beside(shape, shine, strength));
                Circle(footing, middle, right, forward, shape.Radius, shape.Radius + LineWidth * unit, dashes, dashOffset, Beside(shape, ink, strength));
            }
            uint line = EffectBatch.Pack(shape.Color.WithAlpha(shape.Alpha * strength), additive: false);
            Circle(footing, middle, right, forward, inner, shape.Radius, dashes, dashOffset, line);
        }
    }

    private static Vector3 Longer(Vector3 direction, float by) => direction.Unit() * MathF.Max(0, direction.Length() + by);

    /// <summary>Returns the length of a world unit in the coordinates of a scaled mark.</summary>
    private static float UnitOf(Vector3 scale) => 1 / MathF.Max(0.001f, MathF.Abs(scale.X));

    /// <summary>Returns the color of a line next to the edge. It fades together with the edge.</summary>
    private static uint Beside(GroundShape shape, Color line, float strength) =>
        EffectBatch.Pack(line.WithAlpha(line.A * Maths.Clamp01(shape.Alpha * strength)), additive: false);

    /// <summary>Draws a flat line on the ground.</summary>
    private static void Stroke(in Footing footing, Vector3 from, Vector3 to, float width, uint color)
    {
        var side = Vector3.Cross(Vector3.UnitY, to - from).Unit() * (width / 2);
        int pieces = overlapping.Count == 0 ? 1 : Math.Max(1, (int)(Vector3.Distance(from, to) / EdgePiece));
        for (int i = 0; i < pieces; i++)
        {
            Vector3 a = Vector3.Lerp(from, to, (float)i / pieces), b = Vector3.Lerp(from, to, (i + 1f) / pieces);
            Sheet(footing, a - side, b - side, b + side, a + side, EdgeColor((a + b) / 2, color));
        }
    }

    private static void Sheet(in Footing footing, Vector3 a, Vector3 b, Vector3 c, Vector3 d, uint color) =>
        Sheet(footing, a, b, c, d, color, GroundPictures.Solid);

    /// <summary>Draws a flat piece. On uneven ground it is divided, and each corner gets the height of the ground.</summary>
    private static void Sheet(Footing footing, Vector3 a, Vector3 b, Vector3 c, Vector3 d, uint color, Vector4 uv)
    {
        int columns = footing.Pieces(a, b), rows = footing.Pieces(a, d);
        // The far side of one row is the near side of the next.
        Span<Vector3> near = stackalloc Vector3[rows + 1], far = stackalloc Vector3[rows + 1];
        Row(0, near);
        for (int i = 0; i < columns; i++)
        {
            Row(i + 1, far);
            for (int j = 0; j < rows; j++)
            {
                // Corners that would hang down over an edge stay level. On slopes they may be lower.
                float top = MathF.Max(MathF.Max(near[j].Y, far[j].Y), MathF.Max(near[j + 1].Y, far[j + 1].Y));
                float maxDrop = MathF.Max(MaxStepHeight / 2, SteepestLand * (far[j + 1] - near[j]).Flat().Length());
                EffectBatch.Quad(
                    Level(near[j], top, maxDrop), Level(far[j], top, maxDrop), Level(far[j + 1], top, maxDrop), Level(near[j + 1], top, maxDrop),
                    Part(i, j), color, color);
            }
            far.CopyTo(near);
        }

        void Row(int i, Span<Vector3> corners)
        {
            Vector3 from = Vector3.Lerp(a, b, (float)i / columns), to = Vector3.Lerp(d, c, (float)i / columns);
            for (int j = 0; j <= rows; j++)
                corners[j] = footing.OnGround(Vector3.Lerp(from, to, (float)j / rows));
        }

        static Vector3 Level(Vector3 corner, float top, float maxDrop) => top - corner.Y > maxDrop ? corner with { Y = top } : corner;

        Vector4 Part(int i, int j) => new(
            float.Lerp(uv.X, uv.Z, (float)i / columns), float.Lerp(uv.Y, uv.W, (float)j / rows),
            float.Lerp(uv.X, uv.Z, (i + 1f) / columns), float.Lerp(uv.Y, uv.W, (j + 1f) / rows));
    }

    private static void Circle(
        in Footing footing, Vector3 middle, Vector3 right, Vector3 forward, float inner, float outer, int dashes, float dashOffset, uint color)
    {
        int steps = dashes > 0 ? dashes * 4 : outer * right.Length() <= SmallCircle ? SmallCircleSteps : CircleSteps;
        for (int i = 0; i < steps; i++)
        {
            if (dashes > 0 && i % 4 == 3)
                continue;
            Vector3 a = DirectionAt(i), b = DirectionAt(i + 1);
            Sheet(
                footing, middle + a * inner, middle + a * outer, middle + b * outer, middle + b * inner,
                inner > 0 ? EdgeColor(middle + (a + b) / 2 * outer, color) : color);
        }

        Vector3 DirectionAt(int step)
        {
            var (sin, cos) = MathF.SinCos((step + dashOffset * 4) * MathF.Tau / steps);
            return right * cos + forward * sin;
        }
    }
}
