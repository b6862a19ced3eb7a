namespace Game;

/// <summary>Names a jewel: the player owns one of each rank and family at most.</summary>
public record JewelIdentification
{
    public ItemRank rank;
    public JewelFamily family;
}
