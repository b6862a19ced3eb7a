using System.Numerics;

namespace Engine;

/// <summary>Needs level and open ground. The terrain sees to that before it is made, wherever in the scene this stands.</summary>
public interface INeedsClearing
{
    /// <summary>Places of the world, and how wide each clearing is.</summary>
    IEnumerable<(Vector3 Place, float Width)> Clearings { get; }
}

/// <summary>Nothing may grow around or below it. The land itself stays as it is.</summary>
public interface INeedsBareLand
{
    /// <summary>Places of the world, and how wide each is kept free.</summary>
    IEnumerable<(Vector3 Place, float Width)> BarePlaces { get; }
}

/// <summary>Level and open ground around its object, at the height of the land there.</summary>
public sealed class Clearing : Component, INeedsClearing
{
    public float Width { get; set; } = 5;

    IEnumerable<(Vector3 Place, float Width)> INeedsClearing.Clearings => [(Transform.Position, Width)];
}

/// <summary>Nothing grows around its object, and the land stays as it is.</summary>
public sealed class Bare : Component, INeedsBareLand
{
    public float Width { get; set; } = 3;

    IEnumerable<(Vector3 Place, float Width)> INeedsBareLand.BarePlaces => [(Transform.Position, Width)];
}
