namespace Game;

/// <summary>The player's skill tree, as the save keeps it: the soul gems ever earned, and how each preset spends them.</summary>
public partial class PlayerSkillTreeData
{
    public long playerEarnedSoulGems;

    /// <summary>-1 for none.</summary>
    public int activePresetId = -1;

    public OrderedDictionary<int, PlayerSkillTreePreset> presets = [];

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int CalculateHeroPowerForActiveTree()
    {
        NotBuilt.Report();
        return 0;
    }

    [NotBuilt]
    public void AddSoulGems(long amount) => NotBuilt.Report();

    /// <summary>The active preset can take another point.</summary>
    [NotBuilt]
    public bool AnyUpgradePossible()
    {
        NotBuilt.Report();
        return false;
    }

    [NotBuilt]
    public void SetSoulGems(long amount) => NotBuilt.Report();
}

public class PlayerSkillTreePreset
{
    public string name = "";

    /// <summary>Points by the node's place in the tree.</summary>
    public OrderedDictionary<int, int> levelsByIndex = [];
}
