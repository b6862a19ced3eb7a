using System.Numerics;
using Autopilot;
using Newtonsoft.Json.Linq;

namespace Game.Tests;

/// <summary>Tests the game's balance: heroes with the typical equipment of their level fight enemies of the same stage.</summary>
public class BalanceSheetTests
{
    private const float FightSeconds = 60;

    /// <summary>Ids of equipment from quests, one item for each slot.</summary>
    private static readonly int[] questEquipment = [29, 30, 31, 39, 40, 41, 42, 25, 27, 10, 15, 95];

    /// <summary>Ids of two pets.</summary>
    private const int lumie = 68, warden = 74;

    private static readonly (int Level, ItemRank Weapon, ItemRank Others, int ItemLevel, int Enemy)
        AtBossQuest = (43, ItemRank.Ascended, ItemRank.RadiantEpic, 31, 43),
        At120 = (120, ItemRank.Celestial1, ItemRank.Celestial, 115, 130),
        At160 = (160, ItemRank.Eternal, ItemRank.Eternal, 180, 160);

    /// <summary>Results of the hero without the tested items. Cached, because several tests need them.</summary>
    private static (float Damage, float DamageTaken)? baseline;

    private static readonly Dictionary<int, float> baselineByLevel = [];

    [Theory]
    [InlineData(1, ItemRank.Basic, ItemRank.Basic, 1, 1, 12)]
    [InlineData(10, ItemRank.Common, ItemRank.Common, 10, 10, 45)]
    [InlineData(20, ItemRank.Rare, ItemRank.Rare, 20, 20, 250)]
    [InlineData(30, ItemRank.Epic, ItemRank.Epic, 30, 30, 1_000)]
    [InlineData(40, ItemRank.Epic, ItemRank.Epic, 40, 40, 2_500)]
    [InlineData(50, ItemRank.RadiantEpic, ItemRank.RadiantEpic, 50, 50, 10_000)]
    [InlineData(60, ItemRank.Ascended, ItemRank.Ascended, 60, 55, 50_000)]
    [InlineData(80, ItemRank.Divine, ItemRank.RadiantAscended, 75, 70, 1_000_000)]
    [InlineData(100, ItemRank.Divine1, ItemRank.Divine, 85, 90, 7_000_000)]
    [InlineData(120, ItemRank.Celestial1, ItemRank.Celestial, 115, 130, 150_000_000)]
    [InlineData(140, ItemRank.Eternal, ItemRank.Celestial2, 135, 150, 1_500_000_000)]
    [InlineData(160, ItemRank.Eternal, ItemRank.Eternal, 180, 160, 15_000_000_000)]
    public void Hero_is_strong_enough_for_the_enemies_of_his_level(int level, ItemRank weapon, ItemRank others, int itemLevel, int enemyLevel, float expected)
    {
        var hero = CreateHero(level, 8, weapon, others, itemLevel);
        float damage = DamagePerSecond(hero, enemyLevel);
        float hits = hero.stats.GetActualStatCapped(Stat.MaxHp)
            / hero.ProcessArmor(GameProgressConfig.CalculateMobDamage(EnemyGenericType.NormalMob, enemyLevel), 0);
        Assert.True(damage > expected / 4 && damage < expected * 4 && hits >= 4,
            $"The hero deals {damage:N0} damage per second and dies after {hits:N0} hits.");
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(6)]
    [InlineData(7)]
    [InlineData(9)]
    [InlineData(77)]
    [InlineData(102)]
    public void Masteries_deal_similar_damage(int weapon)
    {
        float damage = DamagePerSecond(CreateHero(60, weapon, ItemRank.Ascended, ItemRank.Ascended, 60), 55);
        Assert.InRange(damage, 50_000 / 4, 50_000 * 4);
    }

    public static TheoryData<int> BossWeapons =>
        [.. Data.All<ItemDatabase.ItemDatabaseEntry>().Where(item => item is { isSpecificEnemyDrop: true, itemSlot: EquipmentSlot.Weapon })
            .Select(item => item.id)];

    /// <summary>
    /// A boss's weapon must be worth the fight, but must not make the search for other weapons pointless. It is tested at the level of the quest that
    /// gives it and at later levels, with and without pets.
    /// </summary>
    [Theory]
    [MemberData(nameof(BossWeapons))]
    public void Boss_weapon_is_better_than_a_normal_one_of_the_same_mastery(int weapon)
    {
        CreateHero(60, weapon, ItemRank.Ascended, ItemRank.Ascended, 60);
        var mastery = ST.MasteryManager.activeMasteryCache;
        int plain = Data.All<ItemDatabase.ItemDatabaseEntry>().First(item => item is { isSpecificEnemyDrop: false, itemSlot: EquipmentSlot.Weapon }
            && ST.ContentManager.GetItemPrefab(item.id)!.Get<QVWeapon>()!.data.masteryType == mastery).id;
        List<string> problems = [];
        foreach (var stage in new[] { AtBossQuest, At120, At160 })
            foreach (int[] pets in new int[][] { [], [lumie, warden] })
            {
                // Random effects make the damage differ between fights. Check an unexpected result again with more fights.
                float ratio = DamageRatio(3);
                if (ratio is < 1 or > 2.4f)
                    ratio = DamageRatio(15);
                if (ratio is < 1 or > 2.4f)
                    problems.Add($"{ratio:0.00} times the damage at level {stage.Level} with {pets.Length} pets");

                float DamageRatio(int fights) => AverageDamage(weapon, fights) / AverageDamage(plain, fights);

                float AverageDamage(int equippedWeapon, int fights) => Enumerable.Range(1, fights).Average(seed => DamagePerSecond(
                    CreateHero(stage.Level, equippedWeapon, stage.Weapon, stage.Others, stage.ItemLevel, seed, pets), stage.Enemy, seconds: 30));
            }
        Check.None(problems);
    }

    public static TheoryData<int> Accessories => ItemsOf(ItemGreaterType.Jewelry, ItemGreaterType.Trinket, ItemGreaterType.Follower, ItemGreaterType.Relic);

    public static TheoryData<int> TrinketsPetsAndRelics => ItemsOf(ItemGreaterType.Trinket, ItemGreaterType.Follower, ItemGreaterType.Relic);

    private static TheoryData<int> ItemsOf(params ItemGreaterType[] types) =>
        [.. Data.All<ItemDatabase.ItemDatabaseEntry>().Where(item => types.Contains(item.itemType)).Select(item => item.id)];

    /// <summary>Rings, trinkets, pets and relics must not decide a fight on their own, neither by damage nor by protection.</summary>
    [Theory]
    [MemberData(nameof(Accessories))]
    public void No_single_accessory_makes_the_hero_too_strong(int itemId)
    {
        var (baselineDamage, baselineTaken) = baseline ??= Measure(null);
        var (damage, taken) = Measure(itemId);
        Assert.True(damage < 2 * baselineDamage && 2.5f * taken > baselineTaken,
            $"{ContentDatabase.GetItemName(itemId)}: {damage / baselineDamage:0.00} times the damage, {taken / baselineTaken:0.00} times the damage taken.");

        static (float Damage, float DamageTaken) Measure(int? itemId)
        {
            var hero = CreateHero(60, 8, ItemRank.Ascended, ItemRank.Ascended, 60, extraItems: itemId is { } id ? [id] : []);
            float damage = DamagePerSecond(hero, 55, seconds: 20);
            // Some items only work at low health.
            hero.stats.SetStat(Stat.CurrentHp, hero.stats.GetActualStatCapped(Stat.MaxHp) / 4);
            TestInput.Wait(0.6f);
            return (damage, hero.ProcessArmor(1000, 0));
        }
    }

    /// <summary>Trinkets, pets and relics grow with their rank, so they are also tested at high levels.</summary>
    [Theory]
    [MemberData(nameof(TrinketsPetsAndRelics))]
    public void No_single_accessory_is_too_strong_at_high_levels(int itemId)
    {
        List<string> problems = [];
        foreach (var stage in new[] { At120, At160 })
        {
            if (!baselineByLevel.TryGetValue(stage.Level, out float plain))
                baselineByLevel[stage.Level] = plain = AverageDamage(3);
            float ratio = AverageDamage(3, itemId) / plain;
            // Random effects make the damage differ between fights. Check an unexpected result again with more fights.
            if (ratio > 2.4f)
                ratio = AverageDamage(15, itemId) / AverageDamage(15);
            if (ratio > 2.4f)
                problems.Add($"{ContentDatabase.GetItemName(itemId)}: {ratio:0.00} times the damage at level {stage.Level}");

            float AverageDamage(int fights, params int[] extraItems) => Enumerable.Range(1, fights).Average(seed =>
                DamagePerSecond(CreateHero(stage.Level, 8, stage.Weapon, stage.Others, stage.ItemLevel, seed, extraItems), stage.Enemy, seconds: 30));
        }
        Check.None(problems);
    }

    /// <summary>
    /// Simulates a player who only follows the quests. From the first rift on, the hero also defeats a few strong enemies on the way to each quest, and
    /// completes a rift if the next quest requires a higher level. If that isn't enough, he has to hunt strong enemies, which must not take long. He must not
    /// get far ahead of the story either, because its enemies have the levels of their quests.
    /// </summary>
    [Fact]
    public void Story_gives_enough_experience_for_its_required_levels()
    {
        // Hunting ten strong enemies takes a few minutes.
        const int firstQuest = 3, maxHunted = 10, maxLevelsAhead = 6, strongEnemiesPerQuest = 2, firstRiftQuest = 18;
        HeroGround.Enter();
        var levels = ST.GameplayManager.playerLevelController;
        float xpMultiplier = JObject.Parse(ContentFiles.ReadText("server/remote-config.json")!).Value<float>("char_xp_multiplier"), xp = 0;
        List<string> problems = [];
        foreach (var quest in Data.All<QuestData>().Select(static quest => quest.data).Where(static quest => quest.id is >= firstQuest and < 110)
            .OrderBy(static quest => (quest.requiredPlayerLevel, quest.id)))
        {
            if (levels.playerLevel < quest.requiredPlayerLevel && quest.id > firstRiftQuest)
                AddXp(GameProgressConfig.GetEternalRiftXpReward(levels.playerLevel / 2, levels.playerLevel, heroic: false)
                    + XpFor(RewardingContentType.Boss, 1, levels.playerLevel));
            int hunted = 0;
            for (; levels.playerLevel < quest.requiredPlayerLevel; hunted++)
                AddXp(XpFor(RewardingContentType.EliteMob, quest.worldId, quest.requiredPlayerLevel));
            if (hunted > maxHunted)
                problems.Add($"the hero has to hunt {hunted} strong enemies before quest {quest.id}");
            if (levels.playerLevel > quest.requiredPlayerLevel + maxLevelsAhead)
                problems.Add($"quest {quest.id} requires level {quest.requiredPlayerLevel}, but the hero has level {levels.playerLevel}");
            int killed = quest.objectives.Where(static objective => objective.type == QuestObjectiveType.Kill).Sum(static objective => objective.targetAmount);
            AddXp(killed * XpFor(RewardingContentType.NormalMob, quest.worldId, quest.requiredPlayerLevel)
                + (quest.id < firstRiftQuest ? 0 : strongEnemiesPerQuest * XpFor(RewardingContentType.EliteMob, quest.worldId, quest.requiredPlayerLevel))
                + XpFor(RewardingContentType.Quest, quest.worldId, levels.playerLevel));
        }
        Check.None(problems);

        float XpFor(RewardingContentType type, int world, int level) => GameProgressConfig.CalculateXPReward(levels.playerLevel, level, type, 0, world);

        void AddXp(float amount)
        {
            for (xp += amount * xpMultiplier; xp >= levels.RequiredXpForNextLevel();)
            {
                xp -= levels.RequiredXpForNextLevel();
                levels.SetPlayerLevel(levels.playerLevel + 1);
            }
        }
    }

    [Fact]
    public void Quests_up_to_the_unlock_of_jewels_pay_for_the_first_carving()
    {
        int last = Data.Get<MainMenuConfig>("MainMenu")!.GetConfig(MenuButtonType.Jewels).requirements[0].requirementValue;
        long stones = Data.All<QuestData>().Where(quest => quest.data.id <= last)
            .Sum(static quest => (long)(quest.extraRewards?.currencyRewards.GetValueOrDefault(CurrencyType.RawGemstone) ?? 0));
        Assert.True(stones >= JewelFeatureSettings.costPerCarving);
    }

    private static PlayerController CreateHero(
        int level, int weapon, ItemRank weaponRank, ItemRank others, int itemLevel, int seed = 5, params int[] extraItems)
    {
        var hero = HeroGround.Enter(new(0, 0.2f, 0));
        Rng.Seed(seed);
        ST.GameplayManager.playerLevelController.SetPlayerLevel(level);
        foreach (int piece in questEquipment)
            Give(piece, others);
        Give(weapon, weaponRank);
        foreach (int id in extraItems)
            if (ST.ContentManager.GetItemData(id)!.itemType == ItemGreaterType.Relic)
                hero.inventory.AddItemToInventory(id, ItemRank.Celestial, 4, ItemRefinementQuality.Normal, alsoEquip: true, rankRollOverride: 1.25f);
            else
                Give(id, others);
        var mastery = ST.MasteryManager.activeMasteryCache;
        ST.MasteryManager.GetMastery(mastery).level = level;
        ST.MasteryManager.ApplyMasteryBonuses();
        while (TalentChoice.Next(mastery) is { } talent)
            ST.MasteryManager.AddMasteryTalentPoints(mastery, talent, 1);
        ST.MasteryManager.ApplyPlayerTalents(validateFirst: false);
        TestInput.Wait(1);
        return hero;

        void Give(int id, ItemRank rank) =>
            hero.inventory.AddItemToInventory(id, rank, itemLevel, ItemRefinementQuality.Normal, alsoEquip: true, rankRollOverride: 1.25f);
    }

    /// <summary>Lets the hero attack a training dummy that can't die, and returns his damage per second.</summary>
    private static float DamagePerSecond(PlayerController hero, int enemyLevel, float seconds = FightSeconds)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.PracticeDummy]);
        TestInput.WaitUntil(() => loading.IsCompleted);
        // At this distance, the orbs that circle the hero hit it as well.
        var dummy = ST.EnemyManager.InstantiateEnemy(
            EnemyType.PracticeDummy, hero.Transform.Position + new Vector3(0, 0, 3.2f), default, ST.WorldManager.world, enemyLevel);
        dummy.actualDamageTakenPrevented = true;
        double dealt = 0;
        dummy.OnGetHitProvidesDamage += amount => dealt += amount;
        TestInput.Wait(seconds);
        return (float)(dealt / seconds);
    }
}
