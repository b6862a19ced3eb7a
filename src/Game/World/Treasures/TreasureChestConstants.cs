using System.Numerics;

namespace Game;

/// <summary>Differences between the types of treasure chests.</summary>
public static class TreasureChestConstants
{
    /// <summary>Seconds until a common chest refills.</summary>
    public const int standardCooldown = 300;

    public static readonly OrderedDictionary<WorldTreasureType, string> chestOpenSoundKeys = new()
    {
        [WorldTreasureType.Common] = "ChestOpen",
        [WorldTreasureType.Epic] = "ChestOpenedEpic",
        [WorldTreasureType.Legendary] = "ChestOpenedLegendary",
        [WorldTreasureType.Mythic] = "ChestOpenedMythic",
    };

    /// <summary>
    /// Returns the server time at which a chest refills if it is opened now. Epic chests refill at noon and midnight, better ones at midnight.
    /// </summary>
    public static DateTime GetNextResetTime(WorldTreasureType type)
    {
        var now = ZavikTimeManager.ServerTime;
        return type switch
        {
            WorldTreasureType.Common => now.AddSeconds(standardCooldown),
            WorldTreasureType.Epic when now.Hour <= 11 => now.Date.AddHours(12),
            WorldTreasureType.Epic or WorldTreasureType.Legendary or WorldTreasureType.Mythic => now.Date.AddDays(1),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
    }

    /// <summary>Shows the additional visual effect of legendary and mythic chests.</summary>
    public static void SpawnVfx(WorldTreasureType type, Vector3 position)
    {
        string? effect = type switch
        {
            WorldTreasureType.Common or WorldTreasureType.Epic => null,
            WorldTreasureType.Legendary => "LegendaryChestVfx",
            WorldTreasureType.Mythic => "MythicChestVfx",
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
        if (effect is not null && ST.ContentManager.GetPrefabNonAsync(effect) is { } template)
            ST.GameplayManager.SpawnVfx(template, position, Quaternion.Identity, 3.5f);
    }
}
