namespace Game;

/// <summary>Socketed and owned jewels.</summary>
[NotBuilt]
public partial class JewelsController : Component
{
    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int CalculateGlobalJewelHeroPower()
    {
        NotBuilt.Report();
        return 0;
    }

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
