namespace Game;

/// <summary>Determines the type of water in a volume.</summary>
public class WaterTypeSetter : Component
{
    public WaterType waterType;

    /// <summary>Returns whether a volume contains ice water or lava. Without this component, it contains normal water.</summary>
    internal static bool IsHarmful(Collider volume) => volume.Get<WaterTypeSetter>() is { waterType: not WaterType.Water };
}
