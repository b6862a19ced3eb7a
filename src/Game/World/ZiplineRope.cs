namespace Game;

/// <summary>A rope to slide down; its children are its points.</summary>
public partial class ZiplineRope : Component
{
    [NotAuthored] public readonly List<Transform> path = [];

    /// <summary>The ride runs from the last point to the first.</summary>
    [NotAuthored] public bool isDecay;

    protected override void Created()
    {
        path.Clear();
        path.AddRange(Transform.Children);
    }
}
