namespace Game;

/// <summary>The player's weapon masteries, as stored in the save.</summary>
public class PlayerMasteryData
{
    /// <summary>The masteries that have been used so far. Null in new saves, and in older ones that haven't been converted yet.</summary>
    public OrderedDictionary<WeaponMasteryType, MasterySaveData>? data;

    /// <summary>Masteries of an older save. Moved to <see cref="data"/> when the save is loaded.</summary>
    public List<Mastery>? masteries;
}

public class MasterySaveData
{
    public SecureInt tomesUsed;
    public SecureInt level = 1;

    /// <summary>Experience toward the next level.</summary>
    public SecureFloat xp;

    /// <summary>Points by talent id.</summary>
    public OrderedDictionary<int, SecureInt> points = [];
}

/// <summary>A mastery, as stored in older saves.</summary>
public class Mastery(WeaponMasteryType type)
{
    public WeaponMasteryType type = type;
    public SecureInt level = 1;
    public SecureFloat currentXp;
    public List<TalentPoint> talentPoints = [];
}

/// <summary>The points of a talent, as stored in older saves.</summary>
[method: Newtonsoft.Json.JsonConstructor]
public class TalentPoint(SecureInt talentID, SecureInt maxLevel)
{
    public SecureInt talentID = talentID;
    public SecureInt pointsSpent;
    public SecureInt maxLevel = maxLevel;

    public TalentPoint(TalentPoint other) : this(other.talentID, other.maxLevel) => pointsSpent = other.pointsSpent;

    /// <summary>Not used by the game.</summary>
    public TalentPoint Clone() => new(this);
}
