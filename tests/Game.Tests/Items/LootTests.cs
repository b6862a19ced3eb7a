using System.Numerics;

namespace Game.Tests;

public class LootTests
{
    private readonly PlayerController hero = ArmedHero.Create().SetHealth(1000);

    private static (ItemDropController Drop, ItemTagController Tag) AddDrop(Vector3 at) => (
        Templates.Get("ItemDrop")!.Instantiate(at).Get<ItemDropController>()!, Templates.Get("ItemTag")!.Instantiate(at).Get<ItemTagController>()!);

    private static (ItemDropController Drop, ItemTagController Tag) AddItemDrop(Vector3 at, ItemRank rank = ItemRank.Common, float roll = 1.1f, int id = 24)
    {
        var (drop, tag) = AddDrop(at);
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
    public void Hero_picks_up_items_within_range()
    {
        var looted = new List<ItemDropController>();
        ST.GameplayManager.OnItemLoot += looted.Add;
        var (near, tag) = AddItemDrop(new(4.9f, -3, 0));
        var (far, farTag) = AddItemDrop(new(7, -3, 0));
        TestInput.Wait(0.6);
        Assert.False(tag.looted);
        TestInput.Wait(1.8);
        var item = Assert.Single(hero.inventory.inventory);
        Assert.Equal(
            (24, 3, 1.1f, ItemRefinementQuality.Superior), (item.itemId.Value, item.upgradeLevel.Value, item.rankRoll, item.itemRefinementQuality.Value));
        Assert.False(item.seenInInventoryFlag);
        Assert.Equal([near], looted);
        Assert.Equal((false, false, true, true), (near.Alive(), tag.Alive(), far.Alive(), farTag.Alive()));
        // The save keeps the power of the item on the ground.
        Assert.Equal(1.1f, Assert.Single(ItemDropController.UncollectedLoot).rankRoll);

        // Doubles the squared distance within which the hero picks up loot.
        hero.stats.AddStat(Stat.PickUpRange, 100);
        TestInput.Wait(1.5);
        Assert.Equal(2, hero.inventory.inventory.Count);
    }

    [Fact]
    public void Item_flying_to_the_hero_arrives_even_if_its_drop_is_destroyed()
    {
        var (drop, tag) = AddItemDrop(new(1, -3, 0));
        GameLoop.StepUntil(() => tag.looted);
        drop.Object.Destroy();
        tag.Object.Destroy();
        TestInput.Wait(0.1);
        Assert.Single(hero.inventory.inventory);
    }

    [Theory]
    [InlineData(ItemRank.Rare, 1.1f, false)]
    [InlineData(ItemRank.Rare, 1.3f, true)]
    [InlineData(ItemRank.Epic, 1.1f, true)]
    public void Found_duplicate_is_secured_only_if_it_is_better(ItemRank rank, float roll, bool isSecured)
    {
        const int ringOfTheStorm = 107;
        AddItemDrop(new(1, -3, 0), ItemRank.Rare, 1.2f, ringOfTheStorm);
        TestInput.Wait(2.5);
        Assert.True(hero.inventory.inventory[0].isSecured.Value);
        AddItemDrop(new(1, -3, 0), rank, roll, ringOfTheStorm);
        TestInput.Wait(2.5);
        Assert.Equal(isSecured, hero.inventory.inventory[1].isSecured.Value);
    }

    [Fact]
    public void Full_bag_leaves_items_but_not_gold_on_the_ground()
    {
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        long gold = ST.CurrencyManager.GetAmount(CurrencyType.Gold);
        var (drop, _) = AddItemDrop(new(1, -3, 0));
        var (coins, tag) = AddDrop(new(1, -3, 1));
        tag.SetData(CurrencyType.Gold, 50, coins);
        coins.SetData(CurrencyType.Gold, 50);
        TestInput.Wait(2.5);
        Assert.Equal((true, false), (drop.Alive(), coins.Alive()));
        Assert.Equal(gold + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gold));
        hero.inventory.RemoveItem(hero.inventory.inventory[0]);
        TestInput.Wait(1.5);
        Assert.False(drop.Alive());
    }

    [Theory]
    [InlineData(1.1f, true)]
    [InlineData(1.3f, false)]
    public void Automatically_salvaged_item_needs_no_space_in_the_bag(float roll, bool isTaken)
    {
        SalvageWeakRares();
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        var (drop, _) = AddItemDrop(new(1, -3, 0), ItemRank.Rare, roll);
        TestInput.Wait(2.5);
        Assert.Equal((!isTaken, 85), (drop.Alive(), hero.inventory.inventory.Count));
    }

    [Theory]
    [InlineData(1.1f, true)]
    [InlineData(1.3f, false)]
    public void Pet_fetches_item_for_a_full_bag_only_if_it_will_be_salvaged(float roll, bool isTaken)
    {
        SalvageWeakRares();
        var pets = hero.Object.GetOrAdd<QVFollowerController>();
        TestInput.Wait(0.1);
        hero.Give("Pingu");
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        TestInput.Wait(0.5);
        var (drop, tag) = AddItemDrop(new(12, 0, 0), ItemRank.Rare, roll);
        pets.itemsOnGround.Add(tag);
        TestInput.Wait(12);
        Assert.Equal(!isTaken, drop.Alive());
    }

    /// <summary>The pet must not run to the foot of the rock again and again.</summary>
    [Fact]
    public void Pet_keeps_fighting_if_loot_is_unreachable()
    {
        AddGround(new(0, -0.5f, 0), new(40, 1, 40));
        AddGround(new(12, 3, 0), new(6, 6, 6));
        var paths = SceneObject.Create("Paths").Add<PathService>();
        paths.Grid!.Center = new(0, -1, 0);
        paths.Scan();
        var pets = hero.Object.GetOrAdd<QVFollowerController>();
        TestInput.Wait(0.1);
        hero.Give("Pingu");
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        var (_, tag) = AddItemDrop(new(12, 6.5f, 0));
        pets.itemsOnGround.Add(tag);
        TestInput.Wait(1.5);
        bool hasAttacked = false;
        pets.followers.Single().followerComponent.OnAttackStart += _ => hasAttacked = true;
        var enemy = TestGame.AddEnemy(new(-9.5f, 0, 0));
        TestInput.WaitUntil(() =>
        {
            hero.inCombat = true;
            hero.targeter.targetDistance = 100;
            hero.targeter.activeTargets.Add(enemy);
            return hasAttacked;
        }, atMost: 12);

        static void AddGround(Vector3 middle, Vector3 size)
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
    public void Remaining_loot_is_sent_to_the_hero_after_a_while(ItemRank rank, int heroLevel, double seconds, bool stays)
    {
        // Below level 6, loot stays on the ground for more than a day.
        ST.GameplayManager.playerLevelController.playerLevel = heroLevel;
        var (drop, tag) = AddItemDrop(new(50, 0, 0), rank);
        for (double t = 0; t < seconds; t += 0.5)
            GameLoop.Step(0.5);
        Assert.Equal((stays, stays, stays ? 0 : 1), (drop.Alive(), tag.Alive(), hero.inventory.inventory.Count));
    }

    [Theory]
    [InlineData(ItemRank.Common, null, false, false)]
    [InlineData(ItemRank.Common, "the_tower", false, true)]
    [InlineData(ItemRank.Rare, null, false, true)]
    [InlineData(ItemRank.Rare, null, true, false)]
    public void Collecting_all_loot_salvages_common_items_if_the_bag_is_full(ItemRank rank, string? why, bool mustBeReached, bool isKept)
    {
        for (int i = 0; i < 85; i++)
            hero.Give("RingOfMight", equip: false);
        int salvaged = 0;
        ST.GameplayManager.OnItemSalvaged += () => salvaged++;
        var (drop, _) = AddItemDrop(new(50, 0, 0), rank);
        drop.why = why;
        drop.mustBeReached = mustBeReached;
        ST.GameplayManager.CollectAll();
        TestInput.Wait(0.1);
        Assert.Equal((mustBeReached, isKept ? 86 : 85, isKept || mustBeReached ? 0 : 1), (drop.Alive(), hero.inventory.inventory.Count, salvaged));
    }

    [Theory]
    [InlineData(1.1f, false, 24, true)]
    [InlineData(1.3f, false, 24, false)]
    [InlineData(1.3f, true, 24, true)]
    [InlineData(1.1f, false, 105, false)]
    [InlineData(1.1f, false, 64, false)]
    public void Automatic_salvage_follows_the_players_settings(float roll, bool alsoByQuality, int id, bool isSalvaged)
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
        bool wasSalvaged = false;
        ST.GameplayManager.OnItemSalvaged += () => wasSalvaged = true;
        var (drop, _) = AddItemDrop(new(1, 0, 0), ItemRank.Rare, roll, id);
        drop.OnLooted();
        Assert.Equal((isSalvaged, isSalvaged ? 0 : 1), (wasSalvaged, hero.inventory.inventory.Count));
    }

    [Fact]
    public void Health_globe_stays_until_a_wounded_hero_touches_it()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.Tag = "Player";
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.Object.Add<Body>().IsKinematic = true;
        var globe = Templates.Get("HealthGlobe")!.Instantiate(hero.Transform.Position);
        TestInput.Wait(1.5);
        Assert.True(globe.Alive());
        hero.stats.SetStat(Stat.CurrentHp, 500);
        // A dead hero doesn't use up the globe.
        hero.isDead = true;
        TestInput.Wait(0.2);
        Assert.True(globe.Alive());
        hero.isDead = false;
        TestInput.Wait(0.2);
        Assert.False(globe.Alive());
        Assert.True(hero.stats.GetActualStatCapped(Stat.CurrentHp) >= 690);
    }

    [Fact]
    public void Health_globe_is_explained_once_to_a_wounded_hero_nearby()
    {
        Templates.Get("HealthGlobe")!.Instantiate(hero.Transform.Position + new Vector3(4, 0, 0));
        TestInput.Wait(1.5);
        Assert.False(hero.notificationActive);
        hero.stats.SetStat(Stat.CurrentHp, 500);
        TestInput.Wait(0.2);
        Assert.True(hero.notificationActive);
        TestInput.Wait(5);
        Assert.False(hero.notificationActive);
    }

    [Fact]
    public void Health_globes_in_the_world_respawn()
    {
        Templates.Get("LyingHealth")!.Instantiate(new Vector3(30, 0, 0));
        TestInput.Wait(0.1);
        Scene.FindAll<HealthGlobeController>().Single().Object.Destroy();
        TestInput.Wait(50);
        Assert.Empty(Scene.FindAll<HealthGlobeController>());
        TestInput.Wait(12);
        Assert.Single(Scene.FindAll<HealthGlobeController>());
    }
}
