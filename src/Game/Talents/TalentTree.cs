namespace Game;

/// <summary>Data for the talent tree of a mastery.</summary>
[DataFolder("talenttrees")]
public sealed class TalentTreeData : DataAsset
{
    /// <summary>Not used by the game.</summary>
    public WeaponMasteryType masteryType;
    public TalentTree tree = new();
}

public sealed class TalentTree
{
    /// <summary>The rows, from top to bottom.</summary>
    public List<TalentTreeNodeRow> rows = [];
}

public sealed class TalentTreeNodeRow
{
    public const int Columns = 4;

    public TalentTreeNode[] nodes = [new(), new(), new(), new()];
}

public sealed class TalentTreeNode
{
    /// <summary>The talent, or null if the node is empty.</summary>
    public TalentData? talentData;

    /// <summary>Id of the talent that must be maxed out to unlock this one, or -1 for none.</summary>
    public int prequistedTalentId = -1;

    /// <summary>Not used by the game.</summary>
    [Newtonsoft.Json.JsonIgnore] public int currentLevel;

    /// <summary>Maximum number of points.</summary>
    public int maxLevel = 5;

    public bool usingSpecialBorder;
}
