namespace Game.Tests;

public class EquipmentTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private float this[Stat stat] => hero.stats.GetUnCappedStat(stat);

    [Fact]
    public void Equipped_item_gives_its_stats_and_updates_them_after_upgrades()
    {
        // Apply the bonuses of all masteries now. Otherwise equipping the ring would add them.
        ST.MasteryManager.GetTotalMasteryBonus();
        ST.MasteryManager.ApplyPlayerTalents(validateFirst: false);
        float damage = this[Stat.AllDamage], critical = this[Stat.CriticalDamage];
        var ring = hero.Give("RingOfMight", ItemRank.Epic, roll: 1.4f);
        TestInput.Wait(0.1);
        var behaviour = ring.itemInstance![0];
        // The ring's base bonus. The rank bonuses up to Epic are added below.
        float baseBonus = behaviour.GetBonusStats(ItemRank.Epic, ItemRefinementQuality.Normal, 1)[0].amount;
        Assert.Equal(damage + baseBonus + 2 * 1.4f, this[Stat.AllDamage], 0.01f);

        float before = this[Stat.AllDamage];
        ring.itemGrade = ItemRank.Divine2;
        ring.upgradeLevel = 30;
        Assert.Equal(before, this[Stat.AllDamage]);
        ring.ItemDataUpdated();
        Assert.True(this[Stat.AllDamage] > before + 1);
        behaviour.OnEquip();
        float upgraded = this[Stat.AllDamage];
        ring.ItemDataUpdated();
        Assert.Equal(upgraded, this[Stat.AllDamage], 0.01f);

        hero.inventory.UnequipItem(EquipmentSlot.Jewelry1, doUpdates: true);
        Assert.Equal((damage, critical), (this[Stat.AllDamage], this[Stat.CriticalDamage]));
        Assert.False(ring.isEquipped);
    }

    [Theory]
    [InlineData(1.4f, 1)]
    [InlineData(1.6f, 2)]
    public void Extra_targets_are_rounded_to_whole_numbers(float roll, float expected)
    {
        hero.Give("WoodenStaff", ItemRank.Divine, roll);
        TestInput.Wait(0.1);
        Assert.Equal(expected, this[Stat.ExtraAttackTargets]);
    }

    [Fact]
    public void Forging_an_equipped_weapon_adds_its_extra_target_immediately()
    {
        var pistols = hero.Give("BronzeDualPistol", ItemRank.RadiantAscended);
        TestInput.Wait(0.5);
        int before = hero.targeter.maxTargetCount;
        pistols.itemGrade = ItemRank.Divine;
        pistols.ItemDataUpdated();
        TestInput.Wait(0.5);
        Assert.Equal(before + 1, hero.targeter.maxTargetCount);
    }

    [Fact]
    public void Display_copy_of_item_gives_no_stats()
    {
        float damage = this[Stat.AllDamage];
        var ring = hero.Give("RingOfMight", ItemRank.Eternal, equip: false);
        var (dummy, copy) = ST.ContentManager.CreateDummyItem(ring.itemId, ring);
        dummy!.Object.Active = true;
        TestInput.Wait(0.1);
        Assert.NotSame(ring, copy);
        Assert.Equal(ItemRank.Eternal, dummy.itemRank);
        dummy.Object.DestroyNow();
        Assert.Equal(damage, this[Stat.AllDamage]);
    }

    [Fact]
    public void Items_go_to_the_slots_for_their_type()
    {
        Assert.Equal("RingOfMight RingOfPrecision", EquipAll(EquipmentSlot.Jewelry1, EquipmentSlot.Jewelry2, "RingOfMight", "RingOfHaste", "RingOfPrecision"));
        Assert.Equal("ArcherNecklace", EquipAll(EquipmentSlot.Necklace, second: null, "WarriorNecklace", "ArcherNecklace"));
        Assert.Equal("Biscuits Pill", EquipAll(EquipmentSlot.Trinket, EquipmentSlot.Trinket2, "Biscuits", "Biscuits", "Magnet", "Pill"));
        Assert.Equal("IronGreatsword", EquipAll(EquipmentSlot.Weapon, second: null, "WoodenBow", "IronGreatsword"));
        // The bag contains the duplicate Biscuits, which couldn't be equipped, and the four items that were replaced.
        Assert.Equal(5, hero.inventory.GetItemCountInBag());

        // Equips the items in the given order and returns what is left in the slots.
        string EquipAll(EquipmentSlot first, EquipmentSlot? second, params string[] keys)
        {
            foreach (string key in keys)
                hero.Give(key);
            EquipmentSlot[] slots = second is { } other ? [first, other] : [first];
            return string.Join(' ', slots.Select(slot => ST.ContentManager.GetItemData(hero.inventory.activeEquipment[slot]!.itemId)!.Key));
        }
    }

    [Fact]
    public void Test_items_in_game_modes_and_a_third_perfect_jewel_cannot_be_equipped()
    {
        var testItem = hero.Give("RingOfMight", equip: false);
        testItem.isTestItem = true;
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        hero.inventory.EquipItem(testItem);
        Assert.False(testItem.isEquipped);
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        hero.inventory.EquipItem(testItem);
        Assert.True(testItem.isEquipped && hero.inventory.IsUsingTestItem());

        string[] keys = ["AdventurerHead", "AdventurerChest", "AdventurerBoots"];
        var itemsWithJewels = keys.Select(key => hero.Give(key, ItemRank.Eternal, equip: false)).ToArray();
        foreach (var item in itemsWithJewels)
        {
            item.jewels = [new() { rank = ItemRank.Eternal }];
            hero.inventory.EquipItem(item);
        }
        Assert.Equal([true, true, false], itemsWithJewels.Select(item => item.isEquipped.Value));

        // Replacing an item that has a perfect jewel is allowed.
        var helmet = hero.Give("AdventurerHead", ItemRank.Eternal, equip: false);
        helmet.jewels = [new() { rank = ItemRank.Eternal }];
        hero.inventory.EquipItem(helmet);
        Assert.Same(helmet, hero.inventory.activeEquipment[EquipmentSlot.Head]);
    }

    [Fact]
    public void Saved_items_are_equipped_again_unless_a_rule_forbids_it()
    {
        var progress = ST.SaveManager.playerProgressData;
        TestInput.Wait(0.1);
        progress.sessionCount = 1;
        string[] keys = ["Biscuits", "Biscuits", "AdventurerHead"];
        foreach (string key in keys)
            hero.Give(key, equip: false).isEquipped = true;
        var jewel = new JewelProgress { rank = ItemRank.Eternal, family = JewelFamily.Ruby };
        progress.jewelsData.jewelProgress[ItemRank.Eternal] = new() { [JewelFamily.Ruby] = jewel };
        var head = progress.inventoryData[^1];
        head.itemGrade = ItemRank.Eternal;
        progress.jewelsData.equippedJewels[head.uniqueId!] = [new() { rank = ItemRank.Eternal, family = JewelFamily.Ruby }];

        var nextHero = SceneObject.Create("Next hero").Add<PlayerController>();
        ST.GameplayManager.player = nextHero;
        nextHero.inventory = nextHero.Object.Add<QVInventory>();
        TestInput.Wait(0.1);
        Assert.Equal([true, false, true], progress.inventoryData[^3..].Select(item => item.isEquipped.Value));
        Assert.Same(jewel, Assert.Single(head.jewels!));
    }

    [Fact]
    public void Expired_item_is_removed()
    {
        float critical = this[Stat.CriticalDamage];
        var ring = hero.Give("RingOfMight");
        ring.expirationDate = ZavikTimeManager.ServerTime.AddSeconds(-1);
        TestInput.Wait(1.5);
        Assert.True(ring.isEquipped);
        TestInput.Wait(1);
        Assert.Empty(hero.inventory.inventory);
        Assert.Null(hero.inventory.activeEquipment[EquipmentSlot.Jewelry1]);
        Assert.Equal(critical, this[Stat.CriticalDamage]);
    }

    [Fact]
    public void Every_placeholder_in_item_descriptions_has_a_value()
    {
        Log.Clear();
        foreach (var entry in Data.All<ItemDatabase.ItemDatabaseEntry>())
        {
            var item = ST.ContentManager.CreateDummyItem(entry.id, new()).Item1!;
            item.GetFormattedDescriptionSpecific(ContentDatabase.GetItemDesc(entry.id), includeGreenColor: true);
            foreach (var bonus in item is QVRelic ? item.ItemRankBonuses.Values.Concat(item.RelicBonuses.Values) : item.ItemRankBonuses.Values)
                if (bonus.specialBonusDescriptionKey is { Length: > 0 } key)
                    item.GetFormattedDescriptionSpecific(ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, key), includeGreenColor: true);
        }
        Assert.DoesNotContain(Log.Entries, entry => entry.Level != LogLevel.Info);
    }
}
