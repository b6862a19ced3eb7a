namespace Game;

/// <summary>A saved set of equipment, and optionally talents, that the player can activate at once.</summary>
public class Loadout
{
    public string? name;
    public OrderedDictionary<EquipmentSlot, string?> equipmentUniqueIds = [];
    public bool isFreshLoadout = true;
    public bool isFavorite;
    public bool includeMastery;
    public int activeMasteryIndex;

    /// <summary>Preset of the skill tree that is activated with the loadout, or -1 for none.</summary>
    public int selectedPoaPresetIndex = -1;

    /// <summary>Points spent on each talent, by talent id.</summary>
    public OrderedDictionary<int, SecureInt>? talents = [];

    /// <summary>Old form of <see cref="talents"/>, converted when an old save is loaded.</summary>
    public List<TalentPoint>? talentPoints = [];
}
