namespace Game;

/// <summary>Behaviour of a worn item.</summary>
[NotBuilt]
public partial class QVItem : Component
{
    // Of the record that is worn.
    [NotAuthored] public ItemRank itemRank;
    [NotAuthored] public ItemRefinementQuality refinementRank;
    [NotAuthored] public int upgradeLevel;
}
