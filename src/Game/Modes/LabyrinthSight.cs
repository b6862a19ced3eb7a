namespace Game;

/// <summary>Something to see: only a shape until the mist around it goes.</summary>
public sealed class LabyrinthSight : Component
{
    private readonly List<MeshRenderer> shapes = [];

    public void Veil(string land)
    {
        const float share = 0.8f, strength = 0.9f;
        var mist = Land.Parse(land).Atmosphere!.Value.Below * share;
        shapes.AddRange(Object.GetAllInChildren<MeshRenderer>());
        // Drawing squares a cover's colour, so its root is set.
        foreach (var shape in shapes)
            shape.Cover = new(MathF.Sqrt(mist.X), MathF.Sqrt(mist.Y), MathF.Sqrt(mist.Z), strength);
    }

    public void Discover()
    {
        foreach (var shape in shapes)
            Tweens.To(shape, () => shape.Cover, cover => shape.Cover = cover, shape.Cover.WithAlpha(0), 0.4);
        shapes.Clear();
    }
}
