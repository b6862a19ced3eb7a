namespace Game;

/// <summary>The weapon masteries: what their levels give, their trees and their looks.</summary>
[DataFolder("masteries")]
public sealed class MasteryData : DataAsset
{
    public List<MasteryEntry> Masteries = [];
}

public struct MasteryEntry
{
    public int id;
    public WeaponMasteryType masteryType;
    public TalentTreeData talentTree;

    // What every level adds, whichever weapon is worn.
    public Stat masteryStatBonus;
    public float masteryStatBonusPerLevel;

    public Sprite masteryIcon;

    /// <summary>Without a ground of its own.</summary>
    public Sprite masteryIconTransparent;

    public Color masteryColor;
}
