namespace Game;

/// <summary>The player's weapon masteries, as the save keeps them.</summary>
public class PlayerMasteryData
{
    /// <summary>One record for each mastery met so far. Null only in a save that has not been loaded yet.</summary>
    public OrderedDictionary<WeaponMasteryType, MasterySaveData>? data;

    /// <summary>How older saves kept them; loading moves them to <see cref="data"/>.</summary>
    public List<Mastery>? masteries;
}

public class MasterySaveData
{
    public SecureInt tomesUsed;
    public SecureInt level = 1;

    /// <summary>Towards the next level.</summary>
    public SecureFloat xp;

    /// <summary>Points by talent.</summary>
    public OrderedDictionary<int, SecureInt> points = [];
}

/// <summary>A mastery of an older save.</summary>
public class Mastery(WeaponMasteryType type)
{
    public WeaponMasteryType type = type;
    public SecureInt level = 1;
    public SecureFloat currentXp;
    public List<TalentPoint> talentPoints = [];
}

/// <summary>A talent's points of an older save.</summary>
[method: Newtonsoft.Json.JsonConstructor]
public class TalentPoint(SecureInt talentID, SecureInt maxLevel)
{
    public SecureInt talentID = talentID;
    public SecureInt pointsSpent;
    public SecureInt maxLevel = maxLevel;

    public TalentPoint(TalentPoint other) : this(other.talentID, other.maxLevel) => pointsSpent = other.pointsSpent;

    public TalentPoint Clone() => new(this);
}
