using static Game.PlayerLoyaltyData;

namespace Game;

/// <summary>Creates the daily and weekly missions, and counts the hero's progress in them.</summary>
public class LoyaltyController : Component
{
    internal const int RequiredLevel = 30;

    /// <summary>Seconds between updates of the play time.</summary>
    private const int PlayTimeInterval = 5;

    private bool ready, initialized;
    private float progressPlayTimer;

    /// <summary>Raised when a mission has progressed. Argument: its type.</summary>
    public Event<MissionType> OnMissionProgress = new();

    /// <summary>Raised when new daily or weekly missions have replaced the old ones.</summary>
    public Event OnLoyaltyDataReset = new();

    public static string dailyKey => "Daily";

    public static string weeklyKey => "Weekly";

    public bool isUnlocked => ST.GameplayManager.playerLevelController.playerLevel >= RequiredLevel;

    private static PlayerLoyaltyData Saved => ST.SaveManager.playerProgressData.loyaltyData;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        if (isUnlocked)
            InitializeMissions();
        ready = true;
    }

    protected override void Frame()
    {
        if (!ready || !ST.GameplayManager.IsInGame() || !isUnlocked)
            return;
        if (!initialized)
        {
            InitializeMissions();
            return;
        }
        if ((progressPlayTimer += Time.Step) < PlayTimeInterval)
            return;
        progressPlayTimer = 0;
        Count(MissionType.StayOnline, PlayTimeInterval);
        Count(MissionType.LoginDaily);
    }

    private void InitializeMissions()
    {
        if (initialized)
            return;
        SetupMissionsIfNecessary(dailyKey);
        SetupMissionsIfNecessary(weeklyKey);
        Count(MissionType.LoginDaily);
        SubscribeToEvents();
        initialized = true;
    }

    private void SetupMissionsIfNecessary(string loyaltyType)
    {
        if (Saved.GetLoyaltyData(loyaltyType) is not { loyaltyMissions: { Count: 0 } missions })
            return;
        foreach (var (type, objectives) in GetMissions(loyaltyType))
            foreach (var (level, objective) in objectives.Index())
                missions.Add(new() { missionTypeId = (int)type, missionLevel = level, targetProgress = objective.targetAmount });
    }

    public static Dictionary<MissionType, MissionObjective[]> GetMissions(string loyaltyType) =>
        loyaltyType == dailyKey ? GameProgressConfig.LoyaltySettings.DailyMissions
        : loyaltyType == weeklyKey ? GameProgressConfig.LoyaltySettings.WeeklyMissions
        : throw new ArgumentOutOfRangeException(nameof(loyaltyType));

    /// <summary>Returns the current mission of a type, or null if there is none. A type can have several missions that follow each other.</summary>
    /// <param name="includeCompletedButNotClaimed">Whether a completed mission counts as the current one until its reward has been claimed.</param>
    public static LoyaltyMission? GetMission(MissionType missionType, LoyaltyData fromData, bool includeCompletedButNotClaimed) =>
        fromData.loyaltyMissions.Find(m => m.missionTypeId == (int)missionType && !m.isRewardClaimed
            && (m.progress < m.targetProgress || includeCompletedButNotClaimed && m.progress == m.targetProgress));

    /// <summary>Returns a mission's reward in loyalty points, without bonuses from hero passes.</summary>
    public static int GetMissionReward(LoyaltyMission mission, string loyaltyType) =>
        GetMissions(loyaltyType)[(MissionType)mission.missionTypeId][mission.missionLevel].pointsReward;

    public static string GetMissionDescription(LoyaltyMission mission)
    {
        var type = (MissionType)mission.missionTypeId;
        string key = $"mission_{type}_desc";
        return type switch
        {
            _ when !Enum.IsDefined(type) => "",
            MissionType.LoginDaily => ST.Text(key),
            MissionType.StayOnline => ST.Text(key, ST.FormatSecondsNoZero(mission.targetProgress)),
            _ => ST.Text(key, mission.targetProgress.Value),
        };
    }

    private void Count(MissionType missionType, int amount = 1)
    {
        ProgressMission(missionType, dailyKey, amount);
        ProgressMission(missionType, weeklyKey, amount);
    }

    private void ProgressMission(MissionType missionType, string loyaltyType, int amount)
    {
        if (Saved.GetLoyaltyData(loyaltyType) is not { } record || GetMission(missionType, record, includeCompletedButNotClaimed: false) is not { } mission)
            return;
        if (missionType == MissionType.LoginDaily)
        {
            if (record.lastDailyLoginDate.Date == ZavikTimeManager.ServerTime.Date)
                return;
            record.lastDailyLoginDate = ZavikTimeManager.ServerTime;
        }
        mission.progress = Math.Min(mission.progress + amount, mission.targetProgress);
        OnMissionProgress.Raise(missionType);
    }

    private void SubscribeToEvents()
    {
        var hub = ST.GameplayManager;
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        hub.bossTowerController.OnBossTowerComplete += () => Count(MissionType.CompleteTheTower);
        hub.eternalRiftController.OnEternalRiftComplete += isHeroic =>
        {
            if (isHeroic)
                Count(MissionType.CompleteHeroicRift);
            Count(MissionType.CompleteRift);
        };
        hub.labyrinthController.OnLabyrinthCompleted += () => Count(MissionType.CompleteLabyrinth);
        hub.OnTreasureChestOpened += _ => Count(MissionType.OpenTreasure);
        hub.OnItemSalvaged += () => Count(MissionType.SalvageItem);
        hub.OnItemUpgrade += () => Count(MissionType.UpgradeItem);
        hub.professionController.OnProfessionSkillComplete += _ => Count(MissionType.PerformProfession);
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        Saved.OnLoyaltyDataReset += OnDataReset;
        ST.GameServerManager.OrNull()?.OnSendGuildContributionSuccess += _ => Count(MissionType.ClanContribution);
    }

    private void OnEnemyDeath(Enemy enemy)
    {
        if (enemy.isSummon)
            return;
        if (enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
            Count(MissionType.DefeatEnemies);
        else if (enemy.IsBoss)
            Count(MissionType.DefeatBoss);
    }

    /// <summary>All points gained during a week count toward the weekly vault, even if they have been spent.</summary>
    private static void OnCurrencyChange(CurrencyType currency, long before, long after)
    {
        if (currency == CurrencyType.LoyaltyPoint && after > before)
            Saved.loyaltyPointsGained += after - before;
    }

    private void OnDataReset()
    {
        SetupMissionsIfNecessary(dailyKey);
        SetupMissionsIfNecessary(weeklyKey);
        OnLoyaltyDataReset.Raise();
    }
}
