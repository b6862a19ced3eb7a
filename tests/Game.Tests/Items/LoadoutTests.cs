namespace Game.Tests;

public class LoadoutTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private QVInventory Inventory => hero.inventory;

    private static PlayerProgressData Save => ST.SaveManager.playerProgressData;

    [Fact]
    public void Loadout_restores_equipment_and_talents()
    {
        var bow = hero.Give("WoodenBow");
        var ring = hero.Give("RingOfMight");
        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        ST.MasteryManager.GetTalentPoints()[28] = 3;
        Inventory.SaveCurrentEquipmentToLoadOut(1, "Hunt", includeMastery: true);
        ST.MasteryManager.GetTalentPoints()[28] = 1;
        Inventory.UnequipAllItems();
        var other = hero.Give("RingOfVitality");
        Inventory.SaveCurrentEquipmentToLoadOut(2, "Rest", includeMastery: false);

        Inventory.LoadEquipmentFromLoadOut(1);
        // Two calls that must be ignored: the first loadout is still being equipped, and loadout 9 doesn't exist.
        Inventory.LoadEquipmentFromLoadOut(2);
        TestInput.Wait(0.3);
        Inventory.LoadEquipmentFromLoadOut(9);
        Assert.Equal(1, Save.activeLoadoutIndex);
        Assert.True(bow.isEquipped && ring.isEquipped && !other.isEquipped);
        Assert.Equal(3, ST.MasteryManager.GetMastery(WeaponMasteryType.Bow).points[28].Value);

        Inventory.inventory.Remove(bow);
        Inventory.LoadEquipmentFromLoadOut(-1);
        TestInput.Wait(0.3);
        Assert.All(Inventory.activeEquipment.Values, Assert.Null);
        Inventory.LoadEquipmentFromLoadOut(1);
        TestInput.Wait(0.3);
        Assert.Null(Inventory.activeEquipment[EquipmentSlot.Weapon]);
        Assert.True(ring.isEquipped);
    }

    [Fact]
    public void Loadout_selects_its_skill_tree_preset_if_the_tree_is_unlocked()
    {
        var tree = Save.playerSkillTreeData;
        (tree.presets[0], tree.presets[2], tree.activePresetId) = (new(), new(), 0);
        Inventory.SaveCurrentEquipmentToLoadOut(1, "Tree", includeMastery: false);
        Save.loadouts[1].selectedPoaPresetIndex = 2;
        Inventory.LoadEquipmentFromLoadOut(1);
        TestInput.Wait(0.3);
        Assert.Equal(0, tree.activePresetId);
        ST.CurrencyManager.SetAmount(CurrencyType.SoulGem, 100, triggerEvent: false);
        Inventory.LoadEquipmentFromLoadOut(1);
        TestInput.Wait(0.3);
        Assert.Equal(2, tree.activePresetId);
    }
}
