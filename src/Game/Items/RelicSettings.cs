namespace Game;

/// <summary>The rules of relics.</summary>
[NotBuilt]
public static partial class RelicSettings
{
    /// <summary>Also the highest level with a perk.</summary>
    public const int maxRelicLevel = 6;

    public const int relicPerBossXp = 10;
}
