namespace Game;

/// <summary>A slow but deadly pursuer, moved by <see cref="AffixController"/>.</summary>
public sealed class ShadeOfVengeanceController : Component
{
    public TouchTriggerer touchTriggerer = null!;

    /// <summary>Shown while the shade is near the hero.</summary>
    public SceneObject exclamationMark = null!;
}
