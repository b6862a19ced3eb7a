namespace Game;

/// <summary>Socketed and owned jewels.</summary>
[NotBuilt]
public partial class JewelsController : Component
{
    [NotBuilt]
    public JewelDefinition? GetJewelDefinition(ItemRank rank, JewelFamily family)
    {
        NotBuilt.Report();
        return null;
    }
}

/// <summary>A kind of jewel.</summary>
[NotBuilt]
public partial class JewelDefinition : DataAsset
{
    public Sprite? icon;
}
