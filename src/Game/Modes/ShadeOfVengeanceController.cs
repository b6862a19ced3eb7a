namespace Game;

/// <summary>A slow, deadly follower; who has called it leads it.</summary>
public sealed class ShadeOfVengeanceController : Component
{
    public TouchTriggerer touchTriggerer = null!;

    /// <summary>Shown while it is near.</summary>
    public SceneObject exclamationMark = null!;
}
