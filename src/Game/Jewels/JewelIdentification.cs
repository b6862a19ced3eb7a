namespace Game;

/// <summary>Identifies a jewel. The player can own only one jewel of each tier and family.</summary>
public record JewelIdentification
{
    public ItemRank rank;
    public JewelFamily family;
}
