namespace Game;

/// <summary>Equipment and talents that are put on together.</summary>
public partial class Loadout
{
    public string? name;
    public OrderedDictionary<EquipmentSlot, string?> equipmentUniqueIds = [];
    public bool isFreshLoadout = true;
    public bool isFavorite;
    public bool includeMastery;
    public int activeMasteryIndex;

    /// <summary>-1 for none.</summary>
    public int selectedPoaPresetIndex = -1;

    /// <summary>Points by talent.</summary>
    public OrderedDictionary<int, SecureInt>? talents = [];

    /// <summary>How older saves kept <see cref="talents"/>; loading moves them.</summary>
    public List<TalentPoint>? talentPoints = [];
}
