namespace Game;

/// <summary>A rope that the hero can slide along. Its children are its points.</summary>
public class ZiplineRope : Component
{
    [NotAuthored] public readonly List<Transform> path = [];

    /// <summary>Whether the current ride goes from the last point to the first.</summary>
    [NotAuthored] public bool isDecay;

    protected override void Created()
    {
        path.Clear();
        path.AddRange(Transform.Children);
    }
}
