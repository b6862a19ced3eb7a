namespace Engine;

/// <summary>Stands its object on the terrain when it is made, whatever height was written.</summary>
public sealed class Grounded : Component
{
    /// <summary>How deep it stands in the ground.</summary>
    public float Sink { get; set; }

    protected override void Created()
    {
        var at = Transform.Position;
        Transform.Position = at.WithY(Terrain.HeightAt(at) - Sink);
    }
}
