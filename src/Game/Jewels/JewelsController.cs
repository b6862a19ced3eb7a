namespace Game;

/// <summary>
/// Adds the benefits of jewels to the hero. Jewels in equipped items give the benefits of their stars,
/// and all jewels that the player owns give a global bonus.
/// </summary>
public class JewelsController : Component
{
    /// <summary>The jewels in equipped items, and what each has added to the hero.</summary>
    [NotAuthored] public readonly OrderedDictionary<JewelDefinition, JewelInstance> activeJewels = [];

    [NotAuthored] public readonly OrderedDictionary<Stat, float> appliedGlobalJewelBuffs = [];

    /// <summary>The stats and the effect that a jewel has added to the hero. They are removed together with the jewel.</summary>
    public sealed record JewelInstance(SceneObject instancedObject)
    {
        public readonly OrderedDictionary<Stat, float> appliedStats = [];
    }

    public JewelsConfig Config => field ??= new();

    private static JewelsData jewelsData => ST.SaveManager.playerProgressData.jewelsData;

    private static PlayerController player => ST.GameplayManager.player;

    /// <summary>Returns the data for a jewel. If there is none, logs an error and returns null.</summary>
    public JewelDefinition? GetJewelDefinition(ItemRank rank, JewelFamily family)
    {
        if (Config.jewelDefinitions.GetValueOrDefault(rank)?.GetValueOrDefault(family) is { } definition)
            return definition;
        Log.Error($"[JewelsController] JewelDefinition not found for Rank: {rank}, Family: {family}");
        return null;
    }

    /// <exception cref="InvalidOperationException">There is no jewel of this tier.</exception>
    public JewelFamily GetRandomAvailableJewel(ItemRank rank)
    {
        if (Config.jewelDefinitions.GetValueOrDefault(rank) is { Count: > 0 } families)
            return Rng.Pick(families.Keys);
        Log.Error($"[JewelsController] No available jewel families found for rank {rank}.");
        throw new InvalidOperationException($"No available jewel families found for rank {rank}.");
    }

    public JewelProgress? GetJewelProgress(ItemRank rank, JewelFamily family) => jewelsData.GetJewelProgress(rank, family);

    /// <summary>Not used by the game.</summary>
    public List<JewelProgress> GetEquippedJewels() => jewelsData.GetEquippedJewels();

    /// <summary>Returns the hero power that the player gets for owning jewels, even if the jewels aren't in items.</summary>
    public int CalculateGlobalJewelHeroPower() => jewelsData.GetOwnedJewels().Sum(JewelFeatureSettings.CalculateGlobalHeroPowerForJewel);

    /// <summary>Returns the sum of the global bonuses for each stat, from all jewels that the player owns.</summary>
    public OrderedDictionary<Stat, float> SumGlobalBonuses()
    {
        var sums = new OrderedDictionary<Stat, float>();
        foreach (var jewel in jewelsData.GetOwnedJewels())
        {
            if (GetJewelDefinition(jewel.rank, jewel.family) is not { } definition)
            {
                Log.Error($"[JEWELS CONTROLLER] Could not find definition for jewel {jewel.rank} {jewel.family} while applying global buffs.");
                continue;
            }
            float amount = JewelFeatureSettings.AtLevel(definition.globalStatStatAmountAtMaxLevel, jewel.level);
            if (amount > 0)
                sums[definition.globalStatBonus] = sums.GetValueOrDefault(definition.globalStatBonus) + amount;
        }
        return sums;
    }

    /// <summary>Not used by the game.</summary>
    public void RemoveAllJewels()
    {
        foreach (var definition in activeJewels.Keys.ToList())
            RemoveJewel(Identify(definition.rarity, definition.family));
        RemoveGlobalJewelBuffs();
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        foreach (var item in player.inventory.activeEquipment.Values)
            ForJewelsOf(item, ApplyJewel);
        player.inventory.OnItemEquipped += (_, item) => ForJewelsOf(item, ApplyJewel);
        player.inventory.OnItemUnEquipped += (_, item) => ForJewelsOf(item, RemoveJewel);
        jewelsData.OnJewelUpgraded += OnJewelUpgraded;
        jewelsData.OnJewelUnlocked += (_, _) => ApplyGlobalJewelBuffs();
        jewelsData.OnJewelSocketedInAnItem += (rank, family, item) => OnSocketChanged(rank, family, item, ApplyJewel);
        jewelsData.OnJewelRemovedFromAnItem += (rank, family, item) => OnSocketChanged(rank, family, item, RemoveJewel);
        ApplyGlobalJewelBuffs();
    }

    private static JewelIdentification Identify(ItemRank rank, JewelFamily family) => new() { rank = rank, family = family };

    private static void ForJewelsOf(QVInventory.QVItemData? item, Action<JewelIdentification> act)
    {
        if (item is not null)
            jewelsData.GetEquippedJewelsFor(item.uniqueId ?? "").ToList().ForEach(act);
    }

    private static void OnSocketChanged(ItemRank rank, JewelFamily family, QVInventory.QVItemData? item, Action<JewelIdentification> act)
    {
        if (item is { isEquipped.Value: true })
            act(Identify(rank, family));
    }

    private void OnJewelUpgraded(ItemRank rank, JewelFamily family)
    {
        if (player.inventory.activeEquipment.Values.Any(item => item?.jewels?.Any(jewel => jewel.rank == rank && jewel.family == family) == true))
        {
            RemoveJewel(Identify(rank, family));
            ApplyJewel(Identify(rank, family));
        }
        ApplyGlobalJewelBuffs();
    }

    private bool TryFind(JewelIdentification jewel, string activity, out JewelProgress progress, out JewelDefinition definition)
    {
        progress = GetJewelProgress(jewel.rank, jewel.family)!;
        definition = null!;
        if (progress is null)
            Log.Error($"[JewelsController] No progress found for jewel {jewel.rank} {jewel.family} while {activity}.");
        else if ((definition = GetJewelDefinition(jewel.rank, jewel.family)!) is null)
            Log.Error($"[JewelsController] No definition found for jewel {jewel.rank} {jewel.family} while {activity}.");
        return definition is not null;
    }

    private void ApplyJewel(JewelIdentification jewel)
    {
        if (!TryFind(jewel, "applying", out var progress, out var definition))
            return;
        if (activeJewels.ContainsKey(definition))
            RemoveJewel(jewel);
        var instance = activeJewels[definition] = new(SceneObject.Create($"JewelEffect_{jewel.rank}_{jewel.family}", player.Transform));
        bool isSpecial = false;
        for (int star = 0; star <= progress.star; star++)
        {
            var benefit = definition.starBenefits[star];
            if (benefit.benefitType == StarBenefitType.SpecialEffect)
            {
                isSpecial = true;
                continue;
            }
            player.stats.AddBonus(benefit.statType, benefit.StatAmount(progress.level), instance.appliedStats);
        }
        if (!isSpecial)
            return;
        if (definition.SpecialEffectType is { } type && instance.instancedObject.Add(type) is JewelEffect effect)
            effect.Initialize(progress.star, progress.level, definition);
        else
            Log.Error($"[JewelsController] Could not add JewelEffect of type {definition.effectTypeName}.");
    }

    private void RemoveJewel(JewelIdentification jewel)
    {
        if (!TryFind(jewel, "removing", out _, out var definition))
            return;
        if (!activeJewels.Remove(definition, out var instance))
        {
            Log.Warning($"[JewelsController] Tried to remove jewel {jewel.rank} {jewel.family} which is not active.");
            return;
        }
        instance.instancedObject.OrNull()?.DestroyNow();
        player.stats.RemoveBonuses(instance.appliedStats);
    }

    /// <summary>Recalculates the global bonuses. Calls within the same frame are combined.</summary>
    private void ApplyGlobalJewelBuffs()
    {
        this.OnceSoon(() =>
        {
            RemoveGlobalJewelBuffs();
            foreach (var (stat, sum) in SumGlobalBonuses())
                player.stats.AddBonus(stat, sum, appliedGlobalJewelBuffs);
        });
    }

    private void RemoveGlobalJewelBuffs() => player.stats.RemoveBonuses(appliedGlobalJewelBuffs);
}
