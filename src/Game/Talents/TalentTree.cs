namespace Game;

/// <summary>Which talent of a mastery stands where.</summary>
[DataFolder("talenttrees")]
public sealed class TalentTreeData : DataAsset
{
    public WeaponMasteryType masteryType;
    public TalentTree tree = new();
}

public sealed class TalentTree
{
    /// <summary>From the top.</summary>
    public List<TalentTreeNodeRow> rows = [];
}

public sealed class TalentTreeNodeRow
{
    public const int Columns = 4;

    public TalentTreeNode[] nodes = [new(), new(), new(), new()];
}

public sealed class TalentTreeNode
{
    /// <summary>None: an empty place.</summary>
    public TalentData? talentData;

    /// <summary>The talent that must be full before this one opens; -1 for none.</summary>
    public int prequistedTalentId = -1;

    [Newtonsoft.Json.JsonIgnore] public int currentLevel;

    /// <summary>The most points it takes.</summary>
    public int maxLevel = 5;

    public bool usingSpecialBorder;
}
