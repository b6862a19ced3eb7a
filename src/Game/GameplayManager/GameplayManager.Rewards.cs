using System.Numerics;
using static Game.GameProgressConfig.ShopSettings;

namespace Game;

public partial class GameplayManager
{
    /// <summary>Minimum hero level for item drops. Rare treasure keys drop only above this level.</summary>
    private const int MinLevelForItems = 30;
    private static readonly HashSet<EnemyType> worthless = [EnemyType.PracticeDummy, EnemyType.TrainingDummy, EnemyType.GoldCreatureSmall];

    private void OnEnemyDeath(Enemy deadEnemy)
    {
        if (deadEnemy.isSummon || worthless.Contains(deadEnemy.type) || deadEnemy.genericType is EnemyGenericType.Crate or EnemyGenericType.LootGoblin)
            return;
        var mastery = ST.MasteryManager;
        if (deadEnemy.type == EnemyType.TargetDummy && ST.QuestManager.IsQuestActive(2))
        {
            // The two target dummies of the third quest give the first mastery level.
            mastery.AddMasteryXp(mastery.GetMasteryNextLevelXp() / 2 + 5);
            return;
        }
        var position = deadEnemy.Transform.Position;
        switch (deadEnemy.genericType)
        {
            case EnemyGenericType.BossMob:
                bool isReduced = deadEnemy is EnemyBoss { bossDropReducedToElite: true };
                RewardContent(isReduced ? RewardingContentType.EliteMob : RewardingContentType.Boss, deadEnemy.level, position, deadEnemy.type);
                break;
            case EnemyGenericType.EliteMob:
                RewardContent(RewardingContentType.EliteMob, deadEnemy.level, position);
                break;
            default:
                RewardContent(RewardingContentType.NormalMob, deadEnemy.level, position);
                break;
        }
    }

    /// <summary>Gives the hero experience, items and currencies for defeating, opening or completing something.</summary>
    /// <param name="enemyType">The defeated enemy, if it can drop items that no other enemy drops.</param>
    public void RewardContent(
        RewardingContentType contentType, int contentLevel, Vector3 spawnPos, EnemyType? enemyType = null,
        bool isSummonedChest = false, bool ignorePassXP = false)
    {
        if (!Rules.paysLoot)
            return;
        int playerLevel = playerLevelController.playerLevel;
        float luck = player.stats.GetActualStatCapped(Stat.Luck), xpBoost = player.stats.GetActualStatCapped(Stat.XPBuff);
        bool isSmallChest = contentType is RewardingContentType.TreasureChest or RewardingContentType.TreasureChestEpic;
        int worldLevel = isSmallChest ? 1 : GetWorldLevel();

        playerLevelController.GainXp(GameProgressConfig.CalculateXPReward(playerLevel, contentLevel, contentType, xpBoost, worldLevel));
        if (contentType is RewardingContentType.NormalMob or RewardingContentType.EliteMob or RewardingContentType.Boss)
        {
            var mastery = ST.MasteryManager;
            mastery.AddMasteryXp(GameProgressConfig.CalculateMasteryXPReward(
                mastery.GetMasteryLevel(mastery.activeMasteryCache), playerLevel, contentLevel, contentType, xpBoost, worldLevel));
            if (contentType == RewardingContentType.NormalMob && ActiveMode?.DropsLoot() == false)
                return;
        }
        if (!ignorePassXP)
            GainPassXp(contentType, playerLevel);
        if (contentType is RewardingContentType.Boss or RewardingContentType.TreasureChestEpic && !isSummonedChest)
            ST.SaveManager.ForcedRemoteAndLocalSave();

        var settings = GameProgressConfig.GetRewards(contentType);
        if (playerLevel >= MinLevelForItems)
            DropItems(settings, contentType, worldLevel, luck, spawnPos, enemyType);
        foreach (var drop in settings.CurrencyDrops)
            if (drop.CurrencyType != CurrencyType.RareTreasureKey || playerLevel > MinLevelForItems)
                DropCurrency(drop, isSmallChest, worldLevel, spawnPos);
        if (gameMode != GameMode.OpenWorld
            || !GameProgressConfig.Rewards.WorldSpecificDrops.TryGetValue(worldLevel, out var ofWorld) || !ofWorld.TryGetValue(contentType, out var extras))
            return;
        foreach (var drop in extras)
            if (Rng.Value <= drop.Chance && Rng.Whole(drop.AmountMin, drop.AmountMax) is > 0 and var amount)
                Drop(drop.CurrencyType, amount, spawnPos);
    }

    private void GainPassXp(RewardingContentType contentType, int playerLevel)
    {
        var pass = ST.SaveManager.playerAccountData.shopData.heroPass;
        if (contentType == RewardingContentType.TreasureChestEpic && gameMode == GameMode.OpenWorld)
            pass.GainXp(HeroPass.heroPassXpPerEpicTreasureChest);
        else if (contentType == RewardingContentType.NormalMob && playerLevel <= HeroPass.heroPassXpPerMobBelowPlayerLevel
            && Rng.Value < HeroPass.heroPassXpPerMobChance)
            pass.GainXp(HeroPass.heroPassXpPerMob);
    }

    private void DropItems(
        GameProgressConfig.Rewards.RewardSettings settings, RewardingContentType contentType,
        int worldLevel, float luck, Vector3 spawnPos, EnemyType? enemyType)
    {
        bool hasRolledOwnItem = false;
        // The maximum number of items is random, and is rolled again before each attempt.
        for (int i = 0; Rng.Between(settings.ItemDropMinMax.X, settings.ItemDropMinMax.Y + 1) > i; i++)
        {
            if (Rng.Value >= settings.ItemDropChance)
                continue;
            var rank = GameProgressConfig.RollForItemRank(contentType, luck, worldLevel);
            var refinement = GameProgressConfig.RollForItemRefinement(contentType, luck, worldLevel);
            refinement = ActiveMode?.Refinement(refinement, luck) ?? refinement;
            int item = ST.ContentManager.RandomItemID();
            if (enemyType is { } type && !hasRolledOwnItem && ST.ContentManager.RandomItemIDForEnemyDrop(type) is { itemId: not -1 } own)
            {
                hasRolledOwnItem = true;
                if (Rng.Value <= own.dropChance + own.dropChance * luck / 100)
                    item = own.itemId;
            }
            if (item != -1)
                Drop(item, rank, refinement, spawnPos);
        }
    }

    private void DropCurrency(CurrencyDropDefinition drop, bool isSmallChest, int worldLevel, Vector3 spawnPos)
    {
        if (Rng.Value > drop.Chance)
            return;
        int amount = Rng.Whole(drop.AmountMin, drop.AmountMax);
        if (drop.CurrencyType == CurrencyType.Gem && isSmallChest && gameMode == GameMode.OpenWorld)
            amount = (int)(amount * ST.ConfigManager.GetConfigFloat("treasure_chest_gem_multiplier"));
        if (amount < 1)
            return;
        if (drop.CurrencyType == CurrencyType.Gold)
            amount = BoostGold(amount, isSmallChest, worldLevel);
        Drop(drop.CurrencyType, amount, spawnPos);
    }

    private int BoostGold(int amount, bool isSmallChest, int worldLevel)
    {
        amount = (int)(amount * GameProgressConfig.GetWorldLevelGoldMultiplier(worldLevel));
        amount = (int)(amount + ST.Percent(amount, player.stats.GetActualStatCapped(Stat.GoldDropBoost)));
        if (isSmallChest && pathOfAscensionController.IsPerkActive(SkillTreeNodeType.Yellow, 2))
            amount = (int)(amount + ST.Percent(amount, 50));
        return ActiveMode?.BoostGold(amount) ?? amount;
    }

    /// <summary>Gives the rewards for one of the first quests: some gold and, for the quest with ID 2, a mastery level.</summary>
    public void RewardTutorialQuestContent(int questId, Vector3 spawnPos)
    {
        if (questId < 1)
            return;
        SpawnCurrency(CurrencyType.Gold, Rng.Index(50, 100), spawnPos);
        if (questId != 2)
            return;
        var mastery = ST.MasteryManager;
        mastery.AddMasteryXp(mastery.GetMasteryNextLevelXp());
        mastery.AddMasteryXp(5);
        RunMasteryLevelUpSequence();
    }

    public void OnTreasureChestOpen(TreasureChestGroundPickUpController chest, bool invokeEvents = true, bool ignorePassXP = false)
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.WorldTreasuresOpened, 1);
        // Don't add loot to summoned chests that already have theirs (`content`). Perks that add more loot call this without events.
        if (chest.content is null || !invokeEvents)
            RewardChest(chest.treasureType, chest.summonedChest, chest.Transform.Position, ignorePassXP);
        if (invokeEvents)
            OnTreasureChestOpened.Raise(chest);
    }

    /// <summary>Gives the hero the loot of a chest. The chest itself may appear later.</summary>
    public void RewardChest(WorldTreasureType type, bool isSummoned, Vector3 position, bool ignorePassXP = false)
    {
        int level = playerLevelController.playerLevel;
        switch (type)
        {
            case WorldTreasureType.Mythic:
                RewardContent(RewardingContentType.TreasureChestMythic, level, position, enemyType: null, isSummoned, ignorePassXP);
                break;
            case WorldTreasureType.Legendary:
                RewardContent(RewardingContentType.TreasureChestLegendary, level, position, enemyType: null, isSummoned, ignorePassXP);
                break;
            case WorldTreasureType.Epic:
                if (ST.SaveManager.playerProgressData.GetStatistics(Statistics.BossesKilled) < 1)
                    RewardCommonChests(2);
                else
                    RewardContent(RewardingContentType.TreasureChestEpic, level, position, enemyType: null, isSummoned, ignorePassXP);
                if (!isSummoned)
                    DailyChestNotification();
                break;
            default:
                RewardCommonChests(Rules.commonChests);
                break;
        }

        void RewardCommonChests(int count)
        {
            for (int i = 0; i < count; i++)
                RewardContent(RewardingContentType.TreasureChest, level, position);
        }
    }

    /// <summary>Gives the player the rewards of a reward track and shows them. Also saves if the list is empty.</summary>
    public void HandleRewards(List<GenericTrackReward> rewards)
    {
        var granted = new RewardCollection();
        foreach (var reward in rewards)
            switch (reward.rewardType)
            {
                case TrackRewardType.Currency:
                    granted.Grant(reward.currencyType, reward.amount);
                    break;
                case TrackRewardType.RandomItem:
                    granted.Grant(CreateRandomItem(reward.itemRank));
                    break;
                default:
                    throw new ArgumentOutOfRangeException(nameof(rewards), reward.rewardType, null);
            }
        if (rewards.Count > 0)
            ST.UIManager.RewardsClaimed(granted);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private static QVInventory.QVItemData CreateRandomItem(ItemRank rank)
    {
        const float greatLuck = 1000;
        var refinement = Rng.Index(2) == 0 ? ItemRefinementQuality.Poor : ItemRefinementQuality.Weak;
        return ContentDatabase.CreateItemData(ST.ContentManager.RandomItemIDForShopTreasure(), rank, 1, refinement, greatLuck)!;
    }

    public void OnItemForgeEvent(ItemRank rank) => OnItemForge.Raise(rank);

    public void OnItemRefineEvent(bool isSuccess)
    {
        if (isSuccess)
            OnItemRefineSuccess.Raise();
        OnAnyItemRefine.Raise();
    }
}
