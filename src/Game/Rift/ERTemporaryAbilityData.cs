namespace Game;

/// <summary>What an upgrade of the rift is, and how strong it is at each level.</summary>
public sealed class ERTemporaryAbilityData : DataAsset
{
    private const float ShortestCooldown = 0.25f;

    public Sprite? icon;
    public EternalRiftTemporaryUpgradeType upgradeType;

    /// <summary>The operation that starts an ability.</summary>
    public string runMethodOnPickUp = "";

    /// <summary>What a stat upgrade raises.</summary>
    public Stat stat;

    // At level 1.
    public float baseValue_Power, baseValue_Cd, baseValue_Duration, baseValue_Range, baseValue_Count, baseValue_Speed;

    // For each further level: percent of it, but for counts and the power of what is no simple ability.
    public float perLevelValue_Power, perLevelValue_Cd, perLevelValue_Duration, perLevelValue_Range, perLevelValue_Count, perLevelValue_Speed;

    /// <summary>Percent of the hero's damage, or an amount of the stat.</summary>
    public float GetPower(int level) => upgradeType == EternalRiftTemporaryUpgradeType.Ability
        ? Grown(baseValue_Power, perLevelValue_Power, level)
        : baseValue_Power + perLevelValue_Power * (level - 1);

    public float GetCd(int level) => MathF.Max(Grown(baseValue_Cd, -perLevelValue_Cd, level), ShortestCooldown);

    public float GetDuration(int level) => Grown(baseValue_Duration, perLevelValue_Duration, level);

    public float GetRange(int level) => Grown(baseValue_Range, perLevelValue_Range, level);

    public float GetSpeed(int level) => Grown(baseValue_Speed, perLevelValue_Speed, level);

    public int GetCount(int level) => (int)(baseValue_Count + perLevelValue_Count * (level - 1));

    private static float Grown(float value, float percent, int level) => value + ST.Percent(value, percent * (level - 1));
}
