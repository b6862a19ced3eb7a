using System.Numerics;

namespace Engine;

/// <summary>Implemented by components that need level, open ground. The terrain finds them anywhere in the scene and prepares the ground for them.</summary>
public interface INeedsClearing
{
    /// <summary>World positions and widths of the clearings.</summary>
    IEnumerable<(Vector3 Position, float Width)> Clearings { get; }
}

/// <summary>Implemented by components around which nothing may grow. The ground itself doesn't change.</summary>
public interface INeedsBareLand
{
    /// <summary>World positions and widths of the areas to keep free.</summary>
    IEnumerable<(Vector3 Position, float Width)> BarePlaces { get; }
}

/// <summary>Makes the ground around its object level and open, at the height that the terrain has there.</summary>
public sealed class Clearing : Component, INeedsClearing
{
    public float Width { get; set; } = 5;

    IEnumerable<(Vector3 Position, float Width)> INeedsClearing.Clearings => [(Transform.Position, Width)];
}

/// <summary>Keeps the ground around its object free of vegetation, without changing the ground itself.</summary>
public sealed class Bare : Component, INeedsBareLand
{
    public float Width { get; set; } = 3;

    IEnumerable<(Vector3 Position, float Width)> INeedsBareLand.BarePlaces => [(Transform.Position, Width)];
}
