namespace Game.Tests;

public class LoadoutTests
{
    private readonly PlayerController hero = Armed.Hero();

    private QVInventory Bag => hero.inventory;

    private static PlayerProgressData Save => ST.SaveManager.playerProgressData;

    [Fact]
    public void A_loadout_puts_on_what_was_worn_and_its_talents()
    {
        var bow = hero.Give("WoodenBow");
        var ring = hero.Give("RingOfMight");
        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        ST.MasteryManager.GetTalentPoints()[28] = 3;
        Bag.SaveCurrentEquipmentToLoadOut(1, "Hunt", true);
        ST.MasteryManager.GetTalentPoints()[28] = 1;
        Bag.UnequipAllItems();
        var other = hero.Give("RingOfVitality");
        Bag.SaveCurrentEquipmentToLoadOut(2, "Rest", false);

        Bag.LoadEquipmentFromLoadOut(1);
        // A second wish at the same time is not heard, nor one for a loadout that does not exist.
        Bag.LoadEquipmentFromLoadOut(2);
        Playing.Run(0.3);
        Bag.LoadEquipmentFromLoadOut(9);
        Assert.Equal(1, Save.activeLoadoutIndex);
        Assert.True(bow.isEquipped && ring.isEquipped && !other.isEquipped);
        Assert.Equal(3, ST.MasteryManager.GetMastery(WeaponMasteryType.Bow).points[28].Value);

        Bag.inventory.Remove(bow);
        Bag.LoadEquipmentFromLoadOut(-1);
        Playing.Run(0.3);
        Assert.All(Bag.activeEquipment.Values, Assert.Null);
        Bag.LoadEquipmentFromLoadOut(1);
        Playing.Run(0.3);
        Assert.Null(Bag.activeEquipment[EquipmentSlot.Weapon]);
        Assert.True(ring.isEquipped);
    }

    [Fact]
    public void The_skill_tree_follows_when_it_is_open()
    {
        var tree = Save.playerSkillTreeData;
        (tree.presets[0], tree.presets[2], tree.activePresetId) = (new(), new(), 0);
        Bag.SaveCurrentEquipmentToLoadOut(1, "Tree", false);
        Save.loadouts[1].selectedPoaPresetIndex = 2;
        Bag.LoadEquipmentFromLoadOut(1);
        Playing.Run(0.3);
        Assert.Equal(0, tree.activePresetId);
        ST.CurrencyManager.SetAmount(CurrencyType.SoulGem, 100, false);
        Bag.LoadEquipmentFromLoadOut(1);
        Playing.Run(0.3);
        Assert.Equal(2, tree.activePresetId);
    }
}
