namespace Game;

/// <summary>Says what kind of water a volume holds.</summary>
public partial class WaterTypeSetter : Component
{
    public WaterType waterType;

    /// <summary>Ice water or lava. A volume that says nothing holds plain water.</summary>
    internal static bool IsHarmful(Collider volume) => volume.Get<WaterTypeSetter>() is { waterType: not WaterType.Water };
}
