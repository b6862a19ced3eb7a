namespace Game;

/// <summary>Data for an upgrade of the Eternal Rift, with its values for each level.</summary>
public sealed class ERTemporaryAbilityData : DataAsset
{
    private const float MinCooldown = 0.25f;

    public Sprite? icon;
    public EternalRiftTemporaryUpgradeType upgradeType;

    /// <summary>Name of the method that starts the ability.</summary>
    public string runMethodOnPickUp = "";

    /// <summary>Stat that a stat upgrade increases.</summary>
    public Stat stat;

    // Values at level 1.
    public float baseValue_Power, baseValue_Cd, baseValue_Duration, baseValue_Range, baseValue_Count, baseValue_Speed;

    // Change per additional level, as a percentage of the value at level 1. For counts, and for the power of stat upgrades and evolved abilities, the absolute
    // change.
    public float perLevelValue_Power, perLevelValue_Cd, perLevelValue_Duration, perLevelValue_Range, perLevelValue_Count, perLevelValue_Speed;

    /// <summary>Returns the damage of an ability as a percentage of the hero's damage, or the bonus of a stat upgrade.</summary>
    public float GetPower(int level) => upgradeType == EternalRiftTemporaryUpgradeType.Ability
        ? Grown(baseValue_Power, perLevelValue_Power, level)
        : baseValue_Power + perLevelValue_Power * (level - 1);

    public float GetCd(int level) => MathF.Max(Grown(baseValue_Cd, -perLevelValue_Cd, level), MinCooldown);

    public float GetDuration(int level) => Grown(baseValue_Duration, perLevelValue_Duration, level);

    public float GetRange(int level) => Grown(baseValue_Range, perLevelValue_Range, level);

    public float GetSpeed(int level) => Grown(baseValue_Speed, perLevelValue_Speed, level);

    public int GetCount(int level) => (int)(baseValue_Count + perLevelValue_Count * (level - 1));

    /// <summary>Returns the value at a level. Each level above 1 adds a percentage of the value at level 1.</summary>
    private static float Grown(float value, float percent, int level) => value + ST.Percent(value, percent * (level - 1));
}
