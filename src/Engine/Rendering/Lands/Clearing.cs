using System.Numerics;

namespace Engine;

/// <summary>Needs level and open ground. The terrain sees to that before it is made, wherever in the scene this stands.</summary>
public interface INeedsClearing
{
    /// <summary>Places of the world, and how wide each clearing is.</summary>
    IEnumerable<(Vector3 Place, float Width)> Clearings { get; }
}

/// <summary>Runs so low above the land, or will stand there, that nothing may grow below. The land itself stays as it is.</summary>
public interface IRunsOverLand
{
    /// <summary>Places of the world, and how wide each is kept free.</summary>
    IEnumerable<(Vector3 Place, float Width)> KeptFree { get; }
}

/// <summary>Level and open ground around its object, at the height of the land there.</summary>
public sealed class Clearing : Component, INeedsClearing
{
    public float Width { get; set; } = 5;

    IEnumerable<(Vector3 Place, float Width)> INeedsClearing.Clearings => [(Transform.Position, Width)];
}

/// <summary>Nothing grows around its object, and the land stays as it is.</summary>
public sealed class Bare : Component, IRunsOverLand
{
    public float Width { get; set; } = 3;

    IEnumerable<(Vector3 Place, float Width)> IRunsOverLand.KeptFree => [(Transform.Position, Width)];
}
