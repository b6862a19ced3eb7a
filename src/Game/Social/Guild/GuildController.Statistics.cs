namespace Game;

// Reports the player's actions for the guild's bounties. Only actions for unfinished bounties are counted, and frequent ones are reported together.
public partial class GuildController
{
    private const float accumulatedDataSendInterval = 5;
    private const float accumulatedCollectionDataSendInterval = 2;

    private readonly ProfessionsPerformedData accumulatedProfessionPerformCountData = new();
    private EnemiesKilledData accumulatedEnemiesDefeatedData = new();
    private uint accumulatedGemSpent;
    private uint accumulatedItemUpgraded;
    private uint accumulatedItemSalvaged;
    private uint accumulatedEternalRiftCompleted;
    private uint accumulatedHeroicRiftCompleted;
    private float timeSinceLastSendEnemy;
    private float timeSinceLastSendCollection;

    public void TryProgressGuildBounty(
        BountyQuestType type, uint progressValue, string? regionIdString, EnemyType? enemyType = null, ProfessionType? professionType = null)
    {
        if (!IsPlayerInGuild() || !IsThereAnyActiveBountyOfType(type))
            return;
        switch (type)
        {
            case BountyQuestType.CompleteEternalRift:
                accumulatedEternalRiftCompleted += progressValue;
                break;
            case BountyQuestType.CompleteHeroicRift:
                accumulatedHeroicRiftCompleted += progressValue;
                break;
            case BountyQuestType.SpendGems:
                accumulatedGemSpent += progressValue;
                break;
            case BountyQuestType.ItemUpgrade:
                accumulatedItemUpgraded += progressValue;
                break;
            case BountyQuestType.ItemSalvage:
                accumulatedItemSalvaged += progressValue;
                break;
            case BountyQuestType.DefeatMonsters when enemyType is { } enemy:
                var regions = accumulatedEnemiesDefeatedData.Regions;
                var region = RegionOf(regionIdString);
                if (!regions.TryGetValue(region, out var kills))
                    regions[region] = kills = new();
                kills.EnemyKillCount[enemy] = kills.EnemyKillCount.GetValueOrDefault(enemy) + progressValue;
                break;
            case BountyQuestType.PerformProfession when professionType is { } profession and not ProfessionType.Prospecting:
                var performed = accumulatedProfessionPerformCountData.Professions;
                performed[profession] = performed.GetValueOrDefault(profession) + progressValue;
                break;
            case BountyQuestType.CompleteLabyrinth:
                Server.SendLabyrinthCompleted();
                break;
            case BountyQuestType.DefeatBosses:
                Server.SendBossKilled();
                break;
            case BountyQuestType.OpenWorldChests:
                Server.SendOpenWorldTreasureChest(RegionOf(regionIdString));
                break;
            case BountyQuestType.ForgeItem:
                Server.SendItemForged();
                break;
            case BountyQuestType.RefineItem:
                Server.SendItemRefined();
                break;
        }
    }

    private static RegionId RegionOf(string? id) => Hub.regionController.GetRegionDataByStringId(id ?? "")?.regionId ?? RegionId.Other;

    /// <summary>Reports collected counts at regular intervals. At the start of a day, they are kept until the new bounties are known.</summary>
    private void SendStatistics()
    {
        if (guildBounties is null)
            return;
        if (accumulatedEnemiesDefeatedData.Regions.Count > 0 && (timeSinceLastSendEnemy += Time.Step) >= accumulatedDataSendInterval)
        {
            Server.SendEnemyKilled(accumulatedEnemiesDefeatedData);
            accumulatedEnemiesDefeatedData = new();
            timeSinceLastSendEnemy = 0;
        }
        if ((timeSinceLastSendCollection += Time.Step) < accumulatedCollectionDataSendInterval)
            return;
        timeSinceLastSendCollection = 0;
        Send(ref accumulatedGemSpent, Server.SendSpendGem);
        Send(ref accumulatedItemUpgraded, Server.SendItemUpgrade);
        Send(ref accumulatedItemSalvaged, Server.SendItemSalvage);
        Send(ref accumulatedEternalRiftCompleted, Server.SendEternalRiftCompleted);
        Send(ref accumulatedHeroicRiftCompleted, Server.SendHeroicRiftCompleted);
        if (accumulatedProfessionPerformCountData.Professions.Count > 0)
            Server.SendProfessionPerformCount(accumulatedProfessionPerformCountData);
        accumulatedProfessionPerformCountData.Professions.Clear();
    }

    private static void Send(ref uint count, Action<uint> send)
    {
        if (count > 0)
            send(count);
        count = 0;
    }
}
