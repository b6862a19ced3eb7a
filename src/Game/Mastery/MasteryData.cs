namespace Game;

/// <summary>Data for the weapon masteries: their bonuses, talent trees and icons.</summary>
[DataFolder("masteries")]
public sealed class MasteryData : DataAsset
{
    public List<MasteryEntry> Masteries = [];
}

public struct MasteryEntry
{
    /// <summary>Not used by the game.</summary>
    public int id;
    public WeaponMasteryType masteryType;
    public TalentTreeData talentTree;

    // Bonus per mastery level. Applies no matter which weapon is equipped.
    public Stat masteryStatBonus;
    public float masteryStatBonusPerLevel;

    public Sprite masteryIcon;

    /// <summary>The icon without a background.</summary>
    public Sprite masteryIconTransparent;

    public Color masteryColor;
}
