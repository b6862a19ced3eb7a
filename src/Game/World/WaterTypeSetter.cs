namespace Game;

/// <summary>Says what kind of water a volume holds.</summary>
public partial class WaterTypeSetter : Component
{
    public WaterType waterType;
}
