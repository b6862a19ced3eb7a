namespace Game;

/// <summary>An object that appears only as a shape until the mist around it clears.</summary>
public sealed class LabyrinthSight : Component
{
    private readonly List<MeshRenderer> shapes = [];

    public void Veil(string land)
    {
        const float mistBrightness = 0.8f, mistStrength = 0.9f;
        var mist = Land.Parse(land).Atmosphere!.Value.Below * mistBrightness;
        shapes.AddRange(Object.GetAllInChildren<MeshRenderer>());
        // The renderer squares the cover color, so assign its square root.
        foreach (var shape in shapes)
            shape.Cover = new(MathF.Sqrt(mist.X), MathF.Sqrt(mist.Y), MathF.Sqrt(mist.Z), mistStrength);
    }

    public void Discover()
    {
        foreach (var shape in shapes)
            Tweens.To(shape, () => shape.Cover, cover => shape.Cover = cover, shape.Cover.WithAlpha(0), 0.4);
        shapes.Clear();
    }
}
