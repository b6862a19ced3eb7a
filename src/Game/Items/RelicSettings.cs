namespace Game;

/// <summary>The rules of relics.</summary>
[NotBuilt]
public static partial class RelicSettings
{
    public const int relicPerBossXp = 10;
}
