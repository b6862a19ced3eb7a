namespace Game.Tests;

public class QuickSwapTests
{
    [Fact]
    public void Quick_swap_button_equips_the_other_favorite_loadout()
    {
        var hero = HeroGround.Enter();
        var progress = ST.SaveManager.playerProgressData;
        hero.inventory.UnequipAllItems();
        hero.inventory.SaveCurrentEquipmentToLoadOut(1, "Bare", includeMastery: false);
        var ring = hero.Give("RingOfMight");
        hero.inventory.SaveCurrentEquipmentToLoadOut(2, "Strong", includeMastery: false);
        hero.inventory.LoadEquipmentFromLoadOut(1);
        TestInput.Wait(0.5);
        Assert.False(ring.isEquipped);

        progress.loadouts[1].isFavorite = progress.loadouts[2].isFavorite = true;
        var menu = ST.UIManager.MainMenuView!;
        ST.UIManager.UIPlayMode();
        TestInput.Wait(3);
        TestInput.Click(menu.quickSwapButton.Object);
        TestInput.Wait(0.1);
        Assert.False(hero.CanTakeDamage);
        TestInput.Wait(0.5);
        Assert.True(ring.isEquipped && hero.CanTakeDamage);
        Assert.Equal(2, progress.activeLoadoutIndex);
    }

    /// <summary>The weapon of the other loadout has been salvaged.</summary>
    [Fact]
    public void Hero_without_a_weapon_after_the_swap_can_fight_again()
    {
        var hero = HeroGround.Enter();
        hero.Give("IronGreatsword");
        TestInput.Wait(0.5);
        hero.SwappingLoadout(true);
        hero.inventory.UnequipAllItems();
        hero.SwappingLoadout(false);
        Assert.True(hero.CanDealDamage);
    }

    [Fact]
    public void Weapon_stays_on_the_back_during_a_ride()
    {
        var hero = HeroGround.Enter();
        hero.Give("IronGreatsword");
        TestInput.Wait(0.5);
        hero.rb.Position = new(-3.1f, 0, -12);
        TestInput.WaitUntil(() => hero.currentState == hero.RailCarting, 3);
        hero.SwappingLoadout(true);
        TestInput.Wait(0.2);
        hero.SwappingLoadout(false);
        Assert.True(hero.isWeaponsHolstered);
        TestInput.WaitUntil(() => hero.currentState == hero.Standing, 20);
        Assert.False(hero.isWeaponsHolstered);
    }
}
