using System.Numerics;

namespace Game.Tests;

public class LootTests
{
    private readonly PlayerController hero = Armed.Hero();

    public LootTests() => SaveManager.options = new();

    private static (ItemDropController Drop, ItemTagController Tag) Put(Vector3 at) => (
        Templates.Get("ItemDrop")!.Instantiate(at).Get<ItemDropController>()!, Templates.Get("ItemTag")!.Instantiate(at).Get<ItemTagController>()!);

    private static (ItemDropController Drop, ItemTagController Tag) PutItem(Vector3 at, ItemRank rank = ItemRank.Common, float roll = 1.1f, int id = 24)
    {
        var (drop, tag) = Put(at);
        tag.SetData("Thing", rank, ItemGreaterType.Jewelry, 3, drop);
        drop.SetData(id, rank, 3, ItemRefinementQuality.Superior, roll);
        return (drop, tag);
    }

    private static void SalvageWeakRares() => SaveManager.options = new()
    {
        autoSalvage = true,
        selectedSalvageRanks = new() { [ItemRank.Rare] = true },
        rankPowerThresholdOn = true,
        salvageRankPowerThreshold = 1.2f,
    };

    [Fact]
    public void A_drop_comes_to_the_hero_who_is_near_enough_and_becomes_his()
    {
        var looted = new List<ItemDropController>();
        ST.GameplayManager.OnItemLoot += looted.Add;
        var (near, tag) = PutItem(new(4.9f, -3, 0));
        var (far, farTag) = PutItem(new(7, -3, 0));
        Playing.Run(0.6);
        Assert.False(tag.looted);
        Playing.Run(1.8);
        var item = Assert.Single(hero.inventory.inventory);
        Assert.Equal(
            (24, 3, 1.1f, ItemRefinementQuality.Superior), (item.itemId.Value, item.upgradeLevel.Value, item.rankRoll, item.itemRefinementQuality.Value));
        Assert.False(item.seenInInventoryFlag);
        Assert.Equal([near], looted);
        Assert.Equal((false, false, true, true), (near.Alive(), tag.Alive(), far.Alive(), farTag.Alive()));

        // Twice the squared distance.
        hero.stats.AddStat(Stat.PickUpRange, 100);
        Playing.Run(1.5);
        Assert.Equal(2, hero.inventory.inventory.Count);
    }

    [Fact]
    public void What_is_on_its_way_arrives_though_the_world_goes()
    {
        var (drop, tag) = PutItem(new(1, -3, 0));
        GameLoop.StepUntil(() => tag.looted);
        drop.Object.Destroy();
        tag.Object.Destroy();
        Playing.Run(0.1);
        Assert.Single(hero.inventory.inventory);
    }

    [Theory]
    [InlineData(ItemRank.Rare, 1.1f, false)]
    [InlineData(ItemRank.Rare, 1.3f, true)]
    [InlineData(ItemRank.Epic, 1.1f, true)]
    public void Of_the_rare_finds_only_what_is_better_than_the_last_one_is_secured(ItemRank rank, float roll, bool isSecured)
    {
        const int RingOfTheStorm = 107;
        PutItem(new(1, -3, 0), ItemRank.Rare, 1.2f, RingOfTheStorm);
        Playing.Run(2.5);
        Assert.True(hero.inventory.inventory[0].isSecured.Value);
        PutItem(new(1, -3, 0), rank, roll, RingOfTheStorm);
        Playing.Run(2.5);
        Assert.Equal(isSecured, hero.inventory.inventory[1].isSecured.Value);
    }

    [Fact]
    public void A_full_bag_leaves_items_on_the_ground_but_not_money()
    {
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        long gold = ST.CurrencyManager.GetAmount(CurrencyType.Gold);
        var (drop, _) = PutItem(new(1, -3, 0));
        var (coins, tag) = Put(new(1, -3, 1));
        tag.SetData(CurrencyType.Gold, 50, coins);
        coins.SetData(CurrencyType.Gold, 50);
        Playing.Run(2.5);
        Assert.Equal((true, false), (drop.Alive(), coins.Alive()));
        Assert.Equal(gold + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gold));
        hero.inventory.RemoveItem(hero.inventory.inventory[0]);
        Playing.Run(1.5);
        Assert.False(drop.Alive());
    }

    [Theory]
    [InlineData(1.1f, true)]
    [InlineData(1.3f, false)]
    public void What_is_salvaged_at_once_needs_no_room(float roll, bool isTaken)
    {
        SalvageWeakRares();
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        var (drop, _) = PutItem(new(1, -3, 0), ItemRank.Rare, roll);
        Playing.Run(2.5);
        Assert.Equal((!isTaken, 85), (drop.Alive(), hero.inventory.inventory.Count));
    }

    [Theory]
    [InlineData(1.1f, true)]
    [InlineData(1.3f, false)]
    public void A_pet_fetches_it_too(float roll, bool isTaken)
    {
        SalvageWeakRares();
        var pets = hero.Object.GetOrAdd<QVFollowerController>();
        Playing.Run(0.1);
        hero.Give("Pingu");
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        Playing.Run(0.5);
        var (drop, tag) = PutItem(new(12, 0, 0), ItemRank.Rare, roll);
        pets.itemsOnGround.Add(tag);
        Playing.Run(12);
        Assert.Equal(!isTaken, drop.Alive());
    }

    /// <summary>He would run to the foot of the rock, again and again.</summary>
    [Fact]
    public void A_pet_fights_beside_loot_to_which_no_way_leads()
    {
        Lay(new(0, -0.5f, 0), new(40, 1, 40));
        Lay(new(12, 3, 0), new(6, 6, 6));
        var paths = SceneObject.Create("Paths").Add<PathService>();
        paths.Grid!.Center = new(0, -1, 0);
        paths.Scan();
        var pets = hero.Object.GetOrAdd<QVFollowerController>();
        Playing.Run(0.1);
        hero.Give("Pingu");
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        var (_, tag) = PutItem(new(12, 6.5f, 0));
        pets.itemsOnGround.Add(tag);
        Playing.Run(1.5);
        bool strikes = false;
        pets.followers.Single().followerComponent.OnAttackStart += _ => strikes = true;
        var enemy = Playing.AddEnemy(new(-9.5f, 0, 0));
        Playing.RunUntil(() =>
        {
            (hero.inCombat, hero.targeter.targetDistance) = (true, 100);
            hero.targeter.activeTargets.Add(enemy);
            return strikes;
        }, maxSeconds: 12);

        static void Lay(Vector3 middle, Vector3 size)
        {
            var ground = SceneObject.Create("Ground");
            ground.Layer = Layer.Ground;
            ground.Transform.Position = middle;
            ground.Add<BoxCollider>().Size = size;
        }
    }

    [Theory]
    [InlineData(ItemRank.Common, 1, 62, true)]
    [InlineData(ItemRank.Common, 10, 59, true)]
    [InlineData(ItemRank.Common, 10, 62, false)]
    [InlineData(ItemRank.Rare, 10, 62, true)]
    [InlineData(ItemRank.Rare, 10, 1001, false)]
    public void What_is_left_behind_comes_by_itself_after_a_while(ItemRank rank, int heroLevel, double seconds, bool stays)
    {
        // Beginners have all the time of the world.
        ST.GameplayManager.playerLevelController.playerLevel = heroLevel;
        var (drop, tag) = PutItem(new(50, 0, 0), rank);
        for (double t = 0; t < seconds; t += 0.5)
            GameLoop.Step(0.5);
        Assert.Equal((stays, stays, stays ? 0 : 1), (drop.Alive(), tag.Alive(), hero.inventory.inventory.Count));
    }

    [Theory]
    [InlineData(ItemRank.Common, null, false, false)]
    [InlineData(ItemRank.Common, "the_tower", false, true)]
    [InlineData(ItemRank.Rare, null, false, true)]
    [InlineData(ItemRank.Rare, null, true, false)]
    public void Whoever_leaves_takes_along_what_is_his_but_fills_a_full_bag_only_with_what_matters(ItemRank rank, string? why, bool mustBeReached, bool isKept)
    {
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        int salvaged = 0;
        ST.GameplayManager.OnItemSalvaged += () => salvaged++;
        var (drop, _) = PutItem(new(50, 0, 0), rank);
        (drop.why, drop.mustBeReached) = (why, mustBeReached);
        ST.GameplayManager.CollectAll();
        Playing.Run(0.1);
        Assert.Equal((mustBeReached, isKept ? 86 : 85, isKept || mustBeReached ? 0 : 1), (drop.Alive(), hero.inventory.inventory.Count, salvaged));
    }

    [Theory]
    [InlineData(1.1f, false, 24, true)]
    [InlineData(1.3f, false, 24, false)]
    [InlineData(1.3f, true, 24, true)]
    [InlineData(1.1f, false, 105, false)]
    [InlineData(1.1f, false, 64, false)]
    public void Automatic_salvage_follows_the_players_rules(float roll, bool alsoByQuality, int id, bool isSalvaged)
    {
        SaveManager.options = new()
        {
            autoSalvage = true,
            selectedSalvageRanks = new() { [ItemRank.Rare] = true },
            rankPowerThresholdOn = true,
            salvageRankPowerThreshold = 1.2f,
            refinementThresholdOn = alsoByQuality,
            refinementRankThreshold = (int)ItemRefinementQuality.Exceptional,
        };
        bool isTold = false;
        ST.GameplayManager.OnItemSalvaged += () => isTold = true;
        var (drop, _) = PutItem(new(1, 0, 0), ItemRank.Rare, roll, id);
        drop.OnLooted();
        Assert.Equal((isSalvaged, isSalvaged ? 0 : 1), (isTold, hero.inventory.inventory.Count));
    }

    [Fact]
    public void Health_waits_for_the_wounded()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.Tag = "Player";
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.Object.Add<Body>().IsKinematic = true;
        var globe = Templates.Get("HealthGlobe")!.Instantiate(hero.Transform.Position);
        Playing.Run(1.5);
        Assert.True(globe.Alive());
        hero.stats.SetStat(Stat.CurrentHp, 500);
        // It is wasted on the fallen.
        hero.isDead = true;
        Playing.Run(0.2);
        Assert.True(globe.Alive());
        hero.isDead = false;
        Playing.Run(0.2);
        Assert.False(globe.Alive());
        Assert.True(hero.stats.GetActualStatCapped(Stat.CurrentHp) >= 690);
    }

    [Fact]
    public void Who_is_wounded_beside_health_is_told_once_what_it_is()
    {
        Templates.Get("HealthGlobe")!.Instantiate(hero.Transform.Position + new Vector3(4, 0, 0));
        Playing.Run(1.5);
        Assert.False(hero.notificationActive);
        hero.stats.SetStat(Stat.CurrentHp, 500);
        Playing.Run(0.2);
        Assert.True(hero.notificationActive);
        Playing.Run(5);
        Assert.False(hero.notificationActive);
    }

    [Fact]
    public void Health_of_the_land_grows_back()
    {
        Templates.Get("LyingHealth")!.Instantiate(new Vector3(30, 0, 0));
        Playing.Run(0.1);
        Scene.FindAll<HealthGlobeController>().Single().Object.Destroy();
        Playing.Run(50);
        Assert.Empty(Scene.FindAll<HealthGlobeController>());
        Playing.Run(12);
        Assert.Single(Scene.FindAll<HealthGlobeController>());
    }
}
