namespace Game;

/// <summary>A jewel with its level and number of stars, as stored in the save.</summary>
public class JewelProgress
{
    public ItemRank rank;
    public JewelFamily family;
    public int level;
    public int star;
}
