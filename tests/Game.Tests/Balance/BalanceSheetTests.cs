using System.Numerics;
using Autopilot;
using Newtonsoft.Json.Linq;

namespace Game.Tests;

/// <summary>The hero whom the game expects at each level, in the gear that he has by then, against those who live where he is sent.</summary>
public class BalanceSheetTests
{
    private const float Fight = 60;

    /// <summary>What the quests give by and by: one piece for each place.</summary>
    private static readonly int[] clothes = [36, 37, 38, 39, 40, 41, 42, 25, 27, 10, 15, 95];

    private const int lumie = 68, warden = 74;

    private static readonly (int Level, ItemRank Weapon, ItemRank Others, int ItemLevel, int Enemy)
        AtItsQuest = (43, ItemRank.Ascended, ItemRank.RadiantEpic, 31, 43),
        At120 = (120, ItemRank.Celestial1, ItemRank.Celestial, 115, 130),
        At160 = (160, ItemRank.Eternal, ItemRank.Eternal, 180, 160);

    /// <summary>The hero without any of the things that are tried on him.</summary>
    private static (float Damage, float Wounds)? unhelped;

    private static readonly Dictionary<int, float> unhelpedLater = [];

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
    public void The_hero_is_as_strong_as_his_enemies_ask(int level, ItemRank weapon, ItemRank others, int itemLevel, int enemyLevel, float expected)
    {
        var hero = Dress(level, 8, weapon, others, itemLevel);
        float damage = Strike(hero, enemyLevel);
        float hits = hero.stats.GetActualStatCapped(Stat.MaxHp)
            / hero.ProcessArmor(GameProgressConfig.CalculateMobDamage(EnemyGenericType.NormalMob, enemyLevel), 0);
        Assert.True(damage > expected / 4 && damage < expected * 4 && hits >= 4, $"{damage:N0} damage a second, dies of {hits:N0} hits.");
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
    public void No_mastery_is_left_behind(int weapon)
    {
        float damage = Strike(Dress(60, weapon, ItemRank.Ascended, ItemRank.Ascended, 60), 55);
        Assert.InRange(damage, 50_000 / 4, 50_000 * 4);
    }

    public static TheoryData<int> BossWeapons =>
        [.. Data.All<ItemDatabase.ItemDatabaseEntry>().Where(item => item is { isSpecificEnemyDrop: true, itemSlot: EquipmentSlot.Weapon }).Select(item => item.id)];

    /// <summary>Worth the way to its boss, and no end of the search for weapons: from the quest that gives it on, alone and with the pets that share its strength.</summary>
    [Theory]
    [MemberData(nameof(BossWeapons))]
    public void A_bosss_weapon_is_better_than_a_plain_one_of_its_kind(int weapon)
    {
        Dress(60, weapon, ItemRank.Ascended, ItemRank.Ascended, 60);
        var mastery = ST.MasteryManager.activeMasteryCache;
        int plain = Data.All<ItemDatabase.ItemDatabaseEntry>().First(item => item is { isSpecificEnemyDrop: false, itemSlot: EquipmentSlot.Weapon }
            && ST.ContentManager.GetItemPrefab(item.id)!.Get<QVWeapon>()!.data.masteryType == mastery).id;
        List<string> wrong = [];
        foreach (var stage in new[] { AtItsQuest, At120, At160 })
            foreach (int[] pets in new int[][] { [], [lumie, warden] })
            {
                // What a weapon raises by chance strikes more in one fight than in the next: a surprise is looked at for longer.
                float better = TimesAsGood(3);
                if (better is < 1 or > 2.4f)
                    better = TimesAsGood(15);
                if (better is < 1 or > 2.4f)
                    wrong.Add($"{better:0.00} times at level {stage.Level} with {pets.Length} pets");

                float TimesAsGood(int fights) => StrikeWith(weapon, fights) / StrikeWith(plain, fights);

                float StrikeWith(int held, int fights) => Enumerable.Range(1, fights).Average(seed =>
                    Strike(Dress(stage.Level, held, stage.Weapon, stage.Others, stage.ItemLevel, seed, pets), stage.Enemy, seconds: 30));
            }
        Check.None(wrong);
    }

    public static TheoryData<int> Helpers => ThingsOf(ItemGreaterType.Jewelry, ItemGreaterType.Trinket, ItemGreaterType.Follower, ItemGreaterType.Relic);

    public static TheoryData<int> Companions => ThingsOf(ItemGreaterType.Trinket, ItemGreaterType.Follower, ItemGreaterType.Relic);

    private static TheoryData<int> ThingsOf(params ItemGreaterType[] types) =>
        [.. Data.All<ItemDatabase.ItemDatabaseEntry>().Where(item => types.Contains(item.itemType)).Select(item => item.id)];

    /// <summary>Rings, trinkets, pets and relics help; none of them decides the fight for him, by strength or by armour.</summary>
    [Theory]
    [MemberData(nameof(Helpers))]
    public void No_single_thing_doubles_the_hero(int thing)
    {
        var (plainDamage, plainWounds) = unhelped ??= Measure(null);
        var (damage, wounds) = Measure(thing);
        Assert.True(damage < 2 * plainDamage && 2.5f * wounds > plainWounds,
            $"{ContentDatabase.GetItemName(thing)}: {damage / plainDamage:0.00} times the damage, {wounds / plainWounds:0.00} times the wounds.");

        static (float Damage, float Wounds) Measure(int? thing)
        {
            var hero = Dress(60, 8, ItemRank.Ascended, ItemRank.Ascended, 60, more: thing is { } id ? [id] : []);
            float damage = Strike(hero, 55, seconds: 20);
            // Some things wake only in need.
            hero.stats.SetStat(Stat.CurrentHp, hero.stats.GetActualStatCapped(Stat.MaxHp) / 4);
            TestInput.Wait(0.6f);
            return (damage, hero.ProcessArmor(1000, 0));
        }
    }

    /// <summary>What grows with its rank must not outgrow the hero either.</summary>
    [Theory]
    [MemberData(nameof(Companions))]
    public void No_single_thing_outgrows_the_hero(int thing)
    {
        List<string> wrong = [];
        foreach (var stage in new[] { At120, At160 })
        {
            if (!unhelpedLater.TryGetValue(stage.Level, out float plain))
                unhelpedLater[stage.Level] = plain = StrikeWith(3);
            float times = StrikeWith(3, thing) / plain;
            // What strikes by chance is looked at for longer.
            if (times > 2.4f)
                times = StrikeWith(15, thing) / StrikeWith(15);
            if (times > 2.4f)
                wrong.Add($"{ContentDatabase.GetItemName(thing)}: {times:0.00} times the damage at level {stage.Level}");

            float StrikeWith(int fights, params int[] more) => Enumerable.Range(1, fights).Average(seed =>
                Strike(Dress(stage.Level, 8, stage.Weapon, stage.Others, stage.ItemLevel, seed, more), stage.Enemy, seconds: 30));
        }
        Check.None(wrong);
    }

    /// <summary>
    /// Whoever does the quests goes through a rift when the next one asks for a higher level, and since the first rift he
    /// fights a strong pack on his way to each. What still lacks
    /// he has to hunt for, and that must not take long. Nor may he outgrow the story: its enemies have the levels of their quests.
    /// </summary>
    [Fact]
    public void The_story_gives_the_levels_that_it_asks_for()
    {
        // Ten strong enemies take a few minutes.
        const int firstPaid = 3, most = 10, ahead = 6, pack = 2, firstRift = 18;
        HeroGround.Enter();
        var levels = ST.GameplayManager.playerLevelController;
        float pace = JObject.Parse(ContentFiles.ReadText("server/remote-config.json")!).Value<float>("char_xp_multiplier"), xp = 0;
        List<string> wrong = [];
        foreach (var quest in Data.All<QuestData>().Select(static quest => quest.data).Where(static quest => quest.id is >= firstPaid and < 110)
            .OrderBy(static quest => (quest.requiredPlayerLevel, quest.id)))
        {
            if (levels.playerLevel < quest.requiredPlayerLevel && quest.id > firstRift)
                Gain(GameProgressConfig.GetEternalRiftXpReward(levels.playerLevel / 2, levels.playerLevel, false)
                    + For(RewardingContentType.Boss, 1, levels.playerLevel));
            int hunted = 0;
            for (; levels.playerLevel < quest.requiredPlayerLevel; hunted++)
                Gain(For(RewardingContentType.EliteMob, quest.worldId, quest.requiredPlayerLevel));
            if (hunted > most)
                wrong.Add($"{hunted} strong enemies before quest {quest.id}");
            if (levels.playerLevel > quest.requiredPlayerLevel + ahead)
                wrong.Add($"quest {quest.id} asks for level {quest.requiredPlayerLevel}, and the hero has {levels.playerLevel}");
            int killed = quest.objectives.Where(static objective => objective.type == QuestObjectiveType.Kill).Sum(static objective => objective.targetAmount);
            Gain(killed * For(RewardingContentType.NormalMob, quest.worldId, quest.requiredPlayerLevel)
                + (quest.id < firstRift ? 0 : pack * For(RewardingContentType.EliteMob, quest.worldId, quest.requiredPlayerLevel))
                + For(RewardingContentType.Quest, quest.worldId, levels.playerLevel));
        }
        Check.None(wrong);

        float For(RewardingContentType deed, int world, int level) => GameProgressConfig.CalculateXPReward(levels.playerLevel, level, deed, 0, world);

        void Gain(float amount)
        {
            for (xp += amount * pace; xp >= levels.RequiredXpForNextLevel();)
            {
                xp -= levels.RequiredXpForNextLevel();
                levels.SetPlayerLevel(levels.playerLevel + 1);
            }
        }
    }

    [Fact]
    public void The_quests_that_open_the_jewels_pay_for_the_first_one()
    {
        int last = Data.Get<MainMenuConfig>("MainMenu")!.GetConfig(MenuButtonType.Jewels).requirements[0].requirementValue;
        long stones = Data.All<QuestData>().Where(quest => quest.data.id <= last)
            .Sum(static quest => (long)(quest.extraRewards?.currencyRewards.GetValueOrDefault(CurrencyType.RawGemstone) ?? 0));
        Assert.True(stones >= JewelFeatureSettings.costPerCarving);
    }

    private static PlayerController Dress(int level, int weapon, ItemRank weaponRank, ItemRank others, int itemLevel, int seed = 5, params int[] more)
    {
        var hero = HeroGround.Enter(new(0, 0.2f, 0));
        Rng.Seed(seed);
        ST.GameplayManager.playerLevelController.SetPlayerLevel(level);
        foreach (int piece in clothes)
            Give(piece, others);
        Give(weapon, weaponRank);
        foreach (int id in more)
            if (ST.ContentManager.GetItemData(id)!.itemType == ItemGreaterType.Relic)
                hero.inventory.AddItemToInventory(id, ItemRank.Celestial, 4, ItemRefinementQuality.Normal, alsoEquip: true, rankRollOverride: 1.25f);
            else
                Give(id, others);
        var mastery = ST.MasteryManager.activeMasteryCache;
        ST.MasteryManager.GetMastery(mastery).level = level;
        ST.MasteryManager.ApplyMasteryBonuses();
        Upkeep.LearnTalents(mastery);
        TestInput.Wait(1);
        return hero;

        void Give(int id, ItemRank rank) =>
            hero.inventory.AddItemToInventory(id, rank, itemLevel, ItemRefinementQuality.Normal, alsoEquip: true, rankRollOverride: 1.25f);
    }

    /// <summary>Fights a single enemy who cannot die, and tells the damage of a second.</summary>
    private static float Strike(PlayerController hero, int enemyLevel, float seconds = Fight)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.PracticeDummy]);
        TestInput.WaitUntil(() => loading.IsCompleted);
        var dummy = ST.EnemyManager.InstantiateEnemy(
            EnemyType.PracticeDummy, hero.Transform.Position + new Vector3(0, 0, 2.5f), default, ST.WorldManager.world, enemyLevel);
        dummy.actualDamageTakenPrevented = true;
        double dealt = 0;
        dummy.OnGetHitProvidesDamage += amount => dealt += amount;
        TestInput.Wait(seconds);
        return (float)(dealt / seconds);
    }
}
