namespace Game.Tests;

public class EquipmentTests
{
    private readonly PlayerController hero = Armed.Hero();

    private float this[Stat stat] => hero.stats.GetUnCappedStat(stat);

    [Fact]
    public void An_item_gives_its_stats_while_it_is_worn_and_follows_its_upgrades()
    {
        // What all masteries give is on him already.
        ST.MasteryManager.GetTotalMasteryBonus();
        ST.MasteryManager.ApplyPlayerTalents(false);
        float damage = this[Stat.AllDamage], critical = this[Stat.CriticalDamage];
        var ring = hero.Give("RingOfMight", ItemRank.Epic, roll: 1.4f);
        Playing.Run(0.1);
        var behaviour = ring.itemInstance![0];
        // The ring's own bonus, and of the rank bonuses those up to Epic.
        float own = behaviour.GetBonusStats(ItemRank.Epic, ItemRefinementQuality.Normal, 1)[0].amount;
        Assert.Equal(damage + own + 2 * 1.4f, this[Stat.AllDamage], 0.01f);

        float before = this[Stat.AllDamage];
        ring.itemGrade = ItemRank.Divine2;
        ring.upgradeLevel = 30;
        Assert.Equal(before, this[Stat.AllDamage]);
        ring.ItemDataUpdated();
        Assert.True(this[Stat.AllDamage] > before + 1);
        behaviour.OnEquip();
        float grown = this[Stat.AllDamage];
        ring.ItemDataUpdated();
        Assert.Equal(grown, this[Stat.AllDamage], 0.01f);

        hero.inventory.UnequipItem(EquipmentSlot.Jewelry1, true);
        Assert.Equal((damage, critical), (this[Stat.AllDamage], this[Stat.CriticalDamage]));
        Assert.False(ring.isEquipped);
    }

    [Theory]
    [InlineData(1.4f, 1)]
    [InlineData(1.6f, 2)]
    public void Only_whole_targets_are_added(float roll, float expected)
    {
        hero.Give("WoodenStaff", ItemRank.Divine, roll);
        Playing.Run(0.1);
        Assert.Equal(expected, this[Stat.ExtraAttackTargets]);
    }

    [Fact]
    public void A_worn_weapon_strikes_one_more_as_soon_as_it_is_forged()
    {
        var pistols = hero.Give("BronzeDualPistol", ItemRank.RadiantAscended);
        Playing.Run(0.5);
        int before = hero.targeter.maxTargetCount;
        pistols.itemGrade = ItemRank.Divine;
        pistols.ItemDataUpdated();
        Playing.Run(0.5);
        Assert.Equal(before + 1, hero.targeter.maxTargetCount);
    }

    [Fact]
    public void A_copy_for_looking_at_touches_nobody()
    {
        float damage = this[Stat.AllDamage];
        var ring = hero.Give("RingOfMight", ItemRank.Eternal, equip: false);
        var (shown, copy) = ST.ContentManager.CreateDummyItem(ring.itemId, ring);
        shown!.Object.Active = true;
        Playing.Run(0.1);
        Assert.NotSame(ring, copy);
        Assert.Equal(ItemRank.Eternal, shown.itemRank);
        shown.Object.DestroyNow();
        Assert.Equal(damage, this[Stat.AllDamage]);
    }

    [Fact]
    public void Each_item_finds_its_slot()
    {
        // What is worn after putting on one thing after another, from left to right.
        Assert.Equal("RingOfMight RingOfPrecision", Worn(EquipmentSlot.Jewelry1, EquipmentSlot.Jewelry2, "RingOfMight", "RingOfHaste", "RingOfPrecision"));
        Assert.Equal("ArcherNecklace", Worn(EquipmentSlot.Necklace, null, "WarriorNecklace", "ArcherNecklace"));
        Assert.Equal("Biscuits Pill", Worn(EquipmentSlot.Trinket, EquipmentSlot.Trinket2, "Biscuits", "Biscuits", "Magnet", "Pill"));
        Assert.Equal("IronGreatsword", Worn(EquipmentSlot.Weapon, null, "WoodenBow", "IronGreatsword"));
        // The second biscuits were refused, the others replaced.
        Assert.Equal(5, hero.inventory.GetItemCountInBag());

        string Worn(EquipmentSlot first, EquipmentSlot? second, params string[] keys)
        {
            foreach (string key in keys)
                hero.Give(key);
            EquipmentSlot[] slots = second is { } other ? [first, other] : [first];
            return string.Join(' ', slots.Select(slot => ST.ContentManager.GetItemData(hero.inventory.activeEquipment[slot]!.itemId)!.Key));
        }
    }

    [Fact]
    public void Trials_and_too_many_perfect_jewels_are_refused()
    {
        var trial = hero.Give("RingOfMight", equip: false);
        trial.isTestItem = true;
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        hero.inventory.EquipItem(trial);
        Assert.False(trial.isEquipped);
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        hero.inventory.EquipItem(trial);
        Assert.True(trial.isEquipped && hero.inventory.IsUsingTestItem());

        string[] keys = ["AdventurerHead", "AdventurerChest", "AdventurerBoots"];
        var jewelled = keys.Select(key => hero.Give(key, ItemRank.Eternal, equip: false)).ToArray();
        foreach (var item in jewelled)
        {
            item.jewels = [new() { rank = ItemRank.Eternal }];
            hero.inventory.EquipItem(item);
        }
        Assert.Equal([true, true, false], jewelled.Select(item => item.isEquipped.Value));

        // One that takes the place of another is not one more.
        var helmet = hero.Give("AdventurerHead", ItemRank.Eternal, equip: false);
        helmet.jewels = [new() { rank = ItemRank.Eternal }];
        hero.inventory.EquipItem(helmet);
        Assert.Same(helmet, hero.inventory.activeEquipment[EquipmentSlot.Head]);
    }

    [Fact]
    public void Items_of_the_save_are_put_on_and_what_the_rules_refuse_returns_to_the_bag()
    {
        var progress = ST.SaveManager.playerProgressData;
        Playing.Run(0.1);
        progress.sessionCount = 1;
        string[] keys = ["Biscuits", "Biscuits", "AdventurerHead"];
        foreach (string key in keys)
            hero.Give(key, equip: false).isEquipped = true;
        var jewel = new JewelProgress { rank = ItemRank.Eternal, family = JewelFamily.Ruby };
        progress.jewelsData.jewelProgress[ItemRank.Eternal] = new() { [JewelFamily.Ruby] = jewel };
        var head = progress.inventoryData[^1];
        head.itemGrade = ItemRank.Eternal;
        progress.jewelsData.equippedJewels[head.uniqueId!] = [new() { rank = ItemRank.Eternal, family = JewelFamily.Ruby }];

        var next = SceneObject.Create("Next hero").Add<PlayerController>();
        ST.GameplayManager.player = next;
        next.inventory = next.Object.Add<QVInventory>();
        Playing.Run(0.1);
        Assert.Equal([true, false, true], progress.inventoryData[^3..].Select(item => item.isEquipped.Value));
        Assert.Same(jewel, Assert.Single(head.jewels!));
    }

    [Fact]
    public void A_timed_item_goes_when_its_time_is_over()
    {
        float critical = this[Stat.CriticalDamage];
        var ring = hero.Give("RingOfMight");
        ring.expirationDate = ZavikTimeManager.ServerTime.AddSeconds(-1);
        Playing.Run(1.5);
        Assert.True(ring.isEquipped);
        Playing.Run(1);
        Assert.Empty(hero.inventory.inventory);
        Assert.Null(hero.inventory.activeEquipment[EquipmentSlot.Jewelry1]);
        Assert.Equal(critical, this[Stat.CriticalDamage]);
    }

    /// <summary>Whatever a text asks of the behaviour must be there.</summary>
    [Fact]
    public void All_descriptions_can_be_filled()
    {
        Log.Clear();
        foreach (var entry in Data.All<ItemDatabase.ItemDatabaseEntry>())
        {
            var item = ST.ContentManager.CreateDummyItem(entry.id, new()).Item1!;
            item.GetFormattedDescriptionSpecific(ContentDatabase.GetItemDesc(entry.id), true);
            foreach (var bonus in item is QVRelic ? item.ItemRankBonuses.Values.Concat(item.RelicBonuses.Values) : item.ItemRankBonuses.Values)
                if (bonus.specialBonusDescriptionKey is { Length: > 0 } key)
                    item.GetFormattedDescriptionSpecific(ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, key), true);
        }
        Assert.DoesNotContain(Log.Entries, entry => entry.Level != LogLevel.Info);
    }
}
