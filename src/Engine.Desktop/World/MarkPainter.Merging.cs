using System.Numerics;

namespace Engine.Desktop;

// Overlapping danger zones of a crowd look like one area with one edge. Otherwise, their many lines would hide who stands in them.
internal static partial class MarkPainter
{
    /// <summary>Opacity of the edge of a merging shape inside others.</summary>
    private const float OpacityInside = 0.2f;

    /// <summary>Length of the pieces of an edge that can be fainter than the others.</summary>
    private const float EdgePiece = 0.7f;

    /// <summary>Areas of the shapes that merge with the one that is being drawn.</summary>
    private static readonly List<Area> overlapping = [];

    /// <summary>Finds the shapes that merge with another. Returns approximately how often they cover it.</summary>
    private static float FindOverlapping(GroundShape shape)
    {
        overlapping.Clear();
        if (!shape.Merges)
            return 0;
        float covered = 0;
        var own = Area.Of(shape);
        foreach (var other in GroundShape.Active)
        {
            if (other is not { Merges: true, Rim: > 0 } || ReferenceEquals(other, shape) || ReferenceEquals(other.Transform, shape.Transform.Parent))
                continue;
            var area = Area.Of(other);
            float reach = area.HalfSize.Length() + own.HalfSize.Length(), distance = Vector2.Distance(area.Middle, own.Middle);
            if (distance >= reach)
                continue;
            overlapping.Add(area);
            covered += (1 - distance / reach) * area.Opacity;
        }
        return covered;
    }

    /// <summary>Returns the color of a part of an edge, which is fainter inside other shapes.</summary>
    private static uint EdgeColor(Vector3 position, uint color)
    {
        float opacity = 1;
        foreach (var area in overlapping)
            if (area.Contains(new(position.X, position.Z)))
                opacity = MathF.Min(opacity, 1 - (1 - OpacityInside) * area.Opacity);
        return opacity == 1 ? color : EffectBatch.Fade(color, opacity);
    }

    /// <summary>The area of a disc or a rectangle on the ground, without its edge.</summary>
    /// <param name="HalfSize">Half of the width and of the length. Both are the radius of a disc.</param>
    /// <param name="Opacity">Opacity of the edge.</param>
    private readonly record struct Area(Vector2 Middle, Vector2 Forward, Vector2 HalfSize, bool IsRound, float Opacity)
    {
        public static Area Of(GroundShape shape)
        {
            bool isRound = shape.Kind == GroundShapeKind.Disc;
            var transform = shape.Transform;
            Vector3 scale = transform.Scale, forward = transform.Forward;
            var middle = isRound ? transform.Position : transform.Point(new(0, 0, shape.Size.Y / 2));
            var halfSize = (isRound ? new Vector2(shape.Radius) : shape.Size / 2) * new Vector2(scale.X, scale.Z);
            var withoutEdge = Vector2.Max(Vector2.Zero, halfSize - new Vector2(shape.Thickness + LineWidth));
            return new(new(middle.X, middle.Z), new(forward.X, forward.Z), withoutEdge, isRound, Maths.Clamp01(shape.Alpha * shape.Rim));
        }

        public bool Contains(Vector2 position)
        {
            var from = position - Middle;
            if (IsRound)
                return from.LengthSquared() < HalfSize.X * HalfSize.X;
            return MathF.Abs(Vector2.Dot(from, Forward)) < HalfSize.Y && MathF.Abs(from.X * Forward.Y - from.Y * Forward.X) < HalfSize.X;
        }
    }
}
