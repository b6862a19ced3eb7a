namespace Game;

/// <summary>Weapon masteries, their levels and talent points. The mastery of the worn weapon is the active one: it learns and lends its talents.</summary>
public partial class MasteryManager : Component
{
    /// <summary>Points in the rows above that open one more row.</summary>
    public const int levelPerRow = 5;

    [NotAuthored] public TalentDatabase talentDatabase = null!;
    [NotAuthored] public MasteryData masteryPresentationData = null!;

    /// <summary>The mastery of the worn weapon, as soon as it is asked for.</summary>
    [NotAuthored] public WeaponMasteryType activeMasteryCache;

    [NotAuthored] public float mastery_xp_multiplier_config;

    /// <summary>A mastery's templates are being loaded: the game stands still.</summary>
    [NotAuthored] public bool loadingMastery;

    /// <summary>The masteries whose templates are loaded, oldest first.</summary>
    public readonly Queue<WeaponMasteryType> masteryCacheQueue = [];

    public readonly Dictionary<string, SceneObject> loadedMasteryPrefabs = [];

    /// <summary>The saved points have been looked through in this run.</summary>
    [NotAuthored] public bool masteryPointsValidatedOnce;

    /// <summary>What the levels of all masteries have added to the hero.</summary>
    public readonly Dictionary<Stat, float> alreadyAppliedMasteryBonuses = [];

    public event Action? OnMasteryLevelUp;

    /// <summary>The active talents or their levels have changed.</summary>
    public event Action? OnActiveTalentsUpdate;

    /// <summary>Another mastery is active, its templates loaded.</summary>
    public event Action? OnMasteryChange;

    /// <summary>Abilities give up what they have running.</summary>
    public event Action? OnTalentsReset;

    /// <summary>Just before the hero's talents are cleared and added anew.</summary>
    public event Action? OnActiveTalentsPreUpdate;

    /// <summary>Experience gained, all multipliers included.</summary>
    public event Action<float>? OnMasteryGainXp;

    public PlayerMasteryData playerMasteryData => ST.SaveManager.playerProgressData.masteryData;

    protected override void Created()
    {
        RootManager.masteryManager = this;
        talentDatabase = new();
        masteryPresentationData = Data.Single<MasteryData>();
    }

    public PlayerMasteryData GetPlayerMasteryData() => playerMasteryData;

    /// <summary>The record of a mastery, made when it is first met.</summary>
    public MasterySaveData GetMastery(WeaponMasteryType type)
    {
        var data = playerMasteryData.data ??= [];
        if (!data.TryGetValue(type, out var mastery))
            data[type] = mastery = new();
        return mastery;
    }

    public MasterySaveData GetActiveMastery() => GetMastery(activeMasteryCache);

    public WeaponMasteryType GetActiveMasteryType() => activeMasteryCache;

    public int GetMasteryLevel() => GetMasteryLevel(activeMasteryCache);

    public int GetMasteryLevel(WeaponMasteryType type) => GetMastery(type).level;

    public float GetMasteryCurrentXp() => GetMasteryCurrentXp(activeMasteryCache);

    public float GetMasteryCurrentXp(WeaponMasteryType type) => GetMastery(type).xp;

    public float GetMasteryNextLevelXp() => GetMasteryNextLevelXp(activeMasteryCache);

    public float GetMasteryNextLevelXp(WeaponMasteryType type) => GameProgressConfig.CalculateRequiredXPForNextLevel(GetMasteryLevel(type));

    /// <summary>The worn weapon's mastery becomes the active one. Its talents follow as soon as their templates are loaded.</summary>
    public void SetActiveMasteryType(WeaponMasteryType type)
    {
        activeMasteryCache = type;
        Switch().Forget();

        async Task Switch()
        {
            await LoadMasteryIfNecessary(type);
            if (!this.Alive())
                return;
            OnMasteryChange?.Invoke();
            ApplyMasteryBonuses();
            ApplyPlayerTalents(false);
            SavePlayerMasteryData();
        }
    }

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Strength, JoinHero);

    private void JoinHero()
    {
        var hero = ST.GameplayManager.player;
        hero.stats.OnStatChange += OnStatChange;
        // A worn weapon brings its own mastery.
        if (hero.activeWeapons.Count == 0)
            LoadMasteryIfNecessary(activeMasteryCache).Forget();
        mastery_xp_multiplier_config = ST.ConfigManager.GetConfigFloat("mastery_xp_multiplier");
    }
}
