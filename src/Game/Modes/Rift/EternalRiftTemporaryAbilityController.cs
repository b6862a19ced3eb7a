using System.Collections;
using System.Numerics;
using Rules = Game.GameProgressConfig.EternalRiftSettings;

namespace Game;

/// <summary>
/// Manages the separate level that the hero has during a run, and the upgrades that he gains with it. For each level gained, the player chooses an ability, a
/// stat upgrade, or an ability that has evolved from both. This file contains the levels and choices. The other one contains the abilities.
/// </summary>
public partial class EternalRiftTemporaryAbilityController : Component
{
    public const int maxLevel = 5;

    private const int Choices = 3;

    /// <summary>
    /// Experience gems with their experience, their drop chance, and the lowest temporary level at which they drop. If no larger one drops, a small one does.
    /// </summary>
    private static readonly (CurrencyType Gem, float Xp, float Chance, float FromLevel)[] gems =
    [
        (CurrencyType.MassiveRiftXpGem, Rules.massive_xp_gem_xp, Rules.massive_xp_gem_chance, Rules.massive_xp_gem_start_after_temporary_level),
        (CurrencyType.HugeRiftXpGem, Rules.huge_xp_gem_xp, Rules.huge_xp_gem_chance, Rules.huge_xp_gem_start_after_temporary_level),
        (CurrencyType.LargeRiftXpGem, Rules.large_xp_gem_xp, Rules.large_xp_gem_chance, Rules.large_xp_gem_start_after_temporary_level),
        (CurrencyType.MediumRiftXpGem, Rules.medium_xp_gem_xp, Rules.medium_xp_gem_chance, Rules.medium_xp_gem_start_after_temporary_level),
        (CurrencyType.SmallRiftXpGem, Rules.small_xp_gem_xp, float.MaxValue, 0),
    ];

    [NotAuthored] public int temporaryUpgradeLevel = 1;
    [NotAuthored] public float temporaryUpgradeLevelXp;

    /// <summary>Levels of the upgrades that the hero has. During a run, the save refers to the same dictionary.</summary>
    [NotAuthored] public OrderedDictionary<EternalRiftTemporaryUpgrade, int> temporaryUpgradeLevels = [];

    /// <summary>Pairs of an ability and a stat upgrade that are both at their maximum level, so that the ability can evolve.</summary>
    public readonly List<EternalRiftAbilityStatPair> maxedOutPairs = [];

    public readonly List<EternalRiftTemporaryUpgrade> abilitiesThatHaveEvolved = [];

    private readonly Dictionary<Stat, float> temporaryStatAmpsGiven = [];

    public Event<EternalRiftTemporaryUpgrade> OnTemporaryUpgradePicked = new();

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static EternalRiftSettingsData EternalRiftData => Rift.EternalRiftData;

    private static PlayerController Hero => ST.GameplayManager.player;

    internal void BeginRun()
    {
        ResetTemporaryUpgradeRelatedStuff();
        StopMenuHandling();
        // Don't clear the old dictionary, because the save may still refer to it.
        temporaryUpgradeLevels = [];
        maxedOutPairs.Clear();
        abilitiesThatHaveEvolved.Clear();
        temporaryUpgradeLevel = 1;
        temporaryUpgradeLevelXp = 0;
    }

    public void SpawnXpGem(Vector3 position)
    {
        float roll = Rng.Value;
        var gem = Array.Find(gems, gem => roll < gem.Chance && temporaryUpgradeLevel >= gem.FromLevel).Gem;
        ST.GameplayManager.SpawnCurrency(gem, 1, position);
    }

    public void OnXpGemGain(CurrencyType gemType)
    {
        if (Array.Find(gems, gem => gem.Gem == gemType) is { Xp: > 0 } gem)
            GainTemporaryUpgradeXp(gem.Xp);
    }

    /// <summary>Adds experience. Heroes below level 50 gain less.</summary>
    public void GainTemporaryUpgradeXp(float xp)
    {
        if (Rift.activeRiftEnded)
            return;
        temporaryUpgradeLevelXp += xp * ST.GameplayManager.playerLevelController.playerLevel switch
        {
            < 30 => 0.5f,
            < 40 => 0.65f,
            < 50 => 0.85f,
            _ => 1,
        };
        while (temporaryUpgradeLevelXp >= GetRequiredXpForNextUpgrade())
        {
            temporaryUpgradeLevelXp -= GetRequiredXpForNextUpgrade();
            temporaryUpgradeLevel++;
            TemporaryLevelUp();
        }
        if (Rift.activeFloorEnded)
            Rift.SaveLevel();
        ST.AudioManager.PlaySound("ERXpGemPickUp", volumeScale: 1, doPitch: Rng.Between(0.75f, 1.25f));
        Rift.UpdateHeader();
    }

    public float GetRequiredXpForNextUpgrade() => Rules.baseXpRequiredToLevelUp + Rules.cumulativeXpGrowthRate * temporaryUpgradeLevel;

    public void TemporaryLevelUp()
    {
        if (Rift.activeRiftEnded)
            return;
        ST.AudioManager.PlaySound("ERTemporaryLevelUp");
        int level = temporaryUpgradeLevel;
        if (!Rift.isAutoSelectingUpgrades)
            this.CallAfter(() => ShowTemporaryUpgradeSelection(level), 0.75f);
        else if (GetRandomTemporaryAbilities() is { Count: > 0 } choices)
        {
            var owned = choices.FindAll(temporaryUpgradeLevels.ContainsKey);
            ST.AudioManager.PlaySound("ERTemporaryUpgradeSelect", isForced: true);
            TemporaryUpgradeAbilityLevelUp(Rng.Pick(owned.Count > 0 ? owned : choices), instant: false);
        }
        ST.ContentManager.InstantiatePrefabNonAsync("TemporaryLevelUp", Hero.Transform.Position)?.Destroy(2);
    }

    /// <summary>
    /// Restores the level after an interruption. Each level stands for one choice, so it is calculated from the upgrades that the hero has. If the saved level
    /// is higher, the player makes the missing choices now.
    /// </summary>
    internal void OfferMissedChoices(int savedLevel)
    {
        // An evolved ability has replaced an ability at its maximum level, so count those levels as well.
        int choiceCount = temporaryUpgradeLevels.Sum(owned =>
            owned.Value + (GetTemporaryUpgradeType(owned.Key) == EternalRiftTemporaryUpgradeType.EvolvedAbility ? maxLevel : 0));
        for (temporaryUpgradeLevel = choiceCount + 1; temporaryUpgradeLevel < savedLevel;)
        {
            temporaryUpgradeLevel++;
            TemporaryLevelUp();
        }
    }

    /// <summary>Returns up to three random upgrades. If an ability can evolve, the last one is its evolution.</summary>
    public List<EternalRiftTemporaryUpgrade> GetRandomTemporaryAbilities()
    {
        var pairs = EternalRiftData.evolvedAbilityPairs;
        var candidates = Enum.GetValues<EternalRiftTemporaryUpgrade>().Where(upgrade =>
            !pairs.ContainsValue(upgrade) && !abilitiesThatHaveEvolved.Contains(upgrade) && temporaryUpgradeLevels.GetValueOrDefault(upgrade) < maxLevel)
            .ToList();
        candidates.Shuffle();
        return maxedOutPairs.Count == 0 ? [.. candidates.Take(Choices)] : [.. candidates.Take(Choices - 1), pairs[Rng.Pick(maxedOutPairs)]];
    }

    /// <param name="instant">Whether to add the upgrade without its effects. The caller must then apply all upgrades together.</param>
    public void TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade upgrade, bool instant)
    {
        if (Rift.activeRiftEnded)
            return;
        if (GetTemporaryUpgradeType(upgrade) == EternalRiftTemporaryUpgradeType.EvolvedAbility)
        {
            EvolvedTemporaryAbilityLevelUp(upgrade, instant);
            return;
        }
        OnTemporaryUpgradePicked.Raise(upgrade);
        ResetTemporaryUpgradeRelatedStuff();
        int level = temporaryUpgradeLevels[upgrade] = temporaryUpgradeLevels.GetValueOrDefault(upgrade) + 1;
        if (level == maxLevel && GetTemporaryUpgradeEvolveMatch(upgrade) is { } partner && temporaryUpgradeLevels.GetValueOrDefault(partner) == maxLevel)
            maxedOutPairs.Add(GetTemporaryUpgradeType(partner) == EternalRiftTemporaryUpgradeType.Ability ? new(partner, upgrade) : new(upgrade, partner));
        if (!instant)
            ApplyTemporaryUpgrades();
    }

    /// <summary>Replaces an ability with its evolution. The hero keeps the stat upgrade.</summary>
    public void EvolvedTemporaryAbilityLevelUp(EternalRiftTemporaryUpgrade evolvedUpgrade, bool instant)
    {
        if (EternalRiftData.GetAbilityStatPair(evolvedUpgrade) is { } pair)
        {
            temporaryUpgradeLevels.Remove(pair.ability);
            maxedOutPairs.Remove(pair);
            abilitiesThatHaveEvolved.Add(pair.ability);
        }
        OnTemporaryUpgradePicked.Raise(evolvedUpgrade);
        ResetTemporaryUpgradeRelatedStuff();
        temporaryUpgradeLevels.TryAdd(evolvedUpgrade, 1);
        if (!instant)
            ApplyTemporaryUpgrades();
    }

    public EternalRiftTemporaryUpgrade? GetTemporaryUpgradeEvolveMatch(EternalRiftTemporaryUpgrade upgrade)
    {
        foreach (var (ability, stat) in EternalRiftData.evolvedAbilityPairs.Keys)
            if (ability == upgrade)
                return stat;
            else if (stat == upgrade)
                return ability;
        return null;
    }

    /// <param name="checkIfMatchObtained">Whether to return null if the hero doesn't have the other upgrade.</param>
    public ERTemporaryAbilityData? GetTemporaryUpgradeEvolveMatchData(EternalRiftTemporaryUpgrade upgrade, bool checkIfMatchObtained) =>
        GetTemporaryUpgradeEvolveMatch(upgrade) is { } match && (!checkIfMatchObtained || temporaryUpgradeLevels.ContainsKey(match))
            ? Rift.GetTemporaryUpgradeData(match)
            : null;

    public void ApplyTemporaryUpgrades()
    {
        // All upgrades are applied when the hero lands on the next floor. Applying them now as well would double his bonuses.
        if (Rift.floorTransitioning)
            return;
        AddTemporaryStatAmps();
        foreach (var upgrade in temporaryUpgradeLevels.Keys.ToArray())
            if (GetTemporaryUpgradeType(upgrade) != EternalRiftTemporaryUpgradeType.StatAmp
                && starts.TryGetValue(Rift.GetTemporaryUpgradeData(upgrade).runMethodOnPickUp, out var start))
                start(this);
    }

    public void AddTemporaryStatAmps()
    {
        foreach (var (upgrade, level) in temporaryUpgradeLevels)
        {
            if (GetTemporaryUpgradeType(upgrade) != EternalRiftTemporaryUpgradeType.StatAmp)
                continue;
            var data = Rift.GetTemporaryUpgradeData(upgrade);
            Hero.stats.AddBonus(data.stat, data.GetPower(level), temporaryStatAmpsGiven);
        }
    }

    public void RemoveGivenTemporaryStatAmps() => Hero.stats.RemoveBonuses(temporaryStatAmpsGiven);

    /// <summary>Ends the effects of all upgrades. To continue, apply them again.</summary>
    public void ResetTemporaryUpgradeRelatedStuff()
    {
        RemoveGivenTemporaryStatAmps();
        Rift.ResetUpgrades();
    }

    /// <summary>Windows for choosing upgrades. They open one after another. The game is paused until all are closed.</summary>
    private readonly Queue<ERTemporaryUpgradePanel> tempUpgSelectionMenuQueue = [];
    private bool isTemporaryUpgradeSelectionMenuOn;

    /// <param name="level">The temporary level for which the player chooses an upgrade, or 0 for the current one.</param>
    public void ShowTemporaryUpgradeSelection(int level = 0)
    {
        if (Rift.activeRiftEnded)
            return;
        var panel = Templates.Get(EternalRiftData.temporaryUpgradePanelPrefab.Key)!.Instantiate(ST.UIManager.BehindHeaderOverlayCanvas)
            .Get<ERTemporaryUpgradePanel>()!;
        panel.Object.Active = false;
        panel.level = level > 0 ? level : temporaryUpgradeLevel;
        tempUpgSelectionMenuQueue.Enqueue(panel);
        if (!isTemporaryUpgradeSelectionMenuOn)
            Run(HandleTemporaryUpgradeSelectionMenu());
    }

    private IEnumerator HandleTemporaryUpgradeSelectionMenu()
    {
        isTemporaryUpgradeSelectionMenuOn = true;
        while (tempUpgSelectionMenuQueue.Count > 0)
        {
            while (Rift.floorTransitioning)
                yield return null;
            var panel = tempUpgSelectionMenuQueue.Dequeue();
            panel.Object.Active = true;
            panel.Run(panel.Show());
            ST.GameplayManager.Pause(this, true, isMuted: false);
            while (panel.Alive() && panel.Object.Active)
                yield return null;
            yield return Wait.RealSeconds(0.1);
        }
        ST.GameplayManager.Pause(this, false);
        isTemporaryUpgradeSelectionMenuOn = false;
    }

    /// <summary>Removes all waiting choices and ends the pause.</summary>
    public void StopMenuHandling()
    {
        while (tempUpgSelectionMenuQueue.TryDequeue(out var panel))
            panel.Object.Destroy();
        StopAllRoutines();
        if (isTemporaryUpgradeSelectionMenuOn)
            ST.GameplayManager.Pause(this, false);
        isTemporaryUpgradeSelectionMenuOn = false;
    }

    public int GetAbilityLevel(EternalRiftTemporaryUpgrade upgrade) => temporaryUpgradeLevels.GetValueOrDefault(upgrade, 1);

    public static string GetDamageSourceKey(EternalRiftTemporaryUpgrade upgrade) => $"RiftAbility_{upgrade}";

    public EternalRiftTemporaryUpgradeType GetTemporaryUpgradeType(EternalRiftTemporaryUpgrade upgrade) => Rift.GetTemporaryUpgradeData(upgrade).upgradeType;

    public Sprite? GetTemporaryUpgradeIcon(EternalRiftTemporaryUpgrade upgrade) => Rift.GetTemporaryUpgradeData(upgrade).icon;

    public Color GetTemporaryUpgradeTypeColor(EternalRiftTemporaryUpgrade upgrade) => GetTemporaryUpgradeTypeColor(GetTemporaryUpgradeType(upgrade));

    public static Color GetTemporaryUpgradeTypeColor(EternalRiftTemporaryUpgradeType type) =>
        type == EternalRiftTemporaryUpgradeType.StatAmp ? new(0.99f, 0.5f, 0.2f) : new(0.99f, 0.85f, 0.3f);

    /// <summary>Returns the name of an upgrade. Stat upgrades have the name of their stat.</summary>
    public string GetTemporaryUpgradeName(EternalRiftTemporaryUpgrade upgrade) =>
        IsStat(upgrade, out var data) ? ST.ContentManager.GetStatName(data.stat) : Text(upgrade, "Name");

    public string GetTemporaryUpgradeDescriptionForBase(EternalRiftTemporaryUpgrade upgrade) =>
        IsStat(upgrade, out var data) ? ContentDatabase.GetFormattedStatBonusText(data.stat, data.baseValue_Power, includeIcon: false) : Text(upgrade, "Desc");

    public string GetTemporaryUpgradeDescriptionForLevelIncrease(EternalRiftTemporaryUpgrade upgrade)
    {
        if (IsStat(upgrade, out var data))
            return GetTemporaryUpgradeDescriptionForBase(upgrade);
        return Text(upgrade, "PerLevel")
            .Replace("{levelValuePower}", $"{data.perLevelValue_Power:0.##}%").Replace("{levelValueDuration}", $"{data.perLevelValue_Duration:0.##}%")
            .Replace("{levelValueCd}", $"{data.perLevelValue_Cd:0.##}%").Replace("{levelValueRange}", $"{data.perLevelValue_Range:0.##}%")
            .Replace("{levelValueSpeed}", $"{data.perLevelValue_Speed:0.##}%").Replace("{levelValueCount}", $"{data.perLevelValue_Count:0.##}");
    }

    private static bool IsStat(EternalRiftTemporaryUpgrade upgrade, out ERTemporaryAbilityData data) =>
        (data = Rift.GetTemporaryUpgradeData(upgrade)).upgradeType == EternalRiftTemporaryUpgradeType.StatAmp;

    private static string Text(EternalRiftTemporaryUpgrade upgrade, string part) =>
        ST.GetLocalizedString(LocalizationTable.RiftUpgrades, $"er_temp_upg_{upgrade}_{part}");
}
