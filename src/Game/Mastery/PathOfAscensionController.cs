namespace Game;

/// <summary>Applies the active preset of the skill tree to the hero: its stat bonuses, and one perk for each color.</summary>
public partial class PathOfAscensionController : Component
{
    private const int LoadoutThreshold = 100;

    /// <summary>Current level of each color's perk. Contains only perks that have reached level 1.</summary>
    [NotAuthored] public Dictionary<SkillTreeNodeType, int> activePerks = [];

    /// <summary>For each color, the points needed for each level of its perk.</summary>
    public readonly Dictionary<SkillTreeNodeType, int[]> perkRequirements = new()
    {
        [SkillTreeNodeType.Red] = [30, 60, 90, 150, 200],
        [SkillTreeNodeType.Green] = [25, 50, 75, 100, 150],
        [SkillTreeNodeType.Yellow] = [15, 30, 50, 75, 100],
    };

    public readonly Dictionary<Stat, float> appliedPathOfAscensionBuffs = [];

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController player => Hub.player;

    private static PlayerSkillTreeData playerSkillTreeData => ST.SaveManager.playerProgressData.playerSkillTreeData;

    /// <summary>Returns whether a color's perk has reached this level.</summary>
    public bool IsPerkActive(SkillTreeNodeType type, int level) => activePerks.TryGetValue(type, out int reached) && reached >= level;

    public int GetRequirementForTypeLevel(SkillTreeNodeType type, int level) =>
        perkRequirements.TryGetValue(type, out int[]? levels) ? levels.ElementAtOrDefault(level - 1) : 0;

    /// <summary>Returns whether loadouts include a preset of the skill tree. Requires some soul gems, because a preset is useless without them.</summary>
    public bool IsPoaUnlockedForLoadout() => ST.CurrencyManager.GetAmount(CurrencyType.SoulGem) >= LoadoutThreshold;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        playerSkillTreeData.OnPresetChanged += ApplyPathOfAscensionBuffs;
        playerSkillTreeData.OnPresetUpdated += ApplyPathOfAscensionBuffs;
        Hub.OnTreasureChestOpened += OnTreasureChestOpened;
        player.OnAttackHit += OnAttackHit;
        player.OnEnemyKill += OnEnemyKill;
        ApplyPathOfAscensionBuffs();
        if (Hub.cooldownController.IsOnCooldown(YellowPerkDetail.LootGoblinCooldownKey))
            ShowGoblinCooldown(Hub.cooldownController.TimeRemaining(YellowPerkDetail.LootGoblinCooldownKey));
    }

    /// <summary>Updates the perks and stat bonuses. Calls within the same frame are combined.</summary>
    private void ApplyPathOfAscensionBuffs()
    {
        this.OnceSoon(() =>
        {
            CheckPerks();
            RemovePathOfAscensionBuffs();
            AddPathOfAscensionBuffs();
            Hub.CalculatePlayerPower();
        });
    }

    private void CheckPerks()
    {
        var counts = new SkillTreeColorCounts();
        foreach (var (kind, points) in PlayerSkillTreeData.Invested(playerSkillTreeData.GetActivePreset()))
            counts.Add(kind.nodeType, points);
        activePerks = perkRequirements.Select(p => (p.Key, Level: p.Value.Count(needed => needed <= counts.Of(p.Key)))).Where(p => p.Level > 0).ToDictionary();
    }

    private void RemovePathOfAscensionBuffs() => player.stats.RemoveBonuses(appliedPathOfAscensionBuffs);

    private void AddPathOfAscensionBuffs()
    {
        foreach (var (stat, amount) in playerSkillTreeData.GetActivePresetStatBonuses())
            player.stats.AddBonus(stat, amount, appliedPathOfAscensionBuffs);
    }

    private void OnAttackHit(int attackCount)
    {
        if (IsPerkActive(SkillTreeNodeType.Red, 1) && attackCount % RedPerkDetail.EternalJusticeEveryNthAttack == 0)
            StrikeWithJustice();
        if (IsPerkActive(SkillTreeNodeType.Green, 1) && attackCount % GreenPerkDetail.StompEveryNthAttack1 == 0)
            Stomp();
    }

    private static void ShowEffect(string key, System.Numerics.Vector3 position, float seconds)
    {
        if (ST.ContentManager.GetPrefabNonAsync(key) is { } effect)
            Hub.SpawnVfx(effect, position, System.Numerics.Quaternion.Identity, seconds);
    }
}
