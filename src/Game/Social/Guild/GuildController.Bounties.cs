namespace Game;

// The server tracks the progress of the guild's bounties. The game tracks the progress of the player's own bounties.
public partial class GuildController
{
    private const float SpecificTargetChance = 0.25f;
    private const float NotificationDelay = 1;

    /// <summary>Guild levels that give the player a fourth and a fifth bounty.</summary>
    private const int LevelForFourth = 10, LevelForFifth = 20;

    private static readonly BountyQuestType[] craftingTypes =
        [BountyQuestType.GuildContribution, BountyQuestType.ItemUpgrade, BountyQuestType.ItemSalvage, BountyQuestType.ForgeItem, BountyQuestType.RefineItem];

    private static readonly BountyQuestType[] worldTypes =
        [BountyQuestType.DefeatMonsters, BountyQuestType.OpenWorldChests, BountyQuestType.SpendGems, BountyQuestType.PerformProfession];

    private static readonly BountyQuestType[] challengeTypes =
        [BountyQuestType.CompleteEternalRift, BountyQuestType.CompleteLabyrinth, BountyQuestType.DefeatBosses, BountyQuestType.CompleteHeroicRift];

    /// <summary>The guild's bounties. Null until the server has sent them, including at the start of each day.</summary>
    private GuildBountiesData? guildBounties;

    /// <summary>Raised when the guild's bounties have been received, and when they have expired.</summary>
    public Event OnGuildBountiesUpdate = new();

    /// <summary>The player's own bounties for today, as stored in the save.</summary>
    [NotAuthored]
    public PlayerProgressData.GuildPersonalBountyData? personalBountyQuests
    {
        get => ST.SaveManager.playerProgressData.personalGuildBounties;
        set => ST.SaveManager.playerProgressData.personalGuildBounties = value;
    }

    public GuildBountiesData? GetGuildBounties() => guildBounties;

    public bool IsThereAnyActiveBountyOfType(BountyQuestType type) =>
        guildBounties?.Bounties.Exists(bounty => bounty.QuestType == type && bounty.QuestProgress < bounty.QuestTarget) == true;

    /// <summary>
    /// Creates the player's bounties for today if necessary, and requests the guild's bounties. Progress toward the guild's bounties doesn't count
    /// until the server has sent them.
    /// </summary>
    private void PrepareBounties()
    {
        CheckForPersonalBounties();
        if (Server.Alive())
            Server.SendViewGuildBounties();
    }

    /// <summary>Replaces the player's bounties if a new day has begun.</summary>
    public void CheckForPersonalBounties()
    {
        var now = ZavikTimeManager.ServerTime;
        if (personalBountyQuests is { } current && now <= current.periodStartDate.Date.AddDays(1))
            return;
        // Players without a guild get no bounties yet. If they join one later today, they get them then.
        if (_playerGuildData is not { } guild)
            return;
        var quests = new List<GuildPersonalBountyQuestData>();
        personalBountyQuests = new() { periodStartDate = now, personalBountyQuests = quests };
        var added = new HashSet<BountyQuestType>();
        AddUniqueQuests(craftingTypes, 1);
        AddUniqueQuests(worldTypes, guild.GuildProgress.Level >= LevelForFourth ? 2 : 1);
        AddUniqueQuests(challengeTypes, guild.GuildProgress.Level >= LevelForFifth ? 2 : 1);

        void AddUniqueQuests(BountyQuestType[] pool, int count)
        {
            foreach (var kind in pool.OrderBy(_ => Rng.Index(pool.Length)).Where(added.Add).Take(count).ToList())
                quests.Add(GenerateBountyQuest(kind));
        }
    }

    public GuildPersonalBountyQuestData GenerateBountyQuest(BountyQuestType questType)
    {
        var quest = new GuildPersonalBountyQuestData { BountyQuestType = questType };
        (uint Target, uint Reward) drawn = questType switch
        {
            BountyQuestType.CompleteEternalRift => (7, 300),
            BountyQuestType.CompleteLabyrinth => (1, 300),
            BountyQuestType.DefeatBosses => (Draw(3, 5), 300),
            BountyQuestType.DefeatMonsters => (DrawHunt(quest), 200),
            BountyQuestType.OpenWorldChests => (Draw(25, 35, 5), 200),
            BountyQuestType.SpendGems => (Draw(1500, 2500, 100), 200),
            BountyQuestType.GuildContribution => (Draw(10, 20, 5), 100),
            BountyQuestType.ItemUpgrade or BountyQuestType.ItemSalvage => (Draw(20, 40, 5), 100),
            BountyQuestType.ForgeItem => (Draw(2, 5), 100),
            BountyQuestType.RefineItem => (Draw(1, 2), 100),
            BountyQuestType.CompleteHeroicRift => (4, 300),
            BountyQuestType.PerformProfession => (Draw(30, 50, 5), 200),
            _ => throw new ArgumentOutOfRangeException(nameof(questType), questType, null),
        };
        (quest.BountyQuestTarget, quest.BountyQuestReward) = drawn;
        if (questType == BountyQuestType.OpenWorldChests && Rng.Value < SpecificTargetChance)
            quest.SpecificRegionId = Hub.regionController.GetRandomGrindRegionId();
        if (questType == BountyQuestType.PerformProfession)
            quest.SpecificProfessionType = ProfessionController.GetRandomProfessionType();
        return quest;
    }

    private static uint DrawHunt(GuildPersonalBountyQuestData quest)
    {
        if (Rng.Value < SpecificTargetChance)
        {
            quest.SpecificEnemyType = ST.EnemyManager.GetRandomWorldEnemyType();
            return Draw(250, 416, 50);
        }
        if (Rng.Value < SpecificTargetChance)
            quest.SpecificRegionId = Hub.regionController.GetRandomGrindRegionId();
        return Draw(750, 1250, 50);
    }

    /// <summary>Returns a random number between two inclusive limits, rounded to a multiple of the step.</summary>
    private static uint Draw(int min, int max, int step = 1) => (uint)(MathF.Round((float)Rng.Whole(min, max) / step) * step);

    /// <summary>Counts the hero's actions for the bounties. Call this only once: the subscriptions are never removed.</summary>
    public void SubscribeToBountyQuestProgressEvents()
    {
        var enemies = ST.EnemyManager;
        if (Server.Alive())
            Server.OnSendGuildContributionSuccess += _ => Count(BountyQuestType.GuildContribution);
        enemies.OnEnemyDeath += enemy =>
        {
            if (enemy.isSummon)
                return;
            if (enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
                TryProgressPersonalBounty(BountyQuestType.DefeatMonsters, 1, Hub.regionController.GetPlayerRegionID(), enemy.type);
            else if (enemy.IsBoss)
                Count(BountyQuestType.DefeatBosses);
        };
        ST.CurrencyManager.OnGemSpent += amount => Count(BountyQuestType.SpendGems, (uint)Math.Min(amount, uint.MaxValue));
        Hub.OnTreasureChestOpened += _ => TryProgressPersonalBounty(BountyQuestType.OpenWorldChests, 1, Hub.regionController.GetPlayerRegionID());
        Hub.eternalRiftController.OnEternalRiftComplete += isHeroic =>
        {
            if (isHeroic)
                Count(BountyQuestType.CompleteHeroicRift);
            Count(BountyQuestType.CompleteEternalRift);
        };
        Hub.labyrinthController.OnLabyrinthCompleted += () => Count(BountyQuestType.CompleteLabyrinth);
        Hub.OnItemForge += _ => Count(BountyQuestType.ForgeItem);
        Hub.OnAnyItemRefine += () => Count(BountyQuestType.RefineItem);
        Hub.OnItemUpgrade += () => Count(BountyQuestType.ItemUpgrade);
        Hub.OnItemSalvaged += () => Count(BountyQuestType.ItemSalvage);
        Hub.professionController.OnProfessionSkillComplete += profession =>
            TryProgressPersonalBounty(BountyQuestType.PerformProfession, 1, professionType: profession);

        void Count(BountyQuestType type, uint amount = 1) => TryProgressPersonalBounty(type, amount);
    }

    /// <summary>
    /// Counts an action for all bounties that it matches. Region, enemy and profession only have to match if both the action and the bounty specify them.
    /// </summary>
    private void TryProgressPersonalBounty(
        BountyQuestType type, uint progressValue, string? regionId = null, EnemyType? enemyType = null, ProfessionType? professionType = null)
    {
        if (!IsPlayerInGuild())
            return;
        // After midnight, actions count for the bounties of the new day.
        CheckForPersonalBounties();
        TryProgressGuildBounty(type, progressValue, regionId, enemyType, professionType);
        foreach (var quest in personalBountyQuests?.personalBountyQuests ?? [])
        {
            if (quest.IsRewardClaimed || quest.IsNotified || quest.BountyQuestType != type
                || (regionId is not null && quest.SpecificRegionId is not null && regionId != quest.SpecificRegionId)
                || (enemyType is not null && quest.SpecificEnemyType is not null && enemyType != quest.SpecificEnemyType)
                || (professionType is not null && quest.SpecificProfessionType is not null && professionType != quest.SpecificProfessionType))
                continue;
            quest.BountyQuestProgress = (uint)Math.Min((ulong)quest.BountyQuestProgress + progressValue, quest.BountyQuestTarget);
            if (quest.BountyQuestProgress == quest.BountyQuestTarget)
            {
                quest.IsNotified = true;
                this.CallAfter(() => ShowCompletion(quest), NotificationDelay);
            }
            quest.OnProgressUpdate.Raise();
        }
    }

    private static void ShowCompletion(GuildPersonalBountyQuestData quest) => ST.UIManager.AddNotification(
        Clan("personal_clan_bounty_completed", GetBountyDescription(
            quest.BountyQuestType, quest.BountyQuestTarget, quest.SpecificRegionId, quest.SpecificEnemyType, quest.SpecificProfessionType)),
        NotificationType.System);

    public static string GetBountyDescription(
        BountyQuestType bountyQuestType, uint target, string? regionId, EnemyType? enemyType, ProfessionType? professionType)
    {
        string? region = string.IsNullOrEmpty(regionId) ? null : Hub.regionController.GetRegionNameById(regionId);
        return bountyQuestType switch
        {
            BountyQuestType.CompleteEternalRift => ST.Text("mission_CompleteRift_desc", target),
            BountyQuestType.CompleteLabyrinth => ST.Text("mission_CompleteLabyrinth_desc", target),
            BountyQuestType.DefeatBosses => ST.Text("mission_DefeatBoss_desc", target),
            BountyQuestType.DefeatMonsters when region is not null => ST.Text("mission_DefeatMonster_specific_region_desc", target, region),
            BountyQuestType.DefeatMonsters when enemyType is { } enemy =>
                ST.Text("mission_DefeatMonster_specific_monster_desc", target, EnemyManager.GetEnemyName(enemy, (int)target)),
            BountyQuestType.DefeatMonsters => ST.Text("mission_DefeatEnemies_desc", target),
            BountyQuestType.OpenWorldChests when region is not null => ST.Text("mission_OpenTreasure_specific_region_desc", target, region),
            BountyQuestType.OpenWorldChests => ST.Text("mission_OpenTreasure_desc", target),
            BountyQuestType.SpendGems => ST.Text("mission_SpendGems_desc", target, target),
            BountyQuestType.GuildContribution => ST.Text("mission_ClanContribution_desc", target),
            BountyQuestType.ItemUpgrade => ST.Text("mission_UpgradeItem_desc", target),
            BountyQuestType.ItemSalvage => ST.Text("mission_SalvageItem_desc", target),
            BountyQuestType.ForgeItem => ST.Text("mission_ForgeItems_desc", target, target),
            BountyQuestType.RefineItem => ST.Text("mission_RefineItems_desc", target, target),
            BountyQuestType.CompleteHeroicRift => ST.Text("mission_CompleteHeroicRift_desc", target),
            BountyQuestType.PerformProfession => ProfessionController.GetProfessionMissionMessage(professionType ?? default, (int)target),
            _ => throw new ArgumentOutOfRangeException(nameof(bountyQuestType), bountyQuestType, null),
        };
    }

    private void OnViewGuildBounties(GuildBountiesData data)
    {
        guildBounties = data;
        OnGuildBountiesUpdate.Raise();
    }

    private void ForgetGuildBounties() => guildBounties = null;

    private void OnServerTime(ServerTimeData data) => CheckForGuildBountyReset(data.DailyPeriod);

    /// <summary>Requests new guild bounties if a new day has begun.</summary>
    private void CheckForGuildBountyReset(uint period)
    {
        if (!IsPlayerInGuild() || guildBounties is null || guildBounties.BountyPeriod == period)
            return;
        ForgetGuildBounties();
        OnGuildBountiesUpdate.Raise();
        Server.SendViewGuildBounties();
    }

    private void OnGuildBountiesCompleted(GuildBountiesCompletedData data)
    {
        foreach (var quest in data.CompletedQuests)
        {
            string? region = quest.RegionId is { } id ? Hub.regionController.GetRegionDataByEnumId(id)?.id : null;
            string description = GetBountyDescription(quest.QuestType, quest.QuestTarget, region, quest.EnemyType, quest.ProfessionType);
            ClanNotification(Clan("clan_bounty_completed", quest.QuestReward, "<br>" + description), ClanNotificationType.Info);
        }
    }
}
