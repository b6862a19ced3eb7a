namespace Game.Tests;

/// <summary>Tests the stats that the hero gets from his jewels.</summary>
public class JewelsControllerTests
{
    private static readonly JewelIdentification jade = new() { rank = ItemRank.Eternal, family = JewelFamily.Jade };

    private readonly PlayerController hero = ArmedHero.Create();
    private readonly JewelsData jewels = ST.SaveManager.playerProgressData.jewelsData;

    private float ValueOf(Stat stat) => hero.stats.GetUnCappedStat(stat);

    [Fact]
    public void Jewel_gives_a_global_bonus_and_more_in_an_equipped_item()
    {
        TestInput.WaitUntil(() => hero.inventory.loaded);
        TestInput.Wait(0.2);
        var chest = hero.Give("AdventurerChest", ItemRank.Eternal, equip: false);
        // The first change of equipment also applies the bonuses of the hero's masteries.
        hero.inventory.EquipItem(chest);
        TestInput.Wait(0.2);
        hero.inventory.UnequipItem(EquipmentSlot.Chest, doUpdates: true);
        TestInput.Wait(0.2);
        float before = ValueOf(Stat.MaxHp);
        jewels.UnlockJewel(jade.rank, jade.family);
        jewels.GetJewelProgress(jade.rank, jade.family)!.level = 19;
        jewels.UpgradeJewelLevel(jade.rank, jade.family);
        TestInput.Wait(0.1);
        // The global bonus at level 20 of 100 is a fifth of 625. The bonus of the equipped jewel doesn't depend on its level.
        Assert.Equal(125, ValueOf(Stat.MaxHp) - before, 0.1);
        jewels.EquipJewel(chest, jade);
        Assert.Equal(125, ValueOf(Stat.MaxHp) - before, 0.1);

        hero.inventory.EquipItem(chest);
        TestInput.Wait(0.2);
        var (equippedMaxHp, equippedRegen) = (ValueOf(Stat.MaxHp), ValueOf(Stat.HpRegen));
        Assert.Equal("JewelEffect_Eternal_Jade", Assert.Single(ST.GameplayManager.jewelsController.activeJewels).Value.instancedObject.Name);
        jewels.UpgradeJewelStar(jade.rank, jade.family);
        Assert.Equal(4, ValueOf(Stat.HpRegen) - equippedRegen, 0.01);
        jewels.UpgradeJewelLevel(jade.rank, jade.family);
        TestInput.Wait(0.1);
        Assert.Equal((6.25, 0.2), (Math.Round(ValueOf(Stat.MaxHp) - equippedMaxHp, 2), Math.Round(ValueOf(Stat.HpRegen) - equippedRegen - 4, 2)));

        hero.inventory.UnequipItem(EquipmentSlot.Chest, doUpdates: true);
        TestInput.Wait(0.2);
        Assert.Empty(ST.GameplayManager.jewelsController.activeJewels);
        Assert.Equal(131.25, ValueOf(Stat.MaxHp) - before, 0.1);
        ST.GameplayManager.jewelsController.RemoveAllJewels();
        Assert.Equal(before, ValueOf(Stat.MaxHp), 0.1);
    }
}
