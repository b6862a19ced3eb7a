namespace Engine;

/// <summary>Places its object on the terrain when it is created, regardless of its original height.</summary>
public sealed class Grounded : Component
{
    /// <summary>How many units the object is sunk into the ground.</summary>
    public float Sink { get; set; }

    protected override void Created()
    {
        var at = Transform.Position;
        Transform.Position = at.WithY(Terrain.HeightAt(at) - Sink);
    }
}
