namespace Game.Tests;

public class ItemPresentationTests
{
    public ItemPresentationTests() => TestGame.Start();

    [Theory]
    [InlineData("Item_24", "Ring of Might", true, null)]
    [InlineData("Fire//DOT#Item_24", "Ring of Might (Fire DoT)", true, null)]
    [InlineData("Unworthy Bonus$$IconFrom++Item_86", "Unworthy Bonus", true, null)]
    [InlineData("Fire Aura$$IconFrom++", "Fire Aura", false, "Damage")]
    [InlineData("Jet Stream$$IconFrom++Mount_RedCrab", "Jet Stream", true, null)]
    [InlineData("Punch", "Punch", false, "Damage")]
    [InlineData("Item_x", "Item_x", false, null)]
    [InlineData("Mount_999", "Mount_999", false, null)]
    public void Damage_source_keys_are_shown_as_name_and_icon(string key, string name, bool hasIcon, string? fallback)
    {
        var result = ContentDatabase.GetDataFromKey(key);
        Assert.Equal((name, hasIcon, fallback), (result.name, result.icon is not null, result.fallback));
    }

    [Fact]
    public void Every_consumable_has_a_name_and_an_icon()
    {
        Log.Clear();
        foreach (var type in Enum.GetValues<ConsumableItemType>())
        {
            var consumable = new QVInventory.QVConsumableItemData(type, 1)
            {
                itemCacheContent = new() { itemIds = [36, 8, 37], cacheRank = ItemRank.Epic, cacheRankPower = 1.25f },
            };
            var look = ST.ContentManager.GetConsumableItemPresentation(consumable);
            Assert.True(look.iconSprite is not null || Theme.Current.Icons.ContainsKey(look.iconKey!), type.ToString());
            Assert.DoesNotContain("_", look.name + look.description);
        }
        Check.NoErrors();
    }

    [Fact]
    public void Random_items_match_hero_level_world_number_and_enemy()
    {
        var content = ST.ContentManager;
        Assert.All(Enumerable.Range(0, 30).Select(_ => content.GetItemData(content.RandomItemID())!), entry =>
            Assert.True(entry is { isSpecificEnemyDrop: false, requiredLevelForDrop: <= 1, requiredWorldLevelForDrop: <= 1 }));
        Assert.Equal(new(-1, 0), content.RandomItemIDForEnemyDrop(EnemyType.Bud));
        var drop = content.RandomItemIDForEnemyDrop(EnemyType.BossSwampHound);
        Assert.Contains(drop.itemId, content.GetItemIdsWithSpecificEnemyDrop(EnemyType.BossSwampHound));
        Assert.Equal(0.25f, drop.dropChance);
    }
}
