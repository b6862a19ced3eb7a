using System.Numerics;

namespace Game;

/// <summary>Rises and sinks slowly around its place: isles without a ground below them, a crowd that hops.</summary>
public sealed class Hovering : Component
{
    public float height = 0.5f;

    /// <summary>For once up and down.</summary>
    public float seconds = 8;

    private Vector3 place;
    private float ahead;

    protected override void Created()
    {
        place = Transform.LocalPosition;
        // Neighbours never move in step.
        ahead = place.X * 0.37f + place.Z * 0.61f;
    }

    protected override void Frame() =>
        Transform.LocalPosition = place + new Vector3(0, height * MathF.Sin((float)(Time.Now / seconds % 1 * MathF.Tau) + ahead), 0);
}
