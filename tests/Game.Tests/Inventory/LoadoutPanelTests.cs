namespace Game.Tests;

public class LoadoutPanelTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private static PlayerProgressData Save => ST.SaveManager.playerProgressData;

    private LoadoutPanel Open()
    {
        ST.UIManager.OpenLoadoutPanel();
        TestInput.WaitUntil(static () => Scene.FindFirst<LoadoutPanel>() is not null);
        TestInput.Wait(1);
        return Scene.FindFirst<LoadoutPanel>()!;
    }

    private static LoadoutContainer Row(int id) =>
        Scene.FindAll<LoadoutContainer>().First(row => row.bindLoadoutIndex == id && !row.Object.IsBeingDestroyed);

    private static void Answer(bool yes)
    {
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[yes ? 1 : 0].Object);
        TestInput.Wait(0.6);
    }

    [Fact]
    public void Loadouts_are_added_saved_equipped_and_deleted()
    {
        var ring = hero.Give("RingOfMight");
        hero.inventory.SaveCurrentEquipmentToLoadOut(1, "One", includeMastery: false);
        hero.inventory.SaveCurrentEquipmentToLoadOut(3, "Three", includeMastery: false);
        Save.loadouts[3].isFreshLoadout = false;
        hero.inventory.UnequipAllItems();
        var panel = Open();
        TestInput.Click(panel.addLoadoutButton!.Object);
        Assert.Equal([1, 3, 4], Save.loadouts.Keys);
        TestInput.Wait(0.2);
        Assert.False(panel.addLoadoutButton.Alive());

        // Overwriting a loadout that has been saved before requires a confirmation.
        Row(3).saveButton.button.Press();
        Answer(yes: false);
        Assert.Contains(ring.uniqueId, Save.loadouts[3].equipmentUniqueIds.Values);
        Row(3).saveButton.button.Press();
        Answer(yes: true);
        Assert.DoesNotContain(ring.uniqueId, Save.loadouts[3].equipmentUniqueIds.Values);
        Assert.Equal(3, Save.activeLoadoutIndex);

        Row(3).deleteButton.button.Press();
        Answer(yes: true);
        Assert.Equal(-1, Save.activeLoadoutIndex);
        TestInput.Click(Row(1).equipButton.Object);
        TestInput.Wait(1);
        Assert.True(ring.isEquipped);
        Assert.False(panel.Alive());
    }

    [Fact]
    public void Only_two_loadouts_can_be_favorites()
    {
        for (int id = 1; id <= 3; id++)
            hero.inventory.SaveCurrentEquipmentToLoadOut(id, $"{id}", includeMastery: false);
        var panel = Open();
        for (int id = 1; id <= 3; id++)
            Row(id).markAsFavoriteToggle.IsOn = true;
        Assert.Equal([true, true, false], Save.loadouts.Values.Select(static l => l.isFavorite));
        Assert.False(Row(3).markAsFavoriteToggle.IsOn || panel.markTwoFavoriteLoadoutsText.Object.Active);
    }

    [Fact]
    public void Talents_switch_keeps_its_state_until_the_player_saves()
    {
        hero.inventory.SaveCurrentEquipmentToLoadOut(1, "One", includeMastery: false);
        Save.loadouts[1].isFreshLoadout = false;
        Open();
        TestInput.Click(Row(1).includeMasteryToggle.Object);
        Answer(yes: false);
        Assert.Equal((false, true), (Save.loadouts[1].includeMastery, Row(1).includeMasteryToggle.IsOn));
        TestInput.Click(Row(1).saveButton.Object);
        Answer(yes: true);
        Assert.True(Save.loadouts[1].includeMastery && Row(1).includeMasteryToggle.IsOn);
    }

    [Fact]
    public void Renaming_the_active_loadout_changes_the_title()
    {
        hero.inventory.SaveCurrentEquipmentToLoadOut(1, "One", includeMastery: false);
        Save.activeLoadoutIndex = 1;
        var panel = Open();
        Row(1).loadoutNameInputField.Text = "Dragons";
        Assert.Equal("Equipped: Dragons", panel.activeLoadoutText.Text);
    }
}
