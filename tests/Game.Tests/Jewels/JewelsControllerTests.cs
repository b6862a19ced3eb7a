namespace Game.Tests;

/// <summary>What the hero's jewels give him, and take back.</summary>
public class JewelsControllerTests
{
    private static readonly JewelIdentification jade = new() { rank = ItemRank.Eternal, family = JewelFamily.Jade };

    private readonly PlayerController hero = Armed.Hero();
    private readonly JewelsData jewels = ST.SaveManager.playerProgressData.jewelsData;

    private float Of(Stat stat) => hero.stats.GetUnCappedStat(stat);

    [Fact]
    public void A_jewel_works_in_what_is_worn_and_a_little_everywhere()
    {
        TestInput.WaitUntil(() => hero.inventory.loaded);
        Playing.Run(0.2);
        var chest = hero.Give("AdventurerChest", ItemRank.Eternal, equip: false);
        // The first change of items also adds what his level and masteries give.
        hero.inventory.EquipItem(chest);
        Playing.Run(0.2);
        hero.inventory.UnequipItem(EquipmentSlot.Chest, true);
        Playing.Run(0.2);
        float before = Of(Stat.MaxHp);
        jewels.UnlockJewel(jade.rank, jade.family);
        jewels.GetJewelProgress(jade.rank, jade.family)!.level = 19;
        jewels.UpgradeJewelLevel(jade.rank, jade.family);
        Playing.Run(0.1);
        // A fifth of the 625 for owning it; what it does in a chest does not wait for its level.
        Assert.Equal(125, Of(Stat.MaxHp) - before, 0.1);
        jewels.EquipJewel(chest, jade);
        Assert.Equal(125, Of(Stat.MaxHp) - before, 0.1);

        hero.inventory.EquipItem(chest);
        Playing.Run(0.2);
        var (worn, plain) = (Of(Stat.MaxHp), Of(Stat.HpRegen));
        Assert.Equal("JewelEffect_Eternal_Jade", Assert.Single(ST.GameplayManager.jewelsController.activeJewels).Value.instancedObject.Name);
        jewels.UpgradeJewelStar(jade.rank, jade.family);
        Assert.Equal(4, Of(Stat.HpRegen) - plain, 0.01);
        jewels.UpgradeJewelLevel(jade.rank, jade.family);
        Playing.Run(0.1);
        Assert.Equal((6.25, 0.2), (Math.Round(Of(Stat.MaxHp) - worn, 2), Math.Round(Of(Stat.HpRegen) - plain - 4, 2)));

        hero.inventory.UnequipItem(EquipmentSlot.Chest, true);
        Playing.Run(0.2);
        Assert.Empty(ST.GameplayManager.jewelsController.activeJewels);
        Assert.Equal(131.25, Of(Stat.MaxHp) - before, 0.1);
        ST.GameplayManager.jewelsController.RemoveAllJewels();
        Assert.Equal(before, Of(Stat.MaxHp), 0.1);
    }
}
