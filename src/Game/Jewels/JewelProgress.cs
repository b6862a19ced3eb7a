namespace Game;

/// <summary>An owned or socketed jewel, as the save keeps it.</summary>
public partial class JewelProgress
{
    public ItemRank rank;
    public JewelFamily family;
    public int level;
    public int star;
}
