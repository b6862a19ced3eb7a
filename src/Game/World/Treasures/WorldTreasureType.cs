namespace Game;

/// <summary>Types of treasure chests in the world.</summary>
public enum WorldTreasureType
{
    Common = 0,
    Epic = 1,
    Legendary = 2,
    Mythic = 3,
}
