namespace Game.Tests;

public class JewelsDataTests
{
    private static readonly JewelIdentification ruby = new() { rank = ItemRank.Eternal, family = JewelFamily.Ruby };
    private static readonly JewelIdentification jade = new() { rank = ItemRank.Eternal, family = JewelFamily.Jade };

    private readonly JewelsData jewels;
    private readonly List<string> events = [];

    public JewelsDataTests()
    {
        TestGame.Start();
        jewels = ST.SaveManager.playerProgressData.jewelsData;
        jewels.OnJewelSocketedInAnItem += (_, family, item) => events.Add($"+{family} {item.uniqueId}");
        jewels.OnJewelRemovedFromAnItem += (_, family, item) => events.Add($"-{family} {item?.uniqueId}");
        jewels.UnlockJewel(ruby.rank, ruby.family);
        jewels.UnlockJewel(jade.rank, jade.family);
    }

    [Fact]
    public void Jewel_replaces_the_first_one_of_a_full_item()
    {
        var (a, b) = (Item("a"), Item("b"));

        jewels.EquipJewel(a, ruby);
        jewels.EquipJewel(a, ruby);
        jewels.EquipJewel(b, jade);
        jewels.EquipJewel(b, ruby);

        Assert.Equal(["+Ruby a", "+Jade b", "-Ruby a", "-Jade b", "+Ruby b"], events);
        Assert.Null(a.jewels);
        Assert.Same(jewels.GetJewelProgress(ruby.rank, ruby.family), Assert.Single(b.jewels!));
        Assert.Equal("b", jewels.GetEquippedJewelUniqueId(ruby.rank, ruby.family));
        Assert.Equal(["b"], jewels.equippedJewels.Keys);

        jewels.UnequipJewel(ruby);
        Assert.Equal("-Ruby ", events[^1]);
        Assert.Null(b.jewels);
        Assert.Empty(jewels.equippedJewels);
    }

    [Fact]
    public void Item_without_sockets_takes_no_jewel()
    {
        var (a, withoutSockets) = (Item("a"), Item("p", ItemRank.Celestial3));
        jewels.EquipJewel(a, ruby);
        jewels.EquipJewel(withoutSockets, ruby);
        Assert.False(jewels.IsJewelEquipped(ruby.rank, ruby.family));
        Assert.Null(withoutSockets.jewels);
    }

    [Fact]
    public void Jewel_has_at_most_five_stars_which_limit_its_level()
    {
        var progress = jewels.GetJewelProgress(ruby.rank, ruby.family)!;
        progress.level = 19;
        for (int i = 0; i < 3; i++)
            jewels.UpgradeJewelLevel(ruby.rank, ruby.family);
        Assert.Equal(20, progress.level);
        jewels.UpgradeJewelStar(ruby.rank, ruby.family);
        jewels.UpgradeJewelLevel(ruby.rank, ruby.family);
        Assert.Equal(21, progress.level);
        for (int i = 0; i < 9; i++)
            jewels.UpgradeJewelStar(ruby.rank, ruby.family);
        jewels.UnlockJewel(ruby.rank, ruby.family);
        Assert.Equal((21, 5), (progress.level, progress.star));
    }

    private static QVInventory.QVItemData Item(string id, ItemRank rank = ItemRank.Eternal)
    {
        var item = new QVInventory.QVItemData { itemId = 6, uniqueId = id, itemGrade = rank };
        ST.SaveManager.playerProgressData.inventoryData.Add(item);
        return item;
    }
}
