namespace Game;

/// <summary>
/// The weapon masteries with their levels and talent points. The mastery of the equipped weapon is active: it gains experience, and its talents take effect.
/// </summary>
public partial class MasteryManager : Component
{
    /// <summary>Number of spent points that a talent row requires for each row above it.</summary>
    public const int levelPerRow = 5;

    [NotAuthored] public TalentDatabase talentDatabase = null!;
    [NotAuthored] public MasteryData masteryPresentationData = null!;

    /// <summary>The mastery of the equipped weapon. Its templates may still be loading.</summary>
    [NotAuthored] public WeaponMasteryType activeMasteryCache;

    [NotAuthored] public float mastery_xp_multiplier_config;

    /// <summary>Whether the templates of a mastery are being loaded. The game is paused during this time.</summary>
    [NotAuthored] public bool loadingMastery;

    /// <summary>The masteries whose templates are loaded, oldest first.</summary>
    public readonly Queue<WeaponMasteryType> masteryCacheQueue = [];

    public readonly Dictionary<string, SceneObject> loadedMasteryPrefabs = [];

    /// <summary>Whether <see cref="ValidateTalentPoints"/> has been called.</summary>
    [NotAuthored] public bool masteryPointsValidatedOnce;

    public readonly Dictionary<Stat, float> alreadyAppliedMasteryBonuses = [];

    public Event OnMasteryLevelUp = new();

    /// <summary>Raised after the hero's talents have been removed and added again.</summary>
    public Event OnActiveTalentsUpdate = new();

    /// <summary>Raised after the hero has equipped a weapon and its mastery has become active.</summary>
    public Event OnMasteryChange = new();

    /// <summary>Raised to end the running abilities of talents.</summary>
    public Event OnTalentsReset = new();

    /// <summary>Raised before the hero's talents are removed and added again.</summary>
    public Event OnActiveTalentsPreUpdate = new();

    /// <summary>
    /// Raised when the experience of a mastery has changed. Argument: the gained amount, including all multipliers, or 0 if the level was set directly.
    /// </summary>
    public Event<float> OnMasteryGainXp = new();

    public PlayerMasteryData playerMasteryData => ST.SaveManager.playerProgressData.masteryData;

    protected override void Created()
    {
        RootManager.masteryManager = this;
        talentDatabase = new();
        masteryPresentationData = Data.Single<MasteryData>();
    }

    /// <summary>Not used by the game.</summary>
    public PlayerMasteryData GetPlayerMasteryData() => playerMasteryData;

    /// <summary>Returns the saved data of a mastery. Creates it on first use.</summary>
    public MasterySaveData GetMastery(WeaponMasteryType type)
    {
        var data = playerMasteryData.data ??= [];
        if (!data.TryGetValue(type, out var mastery))
            data[type] = mastery = new();
        return mastery;
    }

    public MasterySaveData GetActiveMastery() => GetMastery(activeMasteryCache);

    /// <summary>Not used by the game.</summary>
    public WeaponMasteryType GetActiveMasteryType() => activeMasteryCache;

    public int GetMasteryLevel() => GetMasteryLevel(activeMasteryCache);

    public int GetMasteryLevel(WeaponMasteryType type) => GetMastery(type).level;

    public float GetMasteryCurrentXp() => GetMasteryCurrentXp(activeMasteryCache);

    public float GetMasteryCurrentXp(WeaponMasteryType type) => GetMastery(type).xp;

    public float GetMasteryNextLevelXp() => GetMasteryNextLevelXp(activeMasteryCache);

    public float GetMasteryNextLevelXp(WeaponMasteryType type) => GameProgressConfig.CalculateRequiredXPForNextLevel(GetMasteryLevel(type));

    /// <summary>Activates the mastery of the equipped weapon. Its talents are applied when their templates have been loaded.</summary>
    public void SetActiveMasteryType(WeaponMasteryType type)
    {
        activeMasteryCache = type;
        Switch().Forget();

        async Task Switch()
        {
            await LoadMasteryIfNecessary(type);
            if (!this.Alive())
                return;
            OnMasteryChange.Raise();
            ApplyMasteryBonuses();
            ApplyPlayerTalents(validateFirst: false);
            SavePlayerMasteryData();
        }
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        var hero = ST.GameplayManager.player;
        hero.stats.OnStatChange += OnStatChange;
        // Only load the mastery for a hero without a weapon. Otherwise equipping the weapon has already loaded it.
        if (hero.activeWeapons.Count == 0)
            LoadMasteryIfNecessary(activeMasteryCache).Forget();
        mastery_xp_multiplier_config = ST.ConfigManager.GetConfigFloat("mastery_xp_multiplier");
    }
}
